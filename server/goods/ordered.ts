import Decimal from 'decimal.js'
import { refuse, table, type Company } from '../core'
import { onReturn } from '../core/approval/documents'
import { onRemove } from '../core/store'

interface Ordered {
  name: string
  quantity: number
  amount: number
}

/** How much of the line of a contract a document brings in or hands over. What goes back counts below 0. */
interface Part {
  partId: number
  detailId: number
  documentId: number
  quantity: number
  /** What it is worth by the contract, where that is delivered. */
  amount: number
  /** It has moved; until then the document only holds it. */
  moved: boolean
}

const parts = table<Part, 'partId'>('partId')

type Find = (company: Company, detailId: number) => Ordered | undefined
const contracts: Find[] = []
/** Contracts tell here what one of their lines ordered. */
export const onOrdered = (find: Find) => void contracts.push(find)

const orderedBy = (company: Company, detailId: number) =>
  contracts.map((find) => find(company, detailId)).find((line) => line !== undefined) ?? { name: '该产品', quantity: 0, amount: 0 }

type Figure = 'quantity' | 'amount'

function partsOf(company: Company, detailId: number, except?: number, figure: Figure = 'quantity') {
  const total = (rows: Part[]) => rows.reduce((all, part) => all.plus(part[figure]), new Decimal(0))
  const all = parts.of(company).filter((part) => part.detailId === detailId && part.documentId !== except)
  const moved = total(all.filter((part) => part.moved))
  const held = (sign: 1 | -1) => total(all.filter((part) => !part.moved && Math.sign(part.quantity) === sign))
  return { moved, held }
}

/** What has come in or been handed over for the line of a contract, less what went back. */
export const fulfilled = (company: Company, detailId: number, figure?: Figure) =>
  partsOf(company, detailId, undefined, figure).moved.toNumber()

/** What the line of a contract still awaits. What submitted documents hold of it is no longer open, except to themselves. */
export function awaited(company: Company, detailId: number, documentId?: number, figure: Figure = 'quantity') {
  const { moved, held } = partsOf(company, detailId, documentId, figure)
  return Decimal.max(new Decimal(orderedBy(company, detailId)[figure]).minus(moved).minus(held(1)), 0).toNumber()
}

/** What can still go back of what came for the line of a contract. */
export function returnable(company: Company, detailId: number, documentId?: number) {
  const { moved, held } = partsOf(company, detailId, documentId)
  return Decimal.max(moved.plus(held(-1)), 0).toNumber()
}

/** What documents have taken of the line of a contract, or hold of it. */
function takenOf(company: Company, detailId: number, figure: Figure) {
  const { moved, held } = partsOf(company, detailId, undefined, figure)
  return moved.plus(held(1))
}

interface Line {
  detailId: number
  serviceName: string
  quantity: number
  amount: number
}

/** A contract that is changed keeps what documents have taken of its lines. */
export function refuseLessThanTaken(company: Company, lines: Line[], former: Line[]) {
  for (const { detailId, serviceName } of former) {
    const taken = (figure: Figure) => takenOf(company, detailId, figure)
    const { quantity, amount } = lines.find((line) => line.detailId === detailId) ?? { quantity: 0, amount: 0 }
    if (taken('quantity').gt(quantity)) refuse(`“${serviceName}”已执行${taken('quantity')}，超过合同中的${quantity}`)
    if (taken('amount').gt(amount)) {
      refuse(`“${serviceName}”已交付${taken('amount')}元，超过合同中的${amount}元，请先逆交付或取消交付`)
    }
  }
}

/** Gives back what a document took of contracts. What came in and has partly gone back since, or is about to, has to stay. */
export function dropOrdered(company: Company, documentId: number) {
  for (const part of parts.of(company).filter((one) => one.documentId === documentId)) {
    parts.remove(company, part)
    if (!part.moved) continue
    const { name, ...ordered } = orderedBy(company, part.detailId)
    const { moved, held } = partsOf(company, part.detailId)
    if (moved.plus(held(-1)).lt(0)) refuse(`${name}已有退货，不能取消`)
    const exceeds = (figure: Figure) => takenOf(company, part.detailId, figure).gt(ordered[figure])
    if (part.quantity < 0 && (exceeds('quantity') || exceeds('amount'))) refuse(`退回的${name}已重新执行或变更，不能取消`)
  }
}

interface Wanted {
  /** The line of the contract. */
  detailId?: number
  /** Below 0 for what goes back. */
  quantity: number
  amount?: number
}

/**
 * Lets a document take its part of what contracts ordered, in place of what it had: it holds that once it is submitted, and
 * has `moved` it once it is confirmed. Refuses where less is open.
 */
export function takeOrdered(company: Company, documentId: number, wanted: Wanted[], moved = false) {
  dropOrdered(company, documentId)
  for (const { detailId, quantity, amount = 0 } of wanted) {
    if (!detailId || !quantity) continue
    const open = quantity > 0 ? awaited(company, detailId) : returnable(company, detailId)
    const { name } = orderedBy(company, detailId)
    if (Math.abs(quantity) > open) refuse(`${name}在合同中${quantity > 0 ? '未执行' : '可退'}的数量只有 ${open}`)
    parts.add(company, { detailId, documentId, quantity, amount, moved })
  }
}

onRemove(dropOrdered)
onReturn(dropOrdered)
