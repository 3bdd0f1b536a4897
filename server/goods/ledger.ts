import Decimal from 'decimal.js'
import { SERIAL } from '../../src/kits/attributes/records'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { OUT, type Direction } from '../../src/kits/goods/records'
import type { StockKind } from '../../src/shell/docKinds'
import { book, byKey, cents, matches, now, refuse, shares, sum, table, type Company } from '../core'
import { documentName, onReturn } from '../core/approval/documents'
import { onRemove } from '../core/store'
import { products, warehouses } from '../masterdata'
import { projects } from '../projects/records'
import { attriBuild, combinations, type AttributeRow, type AttributeValue, type Combination } from './attributes'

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
interface Origin {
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

interface Movement extends Origin {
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
}

/** Transfers between warehouses or projects: nothing comes into the company or leaves it. */
export const TRANSFER = 0

const lots = table<Lot>('lotId')
export const movements = table<Movement>('movementId')
/** What a product in stock is worth as a whole: it moves at its average price. */
const values = table<{ id: number; serviceId: number; amount: number }>('id')
/** What submitted documents will take out. */
const holds = table<{ holdId: number; documentId: number; lotId: number; quantity: number }>('holdId')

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

/** Tells apart what shares its attributes from what does not. */
export const keyOf = (list: AttributeValue[]) => list.map(({ valueId }) => valueId).filter(Boolean).join()
const projectOf = (projectId: unknown) => (Number(projectId) > 0 ? Number(projectId) : undefined)

/** The lot of these goods in a place, new where there is none. */
function lotFor(company: Company, place: Pick<Move, 'serviceId' | 'whId' | 'projectId'>, list: AttributeValue[]): Lot {
  const { serviceId } = place
  const whId = warehouses.get(company, place.whId).id
  const projectId = projectOf(place.projectId)
  const known = lotsAt(company, { serviceId, whId, projectId: projectId ?? -2 }).find((lot) => keyOf(lot.values) === keyOf(list))
  return known ?? lots.add(company, { serviceId, whId, projectId, values: list, quantity: 0 })
}

/** How much of each lot is free for a document: what others hold is not. */
function freeFor(company: Company, documentId: number) {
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

/** A serial number belongs to one piece, which does not come in while it is there. */
function refuseTwins(company: Company, moves: Move[]) {
  const coming = new Set<string>()
  for (const { serviceId, quantity, attributeList } of moves) {
    for (const row of quantity > 0 ? combinations(company, serviceId, attributeList) : []) {
      const serial = serialIn(row.listForm)
      if (!serial) continue
      const { valueId, valueName } = serial
      const one = [serviceId, valueId].join()
      refuseKnownSerial(company, serviceId, serial)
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
  refuseTwins(company, goods)
  const free = freeFor(company, documentId)
  for (const { lot, quantity } of goods.filter((move) => move.quantity < 0).flatMap((move) => stepsOf(company, move, free))) {
    holds.add(company, { documentId, lotId: lot.lotId, quantity: -quantity })
  }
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

type Change = Omit<Movement, 'movementId' | 'amount'>

/** Changes a lot, what the product is worth, and the company's ledger. */
function carryOut(company: Company, change: Change, wanted: Decimal.Value) {
  const { serviceId, lotId, quantity, type, direction, projectId, documentId, contractId } = change
  const transfer = type === TRANSFER
  const amount = transfer ? cents(wanted) : worth(company, serviceId, quantity, wanted)
  if (lotId) {
    const lot = lots.get(company, lotId)
    lot.quantity = new Decimal(lot.quantity).plus(quantity).toNumber()
  }
  if (!transfer && amount) {
    const value = valueOf(company, serviceId)
    value.amount = cents(new Decimal(value.amount).plus(amount))
    const out = direction === OUT
    const common = { amount: out ? -amount : amount, documentId, projectId, contractId }
    book(company, { kind: out ? 'stockOut' : 'stockIn', ...common })
    if (stockKinds[type].production) book(company, { kind: out ? 'productionIn' : 'productionOut', ...common })
  }
  return movements.add(company, { ...change, amount })
}

/**
 * Moves the goods of a document, all of its lines or, where something is missing, none. Lots, values, the stock figures of
 * the reports and the company's ledger follow.
 */
export function moveGoods(company: Company, origin: Origin, moves: Move[]) {
  const { documentId, time = now() } = origin
  const goods = moves.filter(isGoods(company))
  askGuards(company, origin, goods)
  refuseTwins(company, goods)
  releaseGoods(company, documentId)
  const free = freeFor(company, documentId)
  const found = goods.map((move) => ({ move, steps: isRevaluation(move) ? undefined : stepsOf(company, move, free) }))
  return found.flatMap(({ move, steps }) => {
    const { serviceId, whId, to, lineId, detailId, quantity: size, price = averagePrice(company, serviceId) } = move
    const change = { ...origin, time, serviceId, lineId, detailId }
    const amount = move.amount ?? new Decimal(price).times(size).toNumber()
    if (!steps) {
      if (!onHand(company, { serviceId })) refuse(`${products.get(company, serviceId).serviceName}没有库存，不能调整成本`)
      return carryOut(company, { ...change, whId, projectId: projectOf(move.projectId), quantity: 0 }, amount)
    }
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
    carryOut(company, { ...movement, time: now(), quantity: -quantity, takenBack: true }, -amount)
  }
  returned.forEach((check) => check())
}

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
