import dayjs, { type Dayjs } from 'dayjs'
import { CLOSED, OPEN, type AccountingPeriod } from '../../src/funds/records'
import { bookingDate, period, post, refuse, reply, table, type Company } from '../core'
import { setPeriodCheck } from '../core/ledger'

const periods = table<AccountingPeriod, 'periodId'>('periodId')

const firstDay = (text: string) => dayjs(text.replace('年', '-').replace('月', '-01'))

function addMonths(company: Company, from: Dayjs, until: Dayjs, status = OPEN) {
  for (let month = from; month.isBefore(until); month = month.add(1, 'month')) {
    periods.add(company, { period: period(month.format('YYYY-MM-DD')), status })
  }
}

/** The first month of a company. A company with a later start begins this month, so that its users can try the app. */
function startOf({ startPeriod }: Company) {
  const [start, present] = [firstDay(startPeriod), dayjs().startOf('month')]
  return start.isAfter(present) ? present : start
}

/**
 * The months since the start of the company, the latest last. Missing months are added: new ones are open. If the start was
 * moved to an earlier month, the months before the first one get its status.
 */
function periodsOf(company: Company) {
  const rows = periods.of(company)
  const start = startOf(company)
  const [first, last] = [rows[0], rows[rows.length - 1]]
  addMonths(company, last ? firstDay(last.period).add(1, 'month') : start, dayjs().endOf('month'))
  if (first && company.startPeriod < first.period) {
    addMonths(company, start, firstDay(first.period), first.status)
    rows.sort((a, b) => a.period.localeCompare(b.period))
  }
  return rows
}

/** Whether the month of a day is closed. Days before the start of the company have the status of the first month. */
export function isClosed(company: Company, day: string) {
  const [all, name] = [periodsOf(company), period(day)]
  const month = all.find((one) => one.period === name) ?? (firstDay(company.startPeriod).isAfter(day) ? all[0] : undefined)
  return month?.status === CLOSED
}
setPeriodCheck(isClosed)

/** Refuses a document if the month of its date is closed. */
export function refuseClosed(company: Company, day: string) {
  if (isClosed(company, day)) refuse(`请联系系统管理员打开${day.slice(0, 7)}会计期`)
}

/** The day on which a document moves money or goods: its date, or today if that is in the future. Refuses closed months. */
export function dayToMove(company: Company, day: string) {
  refuseClosed(company, day)
  return bookingDate(company, day)
}

/** Closes all months except the last ones. Call it after creating the demo documents, which need open months. */
export function closeAllBut(company: Company, last: number) {
  for (const one of periodsOf(company).slice(0, -last)) one.status = CLOSED
}

const SETTINGS = 'setting:fin:period:menu'

post('/api/sys/getacccoutp', ({ company }) => periodsOf(company).filter(({ status }) => status === OPEN))

post('/api/sys/getAccountingPeriod', SETTINGS, ({ company, body }) =>
  ({ list: periodsOf(company).filter(({ period }) => period.startsWith(`${body.keyword}年`)) }))

post('/api/sys/updateAccountingPeriod', SETTINGS, ({ company, body }) => {
  const one = periods.get(company, body.periodId)
  one.status = Number(body.status) === CLOSED ? CLOSED : OPEN
  return reply(`${one.period}${one.status === CLOSED ? '已结账' : '已打开'}`)
})
