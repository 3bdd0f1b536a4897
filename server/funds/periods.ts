import dayjs, { type Dayjs } from 'dayjs'
import { CLOSED, OPEN, type AccountingPeriod } from '../../src/funds/records'
import { countsOn, period, post, refuse, reply, table, type Company } from '../core'
import { closesBooks } from '../core/ledger'

const periods = table<AccountingPeriod, 'periodId'>('periodId')

const firstDay = (text: string) => dayjs(text.replace('年', '-').replace('月', '-01'))

function addMonths(company: Company, from: Dayjs, until: Dayjs, status = OPEN) {
  for (let month = from; month.isBefore(until); month = month.add(1, 'month')) {
    periods.add(company, { period: period(month.format('YYYY-MM-DD')), status })
  }
}

/** Whoever wants to begin in a later month can try everything until then. */
function startOf({ startPeriod }: Company) {
  const [start, present] = [firstDay(startPeriod), dayjs().startOf('month')]
  return start.isAfter(present) ? present : start
}

/**
 * The months since the company began, the latest last. A new one is open from its first day. Where the company has begun
 * earlier than it said at first, the months before are as the first one.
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

/** Whether a day lies in a month that takes no more documents. Whatever lies before the first month is closed with it. */
export function isClosed(company: Company, day: string) {
  const [all, name] = [periodsOf(company), period(day)]
  const month = all.find((one) => one.period === name) ?? (firstDay(company.startPeriod).isAfter(day) ? all[0] : undefined)
  return month?.status === CLOSED
}
closesBooks(isClosed)

/** For documents that may only lie in an open month. */
export function refuseClosed(company: Company, day: string) {
  if (isClosed(company, day)) refuse(`请联系系统管理员打开${day.slice(0, 7)}会计期`)
}

/** The day on which a document moves money or goods: its own, which has to be open, or today where that is still to come. */
export function dayToMove(company: Company, day: string) {
  refuseClosed(company, day)
  return countsOn(company, day)
}

/** Closes the months before the last few. Demo documents are written before that. */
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
