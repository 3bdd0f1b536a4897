import Decimal from 'decimal.js'
import { book, cents, matches, now, post, refuse, table, type Company } from '../core'
import { attributesOf, attriBuild, combinations, type AttributeRow, type AttributeValue } from './attributes'
import { warehouses } from './lookups'
import { products } from './products'

/** What lies in one warehouse, for one project or none, with the same attributes. Lots that are used up stay, at 0. */
export interface Lot {
  lotId: number
  serviceId: number
  whId: number
  projectId?: number
  values: AttributeValue[]
  quantity: number
}

/** One line of a document that moved goods. What went out counts negative. */
interface Movement {
  movementId: number
  time: string
  serviceId: number
  whId: number
  projectId?: number
  values: AttributeValue[]
  quantity: number
  amount: number
  /** The kind of stock document, and the document. */
  type: number
  documentId: number
  documentNo: string
  detailId?: number
  /** The line of the purchase contract that it was received for. */
  contractDetailId?: number
}

/** Transfers between warehouses: nothing comes into the company or leaves it. */
export const TRANSFER = 0

export const lots = table<Lot>('lotId')
export const movements = table<Movement>('movementId')
/** What a product in stock is worth as a whole: it moves at its average price. */
const values = table<{ id: number; serviceId: number; amount: number }>('id')

interface Place {
  serviceId?: unknown
  /** Missing: everywhere. */
  whId?: unknown
  /** -1 or missing: whatever the project; -2: without one. */
  projectId?: unknown
}

const ofProject = (projectId: unknown, lot: Lot) =>
  Number(projectId ?? -1) === -1 || projectId === '' || Number(projectId) === (lot.projectId ?? -2)

export const lotsAt = (company: Company, { serviceId, whId, projectId }: Place) =>
  lots.of(company).filter((lot) =>
    matches(serviceId, lot.serviceId) && matches(whId || '', lot.whId) && ofProject(projectId, lot))

const total = (rows: { quantity: number }[]) =>
  rows.reduce((all, { quantity }) => all.plus(quantity), new Decimal(0)).toNumber()

export const onHand = (company: Company, place: Place) => total(lotsAt(company, place))

function valueOf(company: Company, serviceId: number) {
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

/** One line that moves goods: into the warehouse, or out of it with a negative quantity. */
export interface Move {
  serviceId: number
  whId: number
  projectId?: number | string
  quantity: number
  /** What a piece is worth; the average price without it. */
  price?: number
  /** How the quantity divides into lots. What leaves without naming any takes the oldest. */
  attributeList?: AttributeRow[]
  detailId?: number
  contractDetailId?: number
}

interface Origin {
  type: number
  documentId: number
  documentNo: string
}

const keyOf = (list: AttributeValue[]) => list.map(({ valueId }) => valueId).filter(Boolean).join()

interface Step {
  move: Move
  lot: Omit<Lot, 'lotId' | 'quantity'>
  quantity: number
}

/** Divides a line into its lots, and refuses what is not there. `taken` is what earlier lines of the document take. */
function stepsOf(company: Company, move: Move, taken: Map<Lot, number>): Step[] {
  const { serviceId, whId, attributeList } = move
  const product = products.get(company, serviceId)
  const warehouse = warehouses.get(company, whId)
  const projectId = Number(move.projectId) > 0 ? Number(move.projectId) : undefined
  const listed = combinations(company, serviceId, attributeList).map((row) => ({ ...row, quantity: Math.abs(row.quantity) }))
  const size = Math.abs(move.quantity)
  if (listed.length && total(listed) !== size) refuse(`${product.serviceName}的数量与行明细不一致`)
  const parts = listed.length ? listed : [{ quantity: size, listForm: undefined }]
  if (move.quantity >= 0) {
    return parts.map(({ quantity, listForm = [] }) => ({
      move, quantity, lot: { serviceId, whId: warehouse.id, projectId, values: listForm },
    }))
  }

  const here = lotsAt(company, { serviceId, whId, projectId: projectId ?? -1 })
    // What is kept for a project goes last where none is named.
    .sort((a, b) => Number(!!a.projectId) - Number(!!b.projectId))
  return parts.flatMap(({ quantity, listForm }) => {
    const steps: Step[] = []
    let open = new Decimal(quantity)
    for (const lot of here) {
      if (listForm && keyOf(listForm) !== keyOf(lot.values)) continue
      const part = Decimal.min(open, new Decimal(lot.quantity).minus(taken.get(lot) ?? 0))
      if (part.lte(0)) continue
      taken.set(lot, part.plus(taken.get(lot) ?? 0).toNumber())
      steps.push({ move, lot, quantity: part.neg().toNumber() })
      open = open.minus(part)
    }
    if (open.gt(0)) refuse(`${warehouse.name}的${product.serviceName}库存不足，还缺 ${open} ${product.serviceUnit}`)
    return steps
  })
}

/**
 * Moves the goods of a document, all of its lines or, where something is missing, none. Lots, values, the stock figures of
 * the reports and the company's ledger follow. To take a document back, move the same lines with the sign turned round.
 */
export function moveStock(company: Company, origin: Origin, moves: Move[]) {
  const taken = new Map<Lot, number>()
  const steps = moves.flatMap((move) => stepsOf(company, move, taken))
  return steps.map(({ move, lot: place, quantity }) => {
    const { serviceId, whId, projectId, values: list } = place
    const value = valueOf(company, serviceId)
    const left = new Decimal(onHand(company, { serviceId })).plus(quantity)
    const price = move.price ?? averagePrice(company, serviceId)
    // The last piece takes what rounding has left.
    const amount = left.isZero() ? -value.amount : cents(new Decimal(price).times(quantity))
    const here = lotsAt(company, { serviceId, whId, projectId: projectId ?? -2 })
    const known = here.find((one) => keyOf(one.values) === keyOf(list))
    const lot = known
      ? lots.get(company, known.lotId)
      : lots.add(company, { serviceId, whId, projectId, values: list, quantity: 0 })
    lot.quantity = new Decimal(lot.quantity).plus(quantity).toNumber()
    value.amount = cents(new Decimal(value.amount).plus(amount))
    if (origin.type !== TRANSFER) {
      book(company, {
        kind: quantity > 0 ? 'stockIn' : 'stockOut', amount: Math.abs(amount), documentId: origin.documentId, projectId,
      })
    }
    const { detailId, contractDetailId } = move
    return movements.add(company, {
      ...origin, time: now(), serviceId, whId, projectId, values: list, quantity, amount, detailId, contractDetailId,
    })
  })
}

post('/api/attri/outWhAttributeDetail', ({ company, body }) => ({
  pageInfo: lotsAt(company, body).map(({ lotId, quantity, values: list }) => ({
    lotId, list, quantity, exist: quantity > 0, attriBuild: attriBuild(list),
  })),
}))

type Ordered = (company: Company, detailId: number) => number | undefined
const contracts: Ordered[] = []
/** Purchase contracts tell here how much one of their lines ordered. */
export const onOrdered = (ordered: Ordered) => void contracts.push(ordered)

const holds = (whole: AttributeValue[], part: AttributeValue[]) =>
  part.every(({ fieldId, valueId }) => whole.some((value) => value.fieldId === fieldId && value.valueId === valueId))

post('/api/attri/getOrderWhAttri', ({ company, body }) => {
  const detailId = Number(body.detailId)
  const rows = attributesOf(company, detailId)
  const received = movements.of(company).filter(({ contractDetailId }) => contractDetailId === detailId)
  const others = received.filter(({ values: list }) => !rows.some(({ listForm }) => holds(list, listForm)))
  const ordered = contracts.map((find) => find(company, detailId)).find((quantity) => quantity !== undefined) ?? total(rows)
  const whQuantity = total(received)
  return {
    orderList: rows.map(({ quantity, listForm }) => ({
      attriBuild: attriBuild(listForm), quantity, inQuantity: total(received.filter((one) => holds(one.values, listForm))),
    })),
    whList: others.map(({ values: list, quantity }) => ({ attriBuild: attriBuild(list), quantity })),
    whQuantity,
    daiQuantity: Math.max(new Decimal(ordered).minus(whQuantity).toNumber(), 0),
  }
})
