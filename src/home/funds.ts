import { amountOf } from '@/shell/format'
import type { FinancialSummary } from './records'

/** Marks on the scale of the funds card, in months. */
export const FUND_MONTHS = [0, 6, 12, 18, 24]

/** Whole cents avoid rounding errors, which could add a month. */
const cents = (amount: unknown) => Math.round(amountOf(amount) * 100)

/** For how many months the balance lasts at the net outflow of this month. */
function monthsLeft({ balance, lr, lc }: FinancialSummary) {
  const [held, inflow, outflow] = [balance, lr, lc].map(cents)
  if (held <= 0) return 0
  return inflow >= outflow ? Infinity : Math.ceil(held / (outflow - inflow))
}

/** For how many months the balance lasts, rounded up to a mark on the scale. */
export function fundMonths(funds: FinancialSummary) {
  const left = monthsLeft(funds)
  return FUND_MONTHS.find((mark) => left <= mark) ?? 24
}

/** Percentage of the inflow that was not spent. Only whole yuan count. */
export function keptRatio({ lr, lc }: FinancialSummary) {
  const [inflow, outflow] = [lr, lc].map(cents)
  if (inflow <= outflow || inflow < 100) return 0
  return Number(((100 * Math.trunc((inflow - outflow) / 100)) / Math.trunc(inflow / 100)).toFixed(2))
}

/** Risk level by the months that the balance lasts, and the end of the arc on the gauge of 18 months. */
export function fundState(funds: FinancialSummary) {
  const left = monthsLeft(funds)
  const end = Math.min(left, 18)
  if (left <= 6) return { text: '危险', colour: '#e32039', end }
  return left <= 12 ? { text: '预警', colour: '#f1d924', end } : { text: '安全', colour: '#47ce51', end }
}
