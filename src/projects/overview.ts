import { dateFormat } from '@/shell/format'
import { isOneOf } from '@/shell/status'
import { MONTHS, QUARTERS, YEAR, type BudgetSpan } from './records'

type Days = Pick<BudgetSpan, 'budgetYearBegin' | 'budgetYearEnd'>

/** Width limits of a bar, in percent of the row. */
const [MAX, MIN] = [50, 2]

/** The width of each amount's bar, in percent of the row. Returns nothing if all amounts are 0. */
export function barWidths(amounts: number[]) {
  const highest = Math.max(...amounts)
  return highest > 0 ? amounts.map((amount) => Math.max((amount / highest) * MAX, MIN)) : undefined
}

/** The year of a span or, for custom periods, its first and last day. */
export function spanText(kind: unknown, { budgetYearBegin: begin, budgetYearEnd: end }: Days) {
  if (isOneOf(Number(kind), MONTHS, QUARTERS, YEAR)) return dateFormat(begin, 'YYYY')
  return `${dateFormat(begin)}~${dateFormat(end)}`
}

/** Chart labels for the periods of a span. */
export function periodLabels(kind: unknown, count: number, days: Days) {
  const units: Record<number, string> = { [MONTHS]: '月', [QUARTERS]: '季度' }
  const unit = units[Number(kind)]
  return Array.from({ length: count }, (_, at) => (unit ? `${at + 1}${unit}` : spanText(kind, days)))
}
