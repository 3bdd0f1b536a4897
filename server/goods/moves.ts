/** Moves goods. All changes of stock on hand and its value are made here. */
import Decimal from 'decimal.js'
import { SERIAL } from '../../src/kits/attributes/records'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { OTHER, OUT } from '../../src/kits/goods/records'
import { book, bookingDate, cents, moneyText, now, refuse, shares, type Company } from '../core'
import { onReturnToCreator } from '../core/approval/documents'
import { FOUND, LOST } from '../core/ledger'
import { onRemove } from '../core/store'
import { products, warehouses } from '../masterdata'
import { projects } from '../projects/records'
import { combinations, type AttributeRow, type AttributeValue } from './attributes'
import {
  averagePrice, freeFor, holds, keyOf, lots, lotsAt, movements, onHand, quantityOf, stockValue, TRANSFER, valueOf, type Lot,
  type Movement, type Origin,
} from './stock'

/** A line that moves goods: into the warehouse, or out of it with a negative quantity. Lines with services are ignored. */
export interface Move {
  serviceId: number
  whId: number
  projectId?: number | string
  quantity: number
  /** Default: the average price. */
  price?: number
  /** The value of the line, instead of `price`. With a quantity of 0, only the value of the stock changes. */
  amount?: number
  /** Divides the quantity into lots. Goods that leave without attributes are taken from the oldest lots. */
  attributeList?: AttributeRow[]
  /** The destination of a transfer. */
  to?: { whId: number; projectId?: number | string }
  lineId?: number
  detailId?: number
}

type Mover = Pick<Origin, 'documentId' | 'referId'>
type Guard = (company: Company, place: { serviceId: number; whId: number }, mover: Mover) => void
const guards: Guard[] = []
/** Registers a guard, which can refuse goods before they are reserved, moved or moved back. */
export const guardGoods = (guard: Guard) => void guards.push(guard)

/** True for a line that only changes the value of the stock. */
const isRevaluation = ({ quantity, amount }: Pick<Move, 'quantity' | 'amount'>) => !quantity && amount !== undefined

function askGuards(company: Company, mover: Mover, moves: Pick<Move, 'serviceId' | 'whId' | 'to' | 'quantity' | 'amount'>[]) {
  for (const { serviceId, whId, to } of moves.filter((move) => !isRevaluation(move))) {
    for (const place of [whId, to?.whId ?? whId]) guards.forEach((guard) => guard(company, { serviceId, whId: place }, mover))
  }
}

const projectOf = (projectId: unknown) => (Number(projectId) > 0 ? Number(projectId) : undefined)

/** Finds the lot with these attributes in a place, or creates it. */
function lotFor(company: Company, place: Pick<Move, 'serviceId' | 'whId' | 'projectId'>, list: AttributeValue[]): Lot {
  const { serviceId } = place
  const whId = warehouses.get(company, place.whId).id
  const projectId = projectOf(place.projectId)
  const known = lotsAt(company, { serviceId, whId, projectId: projectId ?? -2 }).find((lot) => keyOf(lot.values) === keyOf(list))
  return known ?? lots.add(company, { serviceId, whId, projectId, values: list, quantity: 0 })
}

interface Step {
  lot: Lot
  quantity: number
}

/** Divides a line into lots. Refuses goods that are not in stock or are reserved by other documents. */
function stepsOf(company: Company, move: Move, free: ReturnType<typeof freeFor>): Step[] {
  const { serviceId, whId, attributeList } = move
  const product = products.get(company, serviceId)
  const warehouse = warehouses.get(company, whId)
  const listed = combinations(company, serviceId, attributeList).map((row) => ({ ...row, quantity: Math.abs(row.quantity) }))
  const size = Math.abs(move.quantity)
  if (listed.length && quantityOf(listed) !== size) refuse(`${product.serviceName}的数量与行明细不一致`)
  const parts = listed.length ? listed : [{ quantity: size, listForm: undefined }]
  if (move.quantity >= 0) {
    return parts.map(({ quantity, listForm = [] }) => ({ quantity, lot: lotFor(company, move, listForm) }))
  }

  const projectId = projectOf(move.projectId)
  const here = lotsAt(company, { serviceId, whId, projectId: projectId ?? -1 })
    // Without a project in the line, use the stock of projects last.
    .sort((a, b) => Number(!!a.projectId) - Number(!!b.projectId))
  return parts.flatMap(({ quantity, listForm }) => {
    const steps: Step[] = []
    let open = new Decimal(quantity)
    const fitting = here.filter((lot) => !listForm || keyOf(listForm) === keyOf(lot.values))
    for (const lot of fitting) {
      const part = Decimal.min(open, free.left(lot))
      if (part.lte(0)) continue
      free.take(lot.lotId, part)
      steps.push({ lot, quantity: part.neg().toNumber() })
      open = open.minus(part)
    }
    if (open.gt(0)) {
      const project = projectId ? `中项目“${projects.find(company, projectId)?.projectName ?? ''}”` : ''
      const holders = [...new Set(fitting.flatMap(free.holders))].join('、')
      const held = holders && `，${holders}已占用`
      refuse(`${warehouse.name}${project}的${product.serviceName}库存不足，还缺 ${open} ${product.serviceUnit}${held}`)
    }
    return steps
  })
}

function refuseKnownSerial(company: Company, serviceId: number, { valueId, valueName }: AttributeValue, known = 0) {
  const there = lotsAt(company, { serviceId }).filter(({ values }) => values.some((value) => value.valueId === valueId))
  if (quantityOf(there) > known) refuse(`序列号${valueName}已在库存中`)
}

const serialIn = (list: AttributeValue[]) => list.find(({ fieldType, valueId }) => fieldType === SERIAL && valueId)

const orderOf = ({ documentId, referId }: Mover) => referId ?? documentId

/** The number of pieces with this serial number that the same order has reserved, and so will take out. */
const leaving = (company: Company, mover: Mover, { valueId }: AttributeValue) =>
  quantityOf(holds.of(company).filter(({ orderId, lotId }) =>
    orderId === orderOf(mover) && lots.get(company, lotId).values.some((value) => value.valueId === valueId)))

/** Each serial number belongs to one piece. If it is in stock, it can only come in if the same order takes it out. */
function refuseDuplicateSerials(company: Company, mover: Mover, moves: Move[]) {
  const coming = new Set<string>()
  for (const { serviceId, quantity, attributeList } of moves) {
    for (const row of quantity > 0 ? combinations(company, serviceId, attributeList) : []) {
      const serial = serialIn(row.listForm)
      if (!serial) continue
      const { valueId, valueName } = serial
      const one = [serviceId, valueId].join()
      refuseKnownSerial(company, serviceId, serial, leaving(company, mover, serial))
      if (row.quantity !== 1 || coming.has(one)) refuse(`序列号${valueName}只能对应一件`)
      coming.add(one)
    }
  }
}

const isGoods = (company: Company) => ({ serviceId }: Move) => !!products.get(company, serviceId).stock

/** Reserves the goods that a submitted document will take out, until they are moved or the document returns to its creator. */
export function reserveGoods(company: Company, mover: Mover, moves: Move[]) {
  const { documentId } = mover
  releaseGoods(company, documentId)
  const goods = moves.filter(isGoods(company))
  askGuards(company, mover, goods)
  const free = freeFor(company, documentId)
  for (const { lot, quantity } of goods.filter((move) => move.quantity < 0).flatMap((move) => stepsOf(company, move, free))) {
    holds.add(company, { documentId, orderId: orderOf(mover), lotId: lot.lotId, quantity: -quantity })
  }
  refuseDuplicateSerials(company, mover, goods)
}

export function releaseGoods(company: Company, documentId: number) {
  for (const hold of holds.of(company).filter((one) => one.documentId === documentId)) holds.remove(company, hold)
}

onRemove(releaseGoods)
onReturnToCreator(releaseGoods)

/**
 * Returns the change of a product's stock value by a movement. A movement that empties the stock takes the whole remaining value.
 * If the value would become negative, the average price is used instead of the wanted amount.
 */
function valueChange(company: Company, serviceId: number, quantity: number, wanted: Decimal.Value) {
  const value = stockValue(company, serviceId)
  const there = new Decimal(onHand(company, { serviceId }))
  if (there.plus(quantity).isZero()) return -value
  const amount = cents(wanted)
  return value + amount < 0 ? cents(new Decimal(value).div(there).times(quantity)) : amount
}

/** Returns the amount of a cost adjustment, which must be booked in full. Refuses it without stock or with too little value. */
function revalue(company: Company, serviceId: number, wanted: Decimal.Value) {
  const { serviceName } = products.get(company, serviceId)
  if (!onHand(company, { serviceId })) refuse(`${serviceName}没有库存，不能调整成本`)
  const [value, amount] = [stockValue(company, serviceId), cents(wanted)]
  if (value < -amount) refuse(`${serviceName}的库存总值只有${moneyText(value)}元，不能调减${moneyText(-amount)}元`)
  return amount
}

type Change = Omit<Movement, 'movementId' | 'amount'>

/**
 * Stock counts book missing goods as a cost and surplus goods as a negative cost. Only they create documents of type `OTHER` with
 * a `referId`.
 */
function bookCounted(company: Company, change: Change, amount: number) {
  const { direction, type, referId, serviceId, documentId, operatorId: employeeId, projectId, time: date } = change
  if (type !== OTHER || !referId) return
  book(company, {
    kind: 'expense', type: direction === OUT ? LOST : FOUND, amount: -amount, serviceId, documentId, employeeId, projectId, date,
  })
}

/** Books one movement: changes the lot, the stock value of the product, and the ledger. */
function bookMovement(company: Company, change: Change, wanted: Decimal.Value) {
  const { serviceId, lotId, quantity, type, direction, projectId, documentId, contractId, time: date } = change
  const transfer = type === TRANSFER
  const amount = transfer ? cents(wanted)
    : lotId ? valueChange(company, serviceId, quantity, wanted) : revalue(company, serviceId, wanted)
  if (lotId) {
    const lot = lots.get(company, lotId)
    lot.quantity = new Decimal(lot.quantity).plus(quantity).toNumber()
  }
  if (!transfer && amount) {
    const value = valueOf(company, serviceId)
    value.amount = cents(new Decimal(value.amount).plus(amount))
    const out = direction === OUT
    const common = { amount: out ? -amount : amount, documentId, projectId, contractId, date }
    book(company, { kind: out ? 'stockOut' : 'stockIn', ...common })
    if (stockKinds[type].production) book(company, { kind: out ? 'productionIn' : 'productionOut', ...common })
    bookCounted(company, change, amount)
  }
  return movements.add(company, { ...change, amount })
}

/** Moves the goods of a document: all lines, or none if something is missing. Also books them in the ledger. */
export function moveGoods(company: Company, origin: Origin, moves: Move[]) {
  const { documentId } = origin
  const time = bookingDate(company, origin.time ?? now())
  const goods = moves.filter(isGoods(company))
  askGuards(company, origin, goods)
  refuseDuplicateSerials(company, origin, goods)
  releaseGoods(company, documentId)
  const free = freeFor(company, documentId)
  const found = goods.map((move) => ({ move, steps: isRevaluation(move) ? undefined : stepsOf(company, move, free) }))
  return found.flatMap(({ move, steps }) => {
    const { serviceId, whId, to, lineId, detailId, quantity: size, price = averagePrice(company, serviceId) } = move
    const change = { ...origin, time, serviceId, lineId, detailId }
    const amount = move.amount ?? new Decimal(price).times(size).toNumber()
    if (!steps) return bookMovement(company, { ...change, whId, projectId: projectOf(move.projectId), quantity: 0 }, amount)
    // Distribute the amount of the line over its lots, without rounding differences.
    const amounts = shares(cents(amount), steps.map(({ quantity }) => quantity))
    return steps.flatMap(({ lot, quantity }, index) => {
      const { lotId, projectId } = lot
      const moved = bookMovement(company, { ...change, whId, projectId, lotId, quantity }, amounts[index]!)
      if (!to) return moved
      const target = lotFor(company, { serviceId, ...to }, lot.values)
      const place = { whId: target.whId, projectId: target.projectId, lotId: target.lotId }
      return [moved, bookMovement(company, { ...change, ...place, quantity: -quantity }, -moved.amount)]
    })
  })
}

/**
 * Reverses all movements of the documents, with the same lots and amounts. Refuses if received goods are no longer free, or if
 * the same serial number has come in again by another document.
 */
export function reverseGoods(company: Company, ...documentIds: number[]) {
  const moved = documentIds.flatMap((documentId) => {
    const own = movements.of(company).filter((one) => one.documentId === documentId && !one.takenBack)
    askGuards(company, { documentId, referId: own[0]?.referId }, own)
    return own
  })
  const free = freeFor(company, 0)
  const returned: (() => void)[] = []
  // Reverse outgoing movements first: another of these documents may have brought some of the goods back in.
  for (const { movementId, amount, ...movement } of moved.sort((a, b) => a.quantity - b.quantity)) {
    const { lotId, serviceId, quantity } = movement
    const lot = lots.find(company, lotId)
    if (lot && quantity > 0 && free.left(lot).lt(quantity)) {
      const { serviceName, serviceUnit } = products.get(company, serviceId)
      refuse(`${serviceName}只剩 ${Decimal.max(free.left(lot), 0)} ${serviceUnit}，不能取消`)
    }
    const serial = lot && quantity < 0 && serialIn(lot.values)
    if (serial) returned.push(() => refuseKnownSerial(company, serviceId, serial, 1))
    movements.get(company, movementId).takenBack = true
    const time = bookingDate(company, movement.time)
    bookMovement(company, { ...movement, time, quantity: -quantity, takenBack: true, takesBack: true }, -amount)
  }
  returned.forEach((check) => check())
}

interface Correction {
  /** The line that brought in the goods. */
  detailId: number
  /** Needed to find the movement, since several combinations of a line may have the same attributes. */
  quantity: number
  before: AttributeValue[]
  after: AttributeValue[]
}

/** Changes the attributes of received goods. Refuses unless all of them are in stock, and neither reserved nor locked. */
export function relabel(company: Company, { detailId, quantity, before, after }: Correction) {
  if (keyOf(before) === keyOf(after)) return
  const lotOf = ({ lotId }: Movement) => lots.find(company, lotId)
  const came = movements.of(company).find((one) =>
    one.lineId === detailId && one.quantity === quantity && !one.takenBack && keyOf(lotOf(one)?.values ?? []) === keyOf(before))
  const lot = came && lotOf(came)
  if (!lot) return
  askGuards(company, { documentId: 0 }, [came])
  if (freeFor(company, 0).left(lot).lt(quantity)) refuse('这批货物已出库或被其他单据占用，不能修改属性')
  const serial = serialIn(after)
  if (serial && serial.valueId !== serialIn(before)?.valueId) refuseKnownSerial(company, lot.serviceId, serial)
  const target = lotFor(company, lot, after)
  for (const [{ lotId }, sign] of [[lot, -1], [target, 1]] as const) {
    const changed = lots.get(company, lotId)
    changed.quantity = new Decimal(quantity).times(sign).plus(changed.quantity).toNumber()
  }
  movements.get(company, came.movementId).lotId = target.lotId
}
