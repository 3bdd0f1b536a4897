/** Stock on hand, its value, and all movements. */
import Decimal from 'decimal.js'
import type { Direction } from '../../src/kits/goods/records'
import type { StockKind } from '../../src/shell/stockKind'
import { byKey, matches, sum, table, type Company } from '../core'
import { documentName } from '../core/approval/documents'
import { products } from '../masterdata'
import { attriBuild, type AttributeValue, type Combination } from './attributes'

/** Goods in one warehouse with the same project and the same attributes. Used-up lots are kept, with a quantity of 0. */
export interface Lot {
  lotId: number
  serviceId: number
  whId: number
  projectId?: number
  values: AttributeValue[]
  quantity: number
}

/** The document that caused a movement. */
export interface Origin {
  documentId: number
  documentNo: string
  /** The direction of the document. Reversals have the same direction, but the opposite sign. */
  direction: Direction
  type: StockKind | typeof TRANSFER
  /** The document for which this one was created, if any. */
  referId?: number
  contractId?: number
  operatorId?: number
  /** Default: now. */
  time?: string
}

export interface Movement extends Origin {
  movementId: number
  time: string
  serviceId: number
  whId: number
  projectId?: number
  /** Missing if only the value has changed. */
  lotId?: number
  /** Negative for goods that left. */
  quantity: number
  amount: number
  /** The line of the document. */
  lineId?: number
  /** The line of the contract. */
  detailId?: number
  takenBack?: boolean
  /** Reverses another movement; both are `takenBack`. */
  takesBack?: boolean
}

/** The type of transfers between warehouses or projects, which leave the company's total stock unchanged. */
export const TRANSFER = 0

export const lots = table<Lot, 'lotId'>('lotId')
export const movements = table<Movement, 'movementId'>('movementId')
/** The total stock value of each product, from which its average price follows. */
const values = table<{ id: number; serviceId: number; amount: number }, 'id'>('id')

interface Hold {
  holdId: number
  documentId: number
  /** The document for which `documentId` was created; the same id if there is none. */
  orderId: number
  lotId: number
  quantity: number
}

/** Reservations: goods that submitted documents will take out. */
export const holds = table<Hold, 'holdId'>('holdId')

interface Place {
  serviceId?: unknown
  /** Missing: all warehouses. */
  whId?: unknown
  /** -1 or missing: all projects; -2: only goods without a project. */
  projectId?: unknown
}

const ofProject = (projectId: unknown, lot: Pick<Lot, 'projectId'>) =>
  Number(projectId ?? -1) === -1 || projectId === '' || Number(projectId) === (lot.projectId ?? -2)

/** Whether a lot or a movement belongs to a place. */
export const isAt = ({ serviceId, whId, projectId }: Place) => (one: Pick<Lot, 'serviceId' | 'whId' | 'projectId'>) =>
  matches(serviceId, one.serviceId) && matches(whId || '', one.whId) && ofProject(projectId, one)

export const lotsAt = (company: Company, place: Place) => lots.of(company).filter(isAt(place))

/** Sums quantities without rounding errors. */
export const quantityOf = (rows: { quantity: number }[]) =>
  rows.reduce((all, { quantity }) => all.plus(quantity), new Decimal(0)).toNumber()

/** Includes reserved goods, unlike `freeLots`. */
export const onHand = (company: Company, place: Place) => quantityOf(lotsAt(company, place))

/** The record with a product's stock value, which the caller may change. */
export function valueOf(company: Company, serviceId: number) {
  const known = values.of(company).find((one) => one.serviceId === serviceId)
  return known ? values.get(company, known.id) : values.add(company, { serviceId, amount: 0 })
}

export const stockValue = (company: Company, serviceId: number) => valueOf(company, serviceId).amount

/** The average price of a product in stock; its purchase cost if there is none. */
export function averagePrice(company: Company, serviceId: number) {
  const quantity = onHand(company, { serviceId })
  return quantity > 0
    ? new Decimal(stockValue(company, serviceId)).div(quantity).toDecimalPlaces(4).toNumber()
    : (products.find(company, serviceId)?.cost ?? 0)
}

/** Goods with the same attributes have the same key. */
export const keyOf = (list: AttributeValue[]) => list.map(({ valueId }) => valueId).filter(Boolean).join()

/** Computes the free quantity of lots for a document, deducting the reservations of other documents. */
export function freeFor(company: Company, documentId: number) {
  const others = holds.of(company).filter((hold) => hold.documentId !== documentId)
  const taken = new Map<number, Decimal>()
  const take = (lotId: number, quantity: Decimal.Value) => taken.set(lotId, (taken.get(lotId) ?? new Decimal(0)).plus(quantity))
  for (const { lotId, quantity } of others) take(lotId, quantity)
  return {
    take,
    left: ({ lotId, quantity }: Lot) => new Decimal(quantity).minus(taken.get(lotId) ?? 0),
    /** The names of the documents that have reserved goods of a lot. */
    holders: ({ lotId }: Lot) =>
      others.filter((hold) => hold.lotId === lotId).map((hold) => documentName(company, hold.documentId)).filter(Boolean),
  }
}

/** The lots in a place with their unreserved quantities. */
export function freeLots(company: Company, place: Place) {
  const free = freeFor(company, 0)
  const all = lotsAt(company, place).map((lot) => ({ ...lot, quantity: free.left(lot).toNumber() }))
  return all.filter(({ quantity }) => quantity > 0)
}

/** Stock figures for product pickers: `inTransit` is the stock on hand without reserved goods. */
export const stockOf = (company: Company, place: Place) =>
  ({ whStock: onHand(company, place), inTransit: quantityOf(freeLots(company, place)) })

/** The quantity and value that a document, or one of its lines, has moved. Both are positive. */
export function movedBy(company: Company, documentId: number, lineId?: number) {
  const rows = movements.of(company).filter((one) =>
    one.documentId === documentId && !one.takenBack && (lineId === undefined || one.lineId === lineId))
  return { quantity: Math.abs(quantityOf(rows)), amount: Math.abs(sum(rows, ({ amount }) => amount)) }
}

/**
 * The lots that are left of moved goods after returns; `coming` are returns that are not confirmed yet. Goods that were returned
 * with other attributes than before are deducted from the remaining lots, first lot first.
 */
export function lotsIn(company: Company, moved: Movement[], coming: Combination[] = []) {
  const parts = moved.map(({ lotId, quantity }) => ({ quantity, listForm: lots.find(company, lotId)?.values ?? [] }))
  const all = [...parts, ...coming]
  const sign = Math.sign(quantityOf(all))
  const groups = [...byKey(all, ({ listForm }) => keyOf(listForm)).values()]
    .map((rows) => ({ list: rows[0].listForm, there: new Decimal(quantityOf(rows)).times(sign) }))
  let returned = groups.reduce((sofar, { there }) => sofar.minus(Decimal.min(there, 0)), new Decimal(0))
  return groups.filter(({ there }) => there.gt(0)).flatMap(({ list, there }) => {
    const quantity = Decimal.max(there.minus(returned), 0).toNumber()
    returned = Decimal.max(returned.minus(there), 0)
    return list.length && quantity ? [{ quantity, list, attriBuild: attriBuild(list) }] : []
  })
}

/** The lots that were moved for a contract line and not returned. */
export const lotsOfLine = (company: Company, detailId: number) =>
  lotsIn(company, movements.of(company).filter((one) => one.detailId === detailId))
