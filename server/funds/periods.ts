import dayjs from 'dayjs'
import { CLOSED, OPEN, type AccountingPeriod } from '../../src/funds/records'
import { period, post, refuse, reply, table, type Company } from '../core'

const periods = table<AccountingPeriod>('periodId')

const firstDay = (text: string) => dayjs(text.replace('年', '-').replace('月', '-01'))

/** The months since the company began, the latest last. A new one is open from its first day. */
function periodsOf(company: Company) {
  const rows = periods.of(company)
  const last = rows[rows.length - 1]
  let next = last ? firstDay(last.period).add(1, 'month') : firstDay(company.startPeriod)
  for (; next.isBefore(dayjs()); next = next.add(1, 'month')) {
    periods.add(company, { period: period(next.format('YYYY-MM-DD')), status: OPEN })
  }
  return rows
}

/** Whether a day lies in a month that takes no more documents. Whatever lies before the first month is closed with it. */
export function isClosed(company: Company, day: string) {
  const all = periodsOf(company)
  const month = all.find((one) => one.period === period(day)) ?? (firstDay(company.startPeriod).isAfter(day) ? all[0] : undefined)
  return month?.status === CLOSED
}

/** For documents that may only lie in an open month. */
export function refuseClosed(company: Company, day: string) {
  if (isClosed(company, day)) refuse(`请联系系统管理员打开${day.slice(0, 7)}会计期`)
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
