/** Services that are charged by use or by time. Their salesperson reports the quantity of each month. */
import dayjs from 'dayjs'
import {
  MONTH_CONFIRMED, MONEY, MONTH_REJECTED, REPORTED, TO_REPORT, type MonthRecord, type MonthRow, type MonthStatus,
  type Service,
} from '../../src/delivery/records'
import { isOneOf } from '../../src/shell/status'
import {
  attachments, between, book, cents, DATE_TIME, daysAfter, matches, nameOf, notify, now, post, refuse, registerExpectedEntries,
  reply, table, textOf, unbook, withRole, type Body, type Call, type Company, type Right,
} from '../core'
import { companies } from '../core/people'
import { dayToMove, isClosed, refuseClosed } from '../funds'
import { releaseOrdered, reserveOrdered } from '../goods'
import { products } from '../masterdata'
import { projects } from '../projects'
import { contracts, deliversWith, RUNNING, SALES, type Contract, type Line } from '../sales'
import { confirmsAtOnce, costOf, earned, openOf, shareOf } from './deliveries'

/** A service of a contract. The app shows it as a delivery. */
interface StoredService {
  deliverId: number
  /** The contract line. */
  detailId: number
}

/**
 * The report of one service for one month. Quantity and amount stay 0 until somebody enters them,
 * and they survive a rejection or cancellation as a proposal for the next report.
 */
interface Month {
  recordId: number
  deliverId: number
  /** Its first day. */
  month: string
  quantity: number
  amount: number
  status: MonthStatus
  bz: string
  rejectReason: string
  fjList: MonthRecord['fjList']
  /**
   * Set by confirm and cleared on cancellation. It can differ from the month itself, so cancelling
   * checks this day against the closed periods.
   */
  bookedOn?: string
  /**
   * The cost fixed at confirmation. While it is undefined, earnedIn estimates the cost instead.
   */
  cost?: number
}

const services = table<StoredService, 'deliverId'>('deliverId')
export const months = table<Month, 'recordId'>('recordId')

/**
 * The one valuation that keeps a service on delivery documents. A service without a valuation
 * counts as monthly.
 */
const ON_DISPATCH = '按发货'

/** True if a service is reported monthly, and so cannot be delivered by documents. */
export function isMonthly(company: Company, serviceId: number) {
  const { stock, serviceValuation } = products.get(company, serviceId)
  return !stock && serviceValuation !== ON_DISPATCH && !deliversWith(company)
}

interface Ordered {
  contract: Contract
  line: Line
}

/**
 * Months are stored and compared as text in this form, so the days used to look up a month have to
 * pass through here first.
 */
const startOfMonth = (day: string) => dayjs(day).startOf('month').format(DATE_TIME)

/** Adds a record for each month since the contract line was created, while the contract runs and the service is not complete. */
function addMonths(company: Company, { contract, line }: Ordered) {
  const { detailId, createTime } = line
  // The service is stored before the check below, so it gets its deliverId even if no month is
  // added for it.
  const service = services.of(company).find((one) => one.detailId === detailId) ?? services.add(company, { detailId })
  // Makes repeated calls harmless: a month that already has a record is not added again.
  const known = months.of(company).filter(({ deliverId }) => deliverId === service.deliverId).map(({ month }) => month)
  if (contract.status !== RUNNING || !openOf(company, detailId).quantity) return
  const { deliverId } = service
  // 31 days after the first of a month is always in the next month: 1 January leads to 1 February,
  // and 1 February to 3 or 4 March, which is cut back to 1 March. The end test compares text, so
  // it needs a format that sorts by time.
  for (let month = startOfMonth(createTime || contract.signTime); month <= now(); month = startOfMonth(daysAfter(month, 31))) {
    if (known.includes(month)) continue
    months.add(company, { deliverId, month, quantity: 0, amount: 0, status: TO_REPORT, bz: '', rejectReason: '', fjList: [] })
  }
}

/** All services of sales contracts by `deliverId`. Adds missing month records first. */
function orderedServices(company: Company) {
  const byLine = new Map<number, Ordered>()
  for (const contract of contracts.of(company)) {
    if (contract.docType !== SALES || !contract.signed) continue
    for (const line of contract.devo) if (isMonthly(company, line.serviceId)) byLine.set(line.detailId, { contract, line })
  }
  for (const one of byLine.values()) addMonths(company, one)
  // Turns the key from the contract line into the deliverId. A service whose line has left the
  // contract or is no longer monthly drops out here, although its records stay stored.
  return new Map(services.of(company).flatMap(({ deliverId, detailId }) => {
    const found = byLine.get(detailId)
    return found ? [[deliverId, found] as const] : []
  }))
}

function shownMonth({ company, can }: Call, record: Month, { line }: Ordered): MonthRecord {
  const { recordId, deliverId, month: oparateTime, status, bz, rejectReason, fjList } = record
  // This has to include the quantity of the record itself, since that is subtracted again below to
  // show what remains.
  const whole = openOf(company, line.detailId, recordId)
  const taken = isOneOf(status, MONTH_CONFIRMED, REPORTED)
  // A saved draft reserves nothing, so less may be open now than the user entered.
  const quantity = taken ? record.quantity : Math.min(record.quantity, whole.quantity)
  // A draft that takes the whole open quantity also takes the whole open amount, so no remainder
  // is left. For example, a draft of 6 for 150 with only 4 for 100 still open is shown as 4 for
  // 100.
  const amount = taken ? record.amount : quantity === whole.quantity ? whole.amount : Math.min(record.amount, whole.amount)
  // Without the right to see amounts the value is null rather than 0, so it cannot be mistaken for
  // a real amount.
  const money = (value: number) => (can(MONEY) ? cents(value) : null)
  return {
    recordId, deliverId, oparateTime, status, bz, rejectReason, fjList, recordUnit: quantity, recordAmount: money(amount),
    recordUndeliverUnit: cents(whole.quantity - quantity), recordUndeliverAmount: money(whole.amount - amount),
  }
}

/** The rows for lists of months, filtered by the request. */
export function monthRows(call: Call): MonthRow[] {
  const { company, body } = call
  const all = orderedServices(company)
  // Rejected months have to be reported again.
  const wanted = Number(body.status) === TO_REPORT ? [TO_REPORT, MONTH_REJECTED] : [Number(body.status)]
  // Any day of the month will do as a filter, because it is moved to the first day before the
  // comparison.
  const wantedMonth = body.oparateTime ? startOfMonth(body.oparateTime) : ''
  return months.of(company).flatMap((record) => {
    const found = all.get(record.deliverId)
    if (!found || (body.status && !wanted.includes(record.status))) return []
    const { contract, line } = found
    const { serviceValuation } = products.get(company, line.serviceId)
    const row = shownMonth(call, record, found)
    // Reported months still need a confirmation after the contract has ended.
    const current = contract.status === RUNNING && (row.recordUnit || row.recordUndeliverUnit)
    // Hides unreported and rejected months if the contract is no longer running or nothing is left
    // to report.
    if (!current && !isOneOf(record.status, REPORTED, MONTH_CONFIRMED)) return []
    if (!matches(wantedMonth, record.month) || !matches(body.serviceValuation, serviceValuation)) return []
    // The limits are ignored for users who may not see amounts, since the filtered list would
    // otherwise reveal them.
    if (call.can(MONEY) && !between(record.amount, body.samount, body.eamount)) return []
    return [{
      ...row, oparateTimeStr: record.month.slice(0, 7), relatedName: contract.relatedName, serviceName: line.serviceName,
      sellsOrderNo: contract.sellsOrderNo, realName: nameOf(contract.suserId),
    }]
  })
}

const lastDayOf = ({ month }: Month) => dayjs(month).endOf('month').format(DATE_TIME)

/** A service with its months. The requested month comes first; by default, the first one that can be reported. */
export function serviceOf(call: Call, deliverId: unknown): Service | undefined {
  const { company, body, can } = call
  const found = orderedServices(company).get(Number(deliverId))
  if (!found) return undefined
  const { contract, line } = found
  const records = months.of(company).filter((one) => one.deliverId === Number(deliverId))
  // If no month is requested or found, the first unreported or rejected month in an open period is
  // taken. If there is none either, the last record is shown, even if it is confirmed.
  const selected = records.find(({ month }) => body.oparateTime && month === startOfMonth(body.oparateTime)) ??
    records.find((one) => isOneOf(one.status, TO_REPORT, MONTH_REJECTED) && !isClosed(company, lastDayOf(one))) ??
    records[records.length - 1]
  // This happens if the service has no month at all, for example because its contract was not
  // running when the service was first stored.
  if (!selected) refuse('该服务没有需要提报的记录')
  // Only the selected record moves to the front; the others keep their order.
  const shown = [selected, ...records.filter((one) => one !== selected)].map((one) => shownMonth(call, one, found))
  const { suserId, relatedName, sellsOrderNo } = contract
  return {
    deliverId: Number(deliverId), suserId, realName: nameOf(suserId), relatedName, sellsOrderNo, serviceName: line.serviceName,
    serviceValuation: products.get(company, line.serviceId).serviceValuation ?? '',
    projectName: projects.find(company, contract.projectId)?.projectName ?? '', totalUnit: line.quantity,
    totalAmount: can(MONEY) ? line.amount : null, fjList: selected.fjList, records: shown,
  }
}

/** A service that the first salesperson of the demo company still has to report. */
export function serviceToReport() {
  const [company] = companies
  const [seller] = withRole(company, 'xsry')
  const own = [...orderedServices(company)].flatMap(([deliverId, { contract }]) =>
    (contract.suserId === seller.id && contract.status === RUNNING ? [deliverId] : []))
  // Rejected months do not count here. The result is undefined if the salesperson has nothing left
  // to report.
  return months.of(company).find(({ deliverId, status }) => status === TO_REPORT && own.includes(deliverId))?.deliverId
}

function recordOf({ company }: Call, recordId: unknown) {
  const record = months.get(company, recordId)
  // A record outlives its contract line, so a changed contract can leave it without one. The
  // request then ends here instead of working with missing data.
  return { record, ...(orderedServices(company).get(record.deliverId) ?? refuse('合同已变更，请刷新后查看')) }
}

/**
 * The salesperson of the contract passes without the right; others need it. The routes that call
 * this name no right of their own, so this is their permission check.
 */
const refuseOthers = ({ user, can }: Call, { suserId }: Contract, right: Right) =>
  suserId === user.id || can(right) || refuse('您无此权限')

post('/api/rs/updateRsDeliverRecord', (call) => {
  const { company, body, can } = call
  const { record, contract, line } = recordOf(call, body.recordId)
  refuseOthers(call, contract, 'rs:deliver:add')
  if (contract.status !== RUNNING) refuse('合同不在执行中')
  // A reported month may still be corrected. A confirmed one is already booked, so it has to be
  // cancelled first.
  if (record.status === MONTH_CONFIRMED) refuse('该记录已确认，不能修改')
  const whole = openOf(company, line.detailId, record.recordId)
  const quantity = Number(body.recordUnit) || 0
  if (quantity < 0 || quantity > whole.quantity) refuse(`${contract.sellsOrderNo}的提报量应在 0 到 ${whole.quantity} 之间`)
  // Users who may not see amounts cannot enter one: the stored amount stays if the quantity is
  // unchanged, and is otherwise undefined, so that it is computed below.
  const wanted = can(MONEY) ? Number(body.recordAmount) || 0 : quantity === record.quantity ? record.amount : undefined
  // A report of the whole open quantity ignores the entered amount and uses the share, so that
  // quantity and amount run out together.
  const amount = wanted !== undefined && quantity !== whole.quantity ? cents(wanted) : shareOf(whole, quantity)
  if (amount < 0 || amount > whole.amount) refuse(`${contract.sellsOrderNo}的提报金额超出待交付金额`)
  // With bctag the entry is only saved, so it may be empty or lie in a closed period.
  if (!body.bctag) {
    if (!quantity) refuse(`请填写${contract.sellsOrderNo}的提报量`)
    refuseClosed(company, lastDayOf(record))
  }
  // Changes the record only after the checks above, so a refused entry leaves it as it was. Saving
  // with bctag keeps the status: a month that was already reported stays reported, and its
  // reservation is made again below.
  Object.assign(record, {
    quantity, amount, bz: String(body.bz ?? ''), fjList: attachments(company, body.fjList, record.fjList),
    status: body.bctag ? record.status : REPORTED,
  })
  if (!body.bctag && confirmsAtOnce(company)) {
    // Since confirm does not set the status, its callers have to do so afterwards.
    confirm(company, record, { contract, line })
    Object.assign(record, { status: MONTH_CONFIRMED, rejectReason: '' })
  } else if (record.status === REPORTED) {
    reserveOrdered(company, record.recordId, [{ detailId: line.detailId, quantity, amount }])
  }
})

/** The ledger entries for the revenue and cost of a month. Before its confirmation, the cost is an estimate. */
function earnedIn(company: Company, record: Month, { contract, line: { serviceId } }: Ordered) {
  const { recordId, quantity, amount, bookedOn, month, cost } = record
  // A stored cost wins over the estimate, even if it is 0. The same holds for the booking day
  // below, which falls back to the first day of the month.
  const lines = [{ serviceId, amount, cost: cost ?? costOf(company, { serviceId, quantity }) }]
  return earned(company, contract.sellsOrderId, recordId, bookedOn ?? month, lines)
}

function confirm(company: Company, record: Month, found: Ordered) {
  const { recordId, quantity, amount } = record
  const { detailId, serviceId } = found.line
  // The day and the cost have to be on the record before earnedIn runs, because it reads both from
  // there. Otherwise the entries would carry the first day of the month and an estimate.
  record.bookedOn = dayToMove(company, lastDayOf(record))
  reserveOrdered(company, recordId, [{ detailId, quantity, amount }], true)
  record.cost = costOf(company, { serviceId, quantity })
  earnedIn(company, record, found).forEach((entry) => book(company, entry))
}

post('/api/rs/RsDeliverChange', 'rs:deliver:confirm', (call) => {
  const { company, body } = call
  const status = [MONTH_CONFIRMED, MONTH_REJECTED].find((one) => one === Number(body.status)) ?? refuse('请选择确认或驳回')
  const reason = textOf(body.rejectReason)
  if (status === MONTH_REJECTED && !reason) refuse('请输入理由')
  for (const { recordId } of (body.records ?? []) as Body[]) {
    const { record, ...found } = recordOf(call, recordId)
    const { sellsOrderNo, suserId } = found.contract
    // Stops a month from being confirmed twice, which would book its revenue twice.
    if (record.status !== REPORTED) refuse(`${sellsOrderNo}的交付记录已处理，请刷新后查看`)
    if (status === MONTH_CONFIRMED) confirm(company, record, found)
    else {
      // Makes the quantity available to other months again. The record keeps its numbers, and
      // shownMonth limits them to what is open by then.
      releaseOrdered(company, record.recordId)
      notify(company, [suserId], { title: `${sellsOrderNo}的${found.line.serviceName}提报被驳回`, markdown: reason })
    }
    Object.assign(record, { status, rejectReason: reason })
  }
  return reply(status === MONTH_CONFIRMED ? '确认成功' : '驳回成功')
})

post('/api/rs/cancelRsDeliverRecord', (call) => {
  const { company, body } = call
  const { record, ...found } = recordOf(call, body.recordId)
  refuseOthers(call, found.contract, 'rs:deliver:cancel')
  if (record.status !== MONTH_CONFIRMED) refuse('只能取消已确认的记录')
  refuseClosed(company, record.bookedOn ?? '')
  releaseOrdered(company, record.recordId)
  unbook(company, record.recordId)
  // The day and the cost are cleared because earnedIn would prefer them to fresh values when the
  // month is reported again.
  Object.assign(record, { status: TO_REPORT, bookedOn: undefined, cost: undefined })
  return reply('交付取消')
})

registerExpectedEntries((company) => {
  // Confirmed months are left out, since their entries are already booked and would count twice.
  const reported = months.of(company).filter(({ status }) => status === REPORTED)
  // Returns early to avoid collecting the services of the contracts when there is nothing to
  // expect.
  if (!reported.length) return []
  const all = orderedServices(company)
  return reported.flatMap((record) => {
    const found = all.get(record.deliverId)
    return found ? earnedIn(company, record, found) : []
  })
})
