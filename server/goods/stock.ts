/** What lies in the warehouses, what it is worth, and what has moved. */
import Decimal from 'decimal.js'
import type { Direction } from '../../src/kits/goods/records'
import type { StockKind } from '../../src/shell/stockKind'
import { byKey, matches, sum, table, type Company } from '../core'
import { documentName } from '../core/approval/documents'
import { products } from '../masterdata'
import { attriBuild, type AttributeValue, type Combination } from './attributes'

/** What lies in one warehouse, for one project or none, with the same attributes. Lots that are used up stay, at 0. */
export interface Lot {
  lotId: number
  serviceId: number
  whId: number
  projectId?: number
  values: AttributeValue[]
  quantity: number
}

/** The document that moves goods, as movements show it. */
export interface Origin {
  documentId: number
  documentNo: string
  /** Whether it brings goods in or takes them out; what it took back keeps the direction and has the sign turned round. */
  direction: Direction
  type: StockKind | typeof TRANSFER
  /** The document that made it, where it is not the user's own. */
  referId?: number
  contractId?: number
  /** Who handles the goods, and when: now, where no time is given. */
  operatorId?: number
  time?: string
}

export interface Movement extends Origin {
  movementId: number
  time: string
  serviceId: number
  whId: number
  projectId?: number
  /** Missing where only the value has changed. */
  lotId?: number
  /** What came in is above 0, what left is below. */
  quantity: number
  amount: number
  /** The line of the document, and that of a contract. */
  lineId?: number
  detailId?: number
  takenBack?: boolean
  /** It takes another one back; both are `takenBack`. */
  takesBack?: boolean
}

/** Transfers between warehouses or projects: nothing comes into the company or leaves it. */
export const TRANSFER = 0

export const lots = table<Lot, 'lotId'>('lotId')
export const movements = table<Movement, 'movementId'>('movementId')
/** What a product in stock is worth as a whole: it moves at its average price. */
const values = table<{ id: number; serviceId: number; amount: number }, 'id'>('id')

interface Hold {
  holdId: number
  documentId: number
  /** The document that has made that one; else the same. */
  orderId: number
  lotId: number
  quantity: number
}

/** What submitted documents will take out. */
export const holds = table<Hold, 'holdId'>('holdId')

interface Place {
  serviceId?: unknown
  /** Missing: everywhere. */
  whId?: unknown
  /** -1 or missing: whatever the project; -2: without one. */
  projectId?: unknown
}

const ofProject = (projectId: unknown, lot: Pick<Lot, 'projectId'>) =>
  Number(projectId ?? -1) === -1 || projectId === '' || Number(projectId) === (lot.projectId ?? -2)

/** Whether a lot or a movement belongs to a place. */
export const isAt = ({ serviceId, whId, projectId }: Place) => (one: Pick<Lot, 'serviceId' | 'whId' | 'projectId'>) =>
  matches(serviceId, one.serviceId) && matches(whId || '', one.whId) && ofProject(projectId, one)

export const lotsAt = (company: Company, place: Place) => lots.of(company).filter(isAt(place))

/** The exact sum of quantities. */
export const quantityOf = (rows: { quantity: number }[]) =>
  rows.reduce((all, { quantity }) => all.plus(quantity), new Decimal(0)).toNumber()

/** All that lies there, also what submitted documents hold. */
export const onHand = (company: Company, place: Place) => quantityOf(lotsAt(company, place))

/** The record of that, to be changed as goods move. */
export function valueOf(company: Company, serviceId: number) {
  const known = values.of(company).find((one) => one.serviceId === serviceId)
  return known ? values.get(company, known.id) : values.add(company, { serviceId, amount: 0 })
}

export const stockValue = (company: Company, serviceId: number) => valueOf(company, serviceId).amount

/** The average price of a product in stock; without any, what it costs to buy. */
export function averagePrice(company: Company, serviceId: number) {
  const quantity = onHand(company, { serviceId })
  return quantity > 0
    ? new Decimal(stockValue(company, serviceId)).div(quantity).toDecimalPlaces(4).toNumber()
    : (products.find(company, serviceId)?.cost ?? 0)
}

/** Tells apart what shares its attributes from what does not. */
export const keyOf = (list: AttributeValue[]) => list.map(({ valueId }) => valueId).filter(Boolean).join()

/** How much of each lot is free for a document: what others hold is not. */
export function freeFor(company: Company, documentId: number) {
  const others = holds.of(company).filter((hold) => hold.documentId !== documentId)
  const taken = new Map<number, Decimal>()
  const take = (lotId: number, quantity: Decimal.Value) => taken.set(lotId, (taken.get(lotId) ?? new Decimal(0)).plus(quantity))
  for (const { lotId, quantity } of others) take(lotId, quantity)
  return {
    take,
    left: ({ lotId, quantity }: Lot) => new Decimal(quantity).minus(taken.get(lotId) ?? 0),
    /** The documents that hold something of a lot. */
    holders: ({ lotId }: Lot) =>
      others.filter((hold) => hold.lotId === lotId).map((hold) => documentName(company, hold.documentId)).filter(Boolean),
  }
}

/** The lots in a place, as far as no submitted document holds them. */
export function freeLots(company: Company, place: Place) {
  const free = freeFor(company, 0)
  const all = lotsAt(company, place).map((lot) => ({ ...lot, quantity: free.left(lot).toNumber() }))
  return all.filter(({ quantity }) => quantity > 0)
}

/** A product as pickers show it: all that lies there, and what of it nobody holds. */
export const stockOf = (company: Company, place: Place) =>
  ({ whStock: onHand(company, place), inTransit: quantityOf(freeLots(company, place)) })

/** What a document has moved by one of its lines, and what that was worth; both above 0. */
export function movedBy(company: Company, documentId: number, lineId?: number) {
  const rows = movements.of(company).filter((one) =>
    one.documentId === documentId && !one.takenBack && (lineId === undefined || one.lineId === lineId))
  return { quantity: Math.abs(quantityOf(rows)), amount: Math.abs(sum(rows, ({ amount }) => amount)) }
}

/**
 * What is left by its attributes of goods that have moved one way, after some of them went the other way or, as the `coming`,
 * are about to: maybe under other attributes than they had.
 */
export function lotsIn(company: Company, moved: Movement[], coming: Combination[] = []) {
  const parts = moved.map(({ lotId, quantity }) => ({ quantity, listForm: lots.find(company, lotId)?.values ?? [] }))
  const all = [...parts, ...coming]
  const sign = Math.sign(quantityOf(all))
  const groups = [...byKey(all, ({ listForm }) => keyOf(listForm)).values()]
    .map((rows) => ({ list: rows[0].listForm, there: new Decimal(quantityOf(rows)).times(sign) }))
  let back = groups.reduce((sofar, { there }) => sofar.minus(Decimal.min(there, 0)), new Decimal(0))
  return groups.filter(({ there }) => there.gt(0)).flatMap(({ list, there }) => {
    const quantity = Decimal.max(there.minus(back), 0).toNumber()
    back = Decimal.max(back.minus(there), 0)
    return list.length && quantity ? [{ quantity, list, attriBuild: attriBuild(list) }] : []
  })
}

/** The lots that came in for the line of a contract, with what has not gone back of them. */
export const lotsOfLine = (company: Company, detailId: number) =>
  lotsIn(company, movements.of(company).filter((one) => one.detailId === detailId))
