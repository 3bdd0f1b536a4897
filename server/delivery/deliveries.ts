import Decimal from 'decimal.js'
import { CONFIRMED, MONEY, PROJECT_STOCK, REJECTED, TO_CONFIRM, WAITING, type Delivery } from '../../src/delivery/records'
import { SERIAL } from '../../src/kits/attributes/records'
import { IN, OUT, SALE } from '../../src/kits/goods/records'
import { docKinds } from '../../src/shell/docKinds'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, book, bookedBy, cents, notify, now, optionOn, refuse, registerExpectedEntries, stockOn, sum, table, unbook,
  withRole, type Call, type Company, type NewEntry, type Who,
} from '../core'
import { dayToMove, refuseClosed } from '../funds'
import {
  attributeRows, attributesOf, averagePrice, cancelStockDocumentsOf, confirmStockDocument, makeStockDocument, openQuantity,
  releaseGoods, releaseOrdered, reserveGoods, reserveOrdered,
} from '../goods'
import { products } from '../masterdata'
import { agreedOf, contracts } from '../sales'

export interface StoredLine {
  recordId: number
  detailId: number
  serviceId: number
  /** Negative for returns, like `amount` and `cost`. */
  quantity: number
  amount: number
  /** The cost for the company; 0 until the delivery is confirmed. */
  cost: number
}

type Kept = 'sellsOrderId' | 'sellsOrderNo' | 'relatedName' | 'oparateTime' | 'note' | 'rejectReason' | 'fjList' | 'selectCount'

export interface StoredDelivery extends Pick<Delivery, Kept | 'deliverId' | 'referDeliverId' | 'status' | 'userId'> {
  whId?: number
  records: StoredLine[]
  createTime: string
  /** The settlement that created this delivery, if any. */
  receivableId?: number
  bookedOn?: string
}

export const deliveries = table<StoredDelivery, 'deliverId'>('deliverId')

export const contractOf = (company: Company, { sellsOrderId }: Pick<StoredDelivery, 'sellsOrderId'>) =>
  contracts.get(company, sellsOrderId)

const CONFIRMED_AT_ONCE = 5
/** True if approved deliveries and reported months need no confirmation. */
export const confirmsAtOnce = (company: Company) => optionOn(company, CONFIRMED_AT_ONCE)

/** Notifies the warehouse keepers, who hand over the goods and confirm the delivery. */
function askKeepers({ company }: Who, { deliverId, sellsOrderNo, referDeliverId }: StoredDelivery) {
  const { name, sources = [] } = docKinds[referDeliverId ? 'reverseDelivery' : 'delivery']
  const keepers = withRole(company, 'kgry').map(({ id }) => id)
  notify(company, keepers, { title: `${name}${sellsOrderNo}待您确认`, source: sources[sources.length - 1], targetId: deliverId })
}

/** The value of a delivery, or null if the user may not see amounts. */
export const worthOf = ({ records }: StoredDelivery, { can }: Pick<Call, 'can'>) =>
  (can(MONEY) ? sum(records, ({ amount }) => amount) : null)

const settings: Parameters<typeof approvable<StoredDelivery>>[2] = {
  number: 'sellsOrderNo', title: 'relatedName', creator: 'userId', created: 'createTime', worth: worthOf,
  status: { waiting: WAITING, approved: TO_CONFIRM, rejected: REJECTED },
  approved: (delivery, who) => (confirmsAtOnce(who.company) ? confirmDelivery : askKeepers)(who, delivery),
  readers: () => ['rs:deliver:view'],
  concerns: (delivery, { company, user }) => contracts.find(company, delivery.sellsOrderId)?.suserId === user.id,
}
const outgoing = approvable('delivery', deliveries, settings)
const returning = approvable('reverseDelivery', deliveries, settings)

export const approvalOf = ({ referDeliverId }: Pick<StoredDelivery, 'referDeliverId'>) => (referDeliverId ? returning : outgoing)

export interface Open {
  quantity: number
  amount: number
}

/** The quantity and amount of a contract line that a document can still deliver. */
export const openOf = (company: Company, detailId: number, documentId?: number): Open => ({
  quantity: openQuantity(company, detailId, documentId), amount: openQuantity(company, detailId, documentId, 'amount'),
})

const HOLDING = [WAITING, TO_CONFIRM, CONFIRMED]

/** The returns of a delivery, both confirmed and pending ones. */
const returnsOf = (company: Company, deliverId: number) =>
  deliveries.of(company).filter(({ referDeliverId, status }) => referDeliverId === deliverId && isOneOf(status, ...HOLDING))

/** The returned part of a delivery line, including pending returns. */
export function returnedOf(company: Company, deliverId: number, detailId: number, except?: number): Open {
  const lines = returnsOf(company, deliverId).filter((one) => one.deliverId !== except).flatMap(({ records }) => records)
    .filter((line) => line.detailId === detailId)
  const total = (key: 'quantity' | 'amount') => lines.reduce((all, line) => all.minus(line[key]), new Decimal(0)).toNumber()
  return { quantity: total('quantity'), amount: total('amount') }
}

/** The part of a confirmed delivery line that can still be returned. */
export function returnableOf(company: Company, deliverId: number, detailId: number, except?: number): Open {
  const line = deliveries.find(company, deliverId)?.records.find((one) => one.detailId === detailId)
  const back = returnedOf(company, deliverId, detailId, except)
  return {
    quantity: new Decimal(line?.quantity ?? 0).minus(back.quantity).toNumber(),
    amount: cents(new Decimal(line?.amount ?? 0).minus(back.amount)),
  }
}

/** The amount for a part of the open quantity. The last part gets the whole remaining amount, so that no cent is left over. */
export const shareOf = ({ quantity, amount }: Open, part: number) =>
  quantity && part !== quantity ? cents(new Decimal(amount).times(part).div(quantity)) : amount

/** Without the stock module, goods are delivered like services: nothing is moved. */
const goodsOf = (company: Company, { records }: StoredDelivery) =>
  (stockOn(company) ? records.filter(({ serviceId }) => products.get(company, serviceId).stock) : [])

/** The warehouse and project of the goods. Only uses the stock of the contract's project if the user has selected that. */
const placeOf = (company: Company, delivery: StoredDelivery) => ({
  // Deliveries that were submitted before the stock module was enabled have no warehouse.
  whId: delivery.whId ?? refuse('该交付没有选择仓库，请驳回后由提报人重新提报'),
  projectId: delivery.selectCount === PROJECT_STOCK ? agreedOf(company, delivery.sellsOrderId).projectId : undefined,
})

/** The serial numbers in a delivery for one contract line. */
const serialsOf = (company: Company, { records }: Pick<StoredDelivery, 'records'>, detailId: number) =>
  records.filter((line) => line.detailId === detailId).flatMap(({ recordId }) => attributesOf(company, recordId))
    .flatMap(({ listForm }) => listForm).filter(({ fieldType }) => fieldType === SERIAL).map(({ valueName }) => valueName)

function refuseUnreturnable(company: Company, delivery: StoredDelivery) {
  const { deliverId, referDeliverId, records } = delivery
  if (!referDeliverId) return
  const source = deliveries.find(company, referDeliverId)
  if (source?.status !== CONFIRMED) refuse('只有已确认的合同交付可以退货')
  const others = returnsOf(company, referDeliverId).filter((one) => one !== delivery)
  records.forEach(({ detailId, quantity, serviceId }) => {
    const back = others.flatMap((one) => serialsOf(company, one, detailId))
    const out = serialsOf(company, source, detailId).filter((serial) => !back.includes(serial))
    const unknown = serialsOf(company, delivery, detailId).find((serial) => !out.includes(serial))
    if (unknown) refuse(`序列号 ${unknown} 不在该交付中，或已退回`)
    const left = returnableOf(company, referDeliverId, detailId, deliverId).quantity
    if (-quantity > left) refuse(`${products.get(company, serviceId).serviceName}可退的数量只有 ${left}`)
  })
}

/** Assigns the quantities of the contract lines to the delivery. Returns also have to match the original delivery. */
function takeParts(company: Company, delivery: StoredDelivery, moved = false) {
  refuseUnreturnable(company, delivery)
  reserveOrdered(company, delivery.deliverId, delivery.records, moved)
}

/** Refuses quantities that are not open. Releases them again after the check, since drafts reserve nothing. */
export function refuseTooMuch(company: Company, delivery: StoredDelivery) {
  takeParts(company, delivery)
  releaseOrdered(company, delivery.deliverId)
}

/** Reserves the goods and the quantities of the contract lines for a submitted delivery. */
export function hold(company: Company, delivery: StoredDelivery) {
  refuseClosed(company, delivery.oparateTime)
  takeParts(company, delivery)
  const goods = goodsOf(company, delivery)
  if (!goods.length) return
  const place = placeOf(company, delivery)
  reserveGoods(company, { documentId: delivery.deliverId }, goods.map((line) =>
    ({ ...place, serviceId: line.serviceId, quantity: -line.quantity, attributeList: attributeRows(company, line.recordId) })))
}

/** The average price of goods in stock, or the cost price of a service, times the quantity. */
export function costOf(company: Company, { serviceId, quantity }: Pick<StoredLine, 'serviceId' | 'quantity'>) {
  const { stock, cost } = products.get(company, serviceId)
  return cents(new Decimal(stock && stockOn(company) ? averagePrice(company, serviceId) : cost).times(quantity))
}

/** Returned goods have the same cost as in the original delivery. */
function costOfReturn(company: Company, { referDeliverId }: StoredDelivery, line: StoredLine) {
  const source = deliveries.find(company, referDeliverId)?.records.find(({ detailId }) => detailId === line.detailId)
  return source?.quantity ? cents(new Decimal(source.cost).times(line.quantity).div(source.quantity)) : costOf(company, line)
}

/** Sets the cost of each line, and moves the goods by a separate stock document. */
function moveStock(who: Who, delivery: StoredDelivery) {
  const { company } = who
  const { deliverId: referId, referDeliverId, sellsOrderId, bookedOn: createTime } = delivery
  const goods = goodsOf(company, delivery)
  for (const line of delivery.records) line.cost = referDeliverId ? costOfReturn(company, delivery, line) : costOf(company, line)
  // The stock module may have been disabled since the goods were reserved.
  if (!goods.length) return releaseGoods(company, delivery.deliverId)
  const document = makeStockDocument(who, {
    direction: referDeliverId ? IN : OUT, type: SALE, ...placeOf(company, delivery), referId, sellsOrderId, createTime,
    lines: goods.map((line) => {
      const { serviceId, detailId } = line
      const quantity = Math.abs(line.quantity)
      const price = referDeliverId && quantity ? new Decimal(line.cost).abs().div(quantity).toNumber() : undefined
      return { serviceId, detailId, quantity, price, attributeList: attributeRows(company, line.recordId) }
    }),
  })
  confirmStockDocument(who, document)
  goods.forEach((line, at) => (line.cost = document.inventoryDetails[at].amount * Math.sign(line.quantity)))
}

type Earning = Pick<StoredLine, 'serviceId' | 'amount' | 'cost'>

/** The ledger entries for the revenue and the cost of each line. */
export function earned(company: Company, sellsOrderId: number, documentId: number, date: string, lines: Earning[]): NewEntry[] {
  const { relatedId: partnerId, suserId: employeeId, deptId, projectId } = agreedOf(company, sellsOrderId)
  return lines.flatMap(({ serviceId, amount, cost }) => {
    const common = { partnerId, employeeId, deptId, projectId, contractId: sellsOrderId, documentId, serviceId, date }
    return [
      { ...common, kind: 'delivered' as const, amount },
      { ...common, kind: 'expense' as const, type: '销售成本', amount: cost },
    ]
  })
}

/** Books returns on the employee, department and project of the original delivery, even if the contract has changed since. */
function earnedBy(company: Company, { sellsOrderId, deliverId, referDeliverId }: StoredDelivery, date: string, lines: Earning[]) {
  const [source] = referDeliverId ? bookedBy(company, referDeliverId) : []
  const { employeeId, deptId, projectId } = source ?? {}
  return earned(company, sellsOrderId, deliverId, date, lines).map((entry) =>
    (source ? { ...entry, employeeId, deptId, projectId } : entry))
}

export const bookDelivery = (company: Company, delivery: StoredDelivery) =>
  earnedBy(company, delivery, delivery.bookedOn ?? now(), delivery.records).forEach((entry) => book(company, entry))

/** Confirms a delivery: moves the goods, and books revenue and cost. */
export function confirmDelivery(who: Who, delivery: StoredDelivery) {
  const { company } = who
  delivery.bookedOn = dayToMove(company, delivery.oparateTime)
  takeParts(company, delivery, true)
  moveStock(who, delivery)
  delivery.status = CONFIRMED
  bookDelivery(company, delivery)
}

/** Reverses a confirmed delivery: its goods movements, contract quantities and ledger entries. */
export function takeBack(who: Who, delivery: StoredDelivery) {
  const { company } = who
  if (returnsOf(company, delivery.deliverId).length) refuse('该交付已有逆交付，请先取消逆交付')
  refuseClosed(company, delivery.bookedOn ?? now())
  cancelStockDocumentsOf(who, delivery.deliverId)
  releaseOrdered(company, delivery.deliverId)
  unbook(company, delivery.deliverId)
}

registerExpectedEntries((company) =>
  deliveries.of(company).filter(({ status }) => isOneOf(status, WAITING, TO_CONFIRM)).flatMap((delivery) => {
    const lines = delivery.records.map((line) =>
      ({ ...line, cost: delivery.referDeliverId ? costOfReturn(company, delivery, line) : costOf(company, line) }))
    return earnedBy(company, delivery, delivery.oparateTime, lines)
  }))
