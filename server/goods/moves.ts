/** The one way in which goods move. */
import Decimal from 'decimal.js'
import { SERIAL } from '../../src/kits/attributes/records'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { OTHER, OUT } from '../../src/kits/goods/records'
import { book, cents, countsOn, moneyText, now, refuse, shares, type Company } from '../core'
import { onReturn } from '../core/approval/documents'
import { FOUND, LOST } from '../core/ledger'
import { onRemove } from '../core/store'
import { products, warehouses } from '../masterdata'
import { projects } from '../projects/records'
import { combinations, type AttributeRow, type AttributeValue } from './attributes'
import {
  averagePrice, freeFor, holds, keyOf, lots, lotsAt, movements, onHand, quantityOf, stockValue, TRANSFER, valueOf, type Lot,
  type Movement, type Origin,
} from './stock'

/** One line that moves goods: into the warehouse, or out of it with a negative quantity. Services stay where they are. */
export interface Move {
  serviceId: number
  whId: number
  projectId?: number | string
  quantity: number
  /** What a piece is worth; the average price without it. */
  price?: number
  /** Instead of a price: the value of the line, which may change without any quantity. */
  amount?: number
  /** How the quantity divides into lots. What leaves without naming any takes the oldest. */
  attributeList?: AttributeRow[]
  /** Where goods of a transfer arrive. */
  to?: { whId: number; projectId?: number | string }
  lineId?: number
  detailId?: number
}

type Mover = Pick<Origin, 'documentId' | 'referId'>
type Guard = (company: Company, place: { serviceId: number; whId: number }, mover: Mover) => void
const guards: Guard[] = []
/** Hears of all goods before a document holds, moves or takes them back, and may refuse. */
export const guardGoods = (guard: Guard) => void guards.push(guard)

/** A line that changes nothing but the value. */
const isRevaluation = ({ quantity, amount }: Pick<Move, 'quantity' | 'amount'>) => !quantity && amount !== undefined

function askGuards(company: Company, mover: Mover, moves: Pick<Move, 'serviceId' | 'whId' | 'to' | 'quantity' | 'amount'>[]) {
  for (const { serviceId, whId, to } of moves.filter((move) => !isRevaluation(move))) {
    for (const place of [whId, to?.whId ?? whId]) guards.forEach((guard) => guard(company, { serviceId, whId: place }, mover))
  }
}

const projectOf = (projectId: unknown) => (Number(projectId) > 0 ? Number(projectId) : undefined)

/** The lot of these goods in a place, new where there is none. */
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

/** Divides a line into its lots, and refuses what is not there. */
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
    // What is kept for a project goes last where none is named.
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

/** The pieces with a serial number that an order is about to take out. */
const leaving = (company: Company, mover: Mover, { valueId }: AttributeValue) =>
  quantityOf(holds.of(company).filter(({ orderId, lotId }) =>
    orderId === orderOf(mover) && lots.get(company, lotId).values.some((value) => value.valueId === valueId)))

/** A serial number belongs to one piece, which does not come in while it is there, unless the same order takes it out. */
function refuseTwins(company: Company, mover: Mover, moves: Move[]) {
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

/** Keeps for a submitted document what it will take out, until it moves these goods, or returns to its creator. */
export function holdGoods(company: Company, mover: Mover, moves: Move[]) {
  const { documentId } = mover
  releaseGoods(company, documentId)
  const goods = moves.filter(isGoods(company))
  askGuards(company, mover, goods)
  const free = freeFor(company, documentId)
  for (const { lot, quantity } of goods.filter((move) => move.quantity < 0).flatMap((move) => stepsOf(company, move, free))) {
    holds.add(company, { documentId, orderId: orderOf(mover), lotId: lot.lotId, quantity: -quantity })
  }
  refuseTwins(company, mover, goods)
}

export function releaseGoods(company: Company, documentId: number) {
  for (const hold of holds.of(company).filter((one) => one.documentId === documentId)) holds.remove(company, hold)
}

onRemove(releaseGoods)
onReturn(releaseGoods)

/** By how much a movement changes what a product is worth: the last piece takes all, and nothing makes it less than 0. */
function worth(company: Company, serviceId: number, quantity: number, wanted: Decimal.Value) {
  const value = stockValue(company, serviceId)
  const there = new Decimal(onHand(company, { serviceId }))
  if (there.plus(quantity).isZero()) return -value
  const amount = cents(wanted)
  return value + amount < 0 ? cents(new Decimal(value).div(there).times(quantity)) : amount
}

/** A change of cost takes full effect, or is refused. */
function revalue(company: Company, serviceId: number, wanted: Decimal.Value) {
  const { serviceName } = products.get(company, serviceId)
  if (!onHand(company, { serviceId })) refuse(`${serviceName}没有库存，不能调整成本`)
  const [value, amount] = [stockValue(company, serviceId), cents(wanted)]
  if (value < -amount) refuse(`${serviceName}的库存总值只有${moneyText(value)}元，不能调减${moneyText(-amount)}元`)
  return amount
}

type Change = Omit<Movement, 'movementId' | 'amount'>

/** What a count misses has cost its worth, and what it finds comes off that. Only counts make documents of this kind. */
function bookCounted(company: Company, change: Change, amount: number) {
  const { direction, type, referId, serviceId, documentId, operatorId: employeeId, projectId, time: date } = change
  if (type !== OTHER || !referId) return
  book(company, {
    kind: 'expense', type: direction === OUT ? LOST : FOUND, amount: -amount, serviceId, documentId, employeeId, projectId, date,
  })
}

/** Changes a lot, what the product is worth, and the company's ledger. */
function carryOut(company: Company, change: Change, wanted: Decimal.Value) {
  const { serviceId, lotId, quantity, type, direction, projectId, documentId, contractId, time: date } = change
  const transfer = type === TRANSFER
  const amount = transfer ? cents(wanted)
    : lotId ? worth(company, serviceId, quantity, wanted) : revalue(company, serviceId, wanted)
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

/**
 * Moves the goods of a document, all of its lines or, where something is missing, none. Lots, values, the stock figures of
 * the reports and the company's ledger follow.
 */
export function moveGoods(company: Company, origin: Origin, moves: Move[]) {
  const { documentId } = origin
  const time = countsOn(company, origin.time ?? now())
  const goods = moves.filter(isGoods(company))
  askGuards(company, origin, goods)
  refuseTwins(company, origin, goods)
  releaseGoods(company, documentId)
  const free = freeFor(company, documentId)
  const found = goods.map((move) => ({ move, steps: isRevaluation(move) ? undefined : stepsOf(company, move, free) }))
  return found.flatMap(({ move, steps }) => {
    const { serviceId, whId, to, lineId, detailId, quantity: size, price = averagePrice(company, serviceId) } = move
    const change = { ...origin, time, serviceId, lineId, detailId }
    const amount = move.amount ?? new Decimal(price).times(size).toNumber()
    if (!steps) return carryOut(company, { ...change, whId, projectId: projectOf(move.projectId), quantity: 0 }, amount)
    // The lots are worth as much as their line, to the cent.
    const amounts = shares(cents(amount), steps.map(({ quantity }) => quantity))
    return steps.flatMap(({ lot, quantity }, index) => {
      const { lotId, projectId } = lot
      const moved = carryOut(company, { ...change, whId, projectId, lotId, quantity }, amounts[index]!)
      if (!to) return moved
      const target = lotFor(company, { serviceId, ...to }, lot.values)
      const place = { whId: target.whId, projectId: target.projectId, lotId: target.lotId }
      return [moved, carryOut(company, { ...change, ...place, quantity: -quantity }, -moved.amount)]
    })
  })
}

/**
 * Takes back all that documents have moved: the same lots and the same amounts. Refuses where the goods are no longer there, or
 * came in again by another document.
 */
export function takeBackGoods(company: Company, ...documentIds: number[]) {
  const moved = documentIds.flatMap((documentId) => {
    const own = movements.of(company).filter((one) => one.documentId === documentId && !one.takenBack)
    askGuards(company, { documentId, referId: own[0]?.referId }, own)
    return own
  })
  const free = freeFor(company, 0)
  const returned: (() => void)[] = []
  // What left is there first: another of these documents may have brought some of it in again.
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
    const time = countsOn(company, movement.time)
    carryOut(company, { ...movement, time, quantity: -quantity, takenBack: true, takesBack: true }, -amount)
  }
  returned.forEach((check) => check())
}

interface Correction {
  /** The line and how much of it came in with these attributes. Another part of it may have the same ones. */
  detailId: number
  quantity: number
  before: AttributeValue[]
  after: AttributeValue[]
}

/** Goods that a line brought in get other attributes while all of them are there, not held and not locked. */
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
