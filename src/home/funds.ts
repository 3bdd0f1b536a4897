import { amountOf } from '@/shell/format'
import type { FinancialSummary } from './records'

/** The marks of the scale under the funds card. */
export const FUND_MONTHS = [0, 6, 12, 18, 24]

/** In cents, so that whole months come out whole. */
const cents = (amount: unknown) => Math.round(amountOf(amount) * 100)

/** For how many months the money lasts at the month's net outflow. */
function monthsLeft({ balance, lr, lc }: FinancialSummary) {
  const [held, inflow, outflow] = [balance, lr, lc].map(cents)
  if (held <= 0) return 0
  return inflow >= outflow ? Infinity : Math.ceil(held / (outflow - inflow))
}

/** For how many months the money lasts, rounded up to a mark of the scale. */
export function fundMonths(funds: FinancialSummary) {
  const left = monthsLeft(funds)
  return FUND_MONTHS.find((mark) => left <= mark) ?? 24
}

/** The part of the inflow that stayed, in percent. */
export function keptRatio({ lr, lc }: FinancialSummary) {
  const [inflow, outflow] = [lr, lc].map(cents)
  if (inflow <= outflow || inflow < 100) return 0
  return Number(((100 * Math.trunc((inflow - outflow) / 100)) / Math.trunc(inflow / 100)).toFixed(2))
}

/** How safe the company is, and the end of the arc on a scale of 18 months. */
export function fundState(funds: FinancialSummary) {
  const left = monthsLeft(funds)
  const end = Math.min(left, 18)
  if (left <= 6) return { text: '危险', colour: '#e32039', end }
  return left <= 12 ? { text: '预警', colour: '#f1d924', end } : { text: '安全', colour: '#47ce51', end }
}
