import Decimal from 'decimal.js'
import { refuse, table, type Company } from '../core'
import { onReturnToCreator } from '../core/approval/documents'
import { onRemove } from '../core/store'

interface Ordered {
  name: string
  quantity: number
  amount: number
}

/** The part of a contract line that a document receives or delivers. Returns have negative quantities. */
interface Part {
  partId: number
  detailId: number
  documentId: number
  quantity: number
  /** The value at contract prices; only set by deliveries. */
  amount: number
  /** False while the document only reserves the quantity. */
  moved: boolean
}

const parts = table<Part, 'partId'>('partId')

type Find = (company: Company, detailId: number) => Ordered | undefined
const finders: Find[] = []
/** Registers a lookup that returns the product name, the quantity and the amount of a contract line. */
export const registerLineFinder = (find: Find) => void finders.push(find)

const orderedBy = (company: Company, detailId: number) =>
  finders.map((find) => find(company, detailId)).find((line) => line !== undefined) ?? { name: '该产品', quantity: 0, amount: 0 }

type Figure = 'quantity' | 'amount'

function partsOf(company: Company, detailId: number, except?: number, figure: Figure = 'quantity') {
  const total = (rows: Part[]) => rows.reduce((all, part) => all.plus(part[figure]), new Decimal(0))
  const all = parts.of(company).filter((part) => part.detailId === detailId && part.documentId !== except)
  const moved = total(all.filter((part) => part.moved))
  const held = (sign: 1 | -1) => total(all.filter((part) => !part.moved && Math.sign(part.quantity) === sign))
  return { moved, held }
}

/** How much of a contract line was received or delivered, less returns. */
export const fulfilled = (company: Company, detailId: number, figure?: Figure) =>
  partsOf(company, detailId, undefined, figure).moved.toNumber()

/** How much of a contract line is still open. Deducts the reservations of submitted documents, except those of `documentId`. */
export function openQuantity(company: Company, detailId: number, documentId?: number, figure: Figure = 'quantity') {
  const { moved, held } = partsOf(company, detailId, documentId, figure)
  return Decimal.max(new Decimal(orderedBy(company, detailId)[figure]).minus(moved).minus(held(1)), 0).toNumber()
}

/** The quantity of a contract line that can still be returned. */
export function returnable(company: Company, detailId: number, documentId?: number) {
  const { moved, held } = partsOf(company, detailId, documentId)
  return Decimal.max(moved.plus(held(-1)), 0).toNumber()
}

/** How much of a contract line documents have received, delivered or reserved. */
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

/** A changed contract cannot order less than documents have already taken of its lines. */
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

/**
 * Releases the contract quantities of a document. Refuses this for received goods that are (being) returned, and for returns
 * whose quantity has been received or delivered again, or was removed from the contract.
 */
export function releaseOrdered(company: Company, documentId: number) {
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
  detailId?: number
  /** Negative for returns. */
  quantity: number
  amount?: number
}

/**
 * Assigns quantities of contract lines to a document, replacing its previous ones. A submitted document reserves them; a
 * confirmed one has `moved` them. Refuses quantities that are no longer open.
 */
export function reserveOrdered(company: Company, documentId: number, wanted: Wanted[], moved = false) {
  releaseOrdered(company, documentId)
  for (const { detailId, quantity, amount = 0 } of wanted) {
    if (!detailId || !quantity) continue
    const open = quantity > 0 ? openQuantity(company, detailId) : returnable(company, detailId)
    const { name } = orderedBy(company, detailId)
    if (Math.abs(quantity) > open) refuse(`${name}在合同中${quantity > 0 ? '未执行' : '可退'}的数量只有 ${open}`)
    parts.add(company, { detailId, documentId, quantity, amount, moved })
  }
}

onRemove(releaseOrdered)
onReturnToCreator(releaseOrdered)
