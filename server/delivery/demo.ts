/*
 * Fills a company with sample deliveries, returns and monthly service reports, unless deliversWith
 * already returns something for it. Almost all of it goes through perform with the same paths that
 * the request handlers serve, so their checks apply here too. Signed sales contracts are delivered
 * first; then come deliveries left in different states, two returns, stock for what is still open,
 * and the monthly reports. This order matters: returns look for confirmed deliveries, and the last
 * stock entries count what the earlier steps left open.
 */
import dayjs from 'dayjs'
import { CONFIRMED, MONTH_CONFIRMED, MONTH_REJECTED, TO_REPORT, type MonthStatus } from '../../src/delivery/records'
import { IN, OTHER } from '../../src/kits/goods/records'
import { at, daysAgo, demoData, now, perform, stockOn, withRole, type Body, type Company, type Employee } from '../core'
import { products, warehouses } from '../masterdata'
import { contracts, deliversWith, RUNNING, SALES, type Contract } from '../sales'
import { rowsFor, typeNamed, write } from '../stock/demo'
import { approvalOf, deliveries, openOf } from './deliveries'
import { isMonthly, months } from './months'

interface Staff {
  keeper: Employee
  seller: Employee
}

/** The status in which a demo delivery ends. */
type End = 'confirmed' | 'toConfirm' | 'refused' | 'waiting' | 'draft'

/**
 * The date and the empty attachments are defaults that body can override. A waiting delivery stops
 * right after submitting. The others are agreed first, because confirmDeliver and rejectDeliver
 * refuse a delivery that is not waiting for its confirmation.
 */
const send = (company: Company, { keeper, seller }: Staff, body: Body, end: End) => {
  const path = end === 'draft' ? 'saveDeliver' : 'submitDeliver'
  const deliverId = perform<number>(company, seller, `/api/rs/${path}`, { oparateTime: now(), fjList: [], ...body })
  const delivery = deliveries.get(company, deliverId)
  if (end === 'draft' || end === 'waiting') return
  approvalOf(delivery).agree(company, delivery)
  if (end === 'confirmed') perform(company, keeper, '/api/rs/confirmDeliver', { deliverId })
  if (end === 'refused') {
    perform(company, keeper, '/api/rs/rejectDeliver', { deliverIds: [deliverId], rejectReason: '客户要求下周送货，请修改交付日期' })
  }
}

/** Delivery lines for a part of the open quantities of a contract. */
const openLines = (company: Company, { devo }: Contract, part = 1) =>
  devo.filter(({ serviceId }) => !isMonthly(company, serviceId)).flatMap(({ detailId, serviceId }) => {
    const product = products.get(company, serviceId)
    // Rounding up keeps small lines alive: half of 5 open pieces gives 3, and half of 1 gives 1.
    // Only a line with nothing open becomes 0 and is dropped below.
    const recordUnit = Math.ceil(openOf(company, detailId).quantity * part)
    // With the stock module on, submitDeliver refuses goods with attributes unless their rows add
    // up to the quantity of the line.
    const attributeList = product.openAttri && product.stock ? rowsFor(company, product, recordUnit) : undefined
    return recordUnit ? [{ detailId, serviceId, recordUnit, attributeList }] : []
  })

/** Adds the goods to the stock, so that they can be delivered. */
function produce(company: Company, keeper: Employee, whId: number, records: ReturnType<typeof openLines>) {
  const goods = records.filter(({ serviceId }) => products.get(company, serviceId).stock)
  if (!goods.length || !stockOn(company)) return
  write(company, keeper, IN, {
    type: OTHER, whId, orderType: typeNamed(company, '其他入库'), memo: '自产成品入库',
    inventoryDetails: goods.map(({ serviceId, recordUnit: quantity, attributeList }) =>
      ({ serviceId, quantity, price: products.get(company, serviceId).cost, attributeList })),
  })
}

/** Delivers a part of the open quantities of a contract. */
function deliver(company: Company, staff: Staff, contract: Contract, end: End = 'confirmed', part = 1) {
  const whId = warehouses.of(company)[stockOn(company) ? 1 : 0].id
  const records = openLines(company, contract, part)
  produce(company, staff.keeper, whId, records)
  // Without lines nothing is sent, since submitDeliver refuses an empty delivery.
  if (records.length) send(company, staff, { sellsOrderId: contract.sellsOrderId, whId, records }, end)
}

/** Returns one piece of a delivery. */
function takeBack(company: Company, staff: Staff, skip: number, end: End) {
  const loose = deliveries.of(company).filter(({ status, referDeliverId, records: [line] }) =>
    status === CONFIRMED && !referDeliverId && line.quantity > 2 && !products.get(company, line.serviceId).openAttri)
  // Counts back from the end of the list: with 10 matches and a skip of 4, index 5 is taken. There
  // must be at least skip + 1 matches.
  const { deliverId, whId, records: [{ detailId, serviceId }] } = loose[loose.length - 1 - skip]
  send(company, staff, {
    referDeliverId: deliverId, whId, note: '客户验收时发现外观划伤', records: [{ detailId, serviceId, recordUnit: -1 }],
  }, end)
}

/**
 * Maps the unit of a service to its valuation. None of these values is the one that isMonthly
 * excludes, so services with these units are reported monthly.
 */
const valuations: Record<string, string> = { 年: '按租期', 人天: '按消耗', 次: '按消耗' }

/** The quantity of a service that is reported for each month. */
const PART = 0.25

/** Reports services at the end of each month. In the current month, some reports are still missing. */
function reportMonths(company: Company, { keeper }: Staff) {
  const seller = withRole(company, 'xsry')[0]
  const [boss] = withRole(company, 'cjgly')
  const toReport = () =>
    perform<{ list: Body[] }>(company, boss, '/api/rs/getDeliverByAnyField', { orgId: 1, status: TO_REPORT }).list
  const change = (recordId: number, status: MonthStatus, rejectReason = '') =>
    perform(company, keeper, '/api/rs/RsDeliverChange', { records: [{ recordId }], status, rejectReason })
  for (const [index, { recordId, realName }] of toReport().entries()) {
    const { month } = months.get(company, recordId)
    const thisMonth = dayjs(month).isSame(dayjs(), 'month')
    // The first salesperson keeps unreported months, which serviceToReport looks for.
    if (thisMonth && (index % 3 === 0 || realName === seller.realName)) continue
    at(thisMonth ? now() : dayjs(month).endOf('month').format('YYYY-MM-DD 17:30:00'), () => {
      // The list is read again for each record, because reporting one month changes what is open
      // for the other months of the same service.
      const row = toReport().find((one) => one.recordId === recordId)
      const [quantity, amount] = [row?.recordUndeliverUnit, row?.recordUndeliverAmount]
      // Written as a negation so that a row that is no longer listed, with an undefined quantity,
      // is skipped too.
      if (!(quantity > PART)) return
      perform(company, seller, '/api/rs/updateRsDeliverRecord', {
        recordId, recordUnit: PART, recordAmount: (amount * PART) / quantity, bz: index % 2 ? '' : '已按计划上门', fjList: [],
      })
      // Past months are confirmed. In the current month, indexes 1, 7 and 13 are rejected, while
      // 2, 4 and 5 stay reported.
      if (!thisMonth) change(recordId, MONTH_CONFIRMED)
      else if (index % 3 === 1 && index % 2) change(recordId, MONTH_REJECTED, '缺少客户签字的服务单')
    })
  }
}

demoData((company) => {
  if (deliversWith(company)) return
  for (const product of products.of(company)) {
    // This has to happen before the first delivery, because openLines asks isMonthly which lines
    // to leave out.
    if (!product.stock) product.serviceValuation = valuations[product.serviceUnit] ?? product.serviceValuation
  }
  const sellers = withRole(company, 'xsry')
  const [keeper] = withRole(company, 'kgry')
  const signed = contracts.of(company).filter((one) => one.docType === SALES && one.status === RUNNING)
  const ageOf = ({ signTime }: Contract) => dayjs().diff(dayjs(signTime).startOf('day'), 'day')
  const isOld = (contract: Contract) => ageOf(contract) > 170
  for (const contract of signed) {
    // Takes four digits that stand at the end or before a hyphen: a number ending in 0012-3 gives
    // 12. Without a match the result is 0.
    const index = Number(/\d{4}(?=$|-)/.exec(contract.sellsOrderNo))
    const ago = ageOf(contract)
    // Skip contracts of the last week, except today's: without them, reports would be empty on the first day of a month.
    if (ago && ago < 8) continue
    // Decides whether the last contract line stays undelivered. Index 20 leaves it out for an old
    // contract (20 % 13 is 7), but not for a newer one (20 % 3 is 2).
    const whole = isOld(contract) ? index % 13 !== 7 : index % 3 !== 1
    const { devo } = contract
    const staff = { keeper, seller: sellers[index % 4] }
    const ready = { ...contract, devo: whole ? devo : devo.slice(0, -1) }
    at(daysAgo(Math.max(ago - 8, 0)), () => deliver(company, staff, ready))
  }

  const staff = { keeper, seller: sellers[0] }
  // Old contracts end soon, so leave them out.
  const open = signed.filter((contract) => !isOld(contract)).filter(({ devo }) =>
    devo.some(({ detailId, serviceId }) => !isMonthly(company, serviceId) && openOf(company, detailId).quantity > 1))
  const ends: End[] = ['draft', 'waiting', 'toConfirm', 'refused', 'waiting', 'confirmed']
  // Pairs each end with one open contract, from a draft five days ago to a confirmed delivery
  // today. If there are fewer contracts, the remaining ends are left out.
  ends.forEach((end, index) => open[index] && at(daysAgo(5 - index), () => deliver(company, staff, open[index], end, 0.5)))
  at(daysAgo(9), () => takeBack(company, staff, 4, 'confirmed'))
  at(daysAgo(1), () => takeBack(company, staff, 6, 'waiting'))
  // Add the goods of all open deliveries to the stock of the warehouse that new deliveries use by default.
  const [{ id: defaultWhId }] = warehouses.of(company)
  for (const contract of signed) {
    at(contract.signTime, () => produce(company, keeper, defaultWhId, openLines(company, contract)))
  }
  reportMonths(company, staff)
})
