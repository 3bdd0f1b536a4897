import { dateFormat } from '@/shell/format'
import { isOneOf } from '@/shell/status'
import { MONTHS, QUARTERS, YEAR, type BudgetSpan } from './records'

type Days = Pick<BudgetSpan, 'budgetYearBegin' | 'budgetYearEnd'>

const [MOST, LEAST] = [50, 2]

/** How much of its row the bar of each amount takes, in percent; nothing where there is nothing to compare. */
export function barWidths(amounts: number[]) {
  const highest = Math.max(...amounts)
  return highest > 0 ? amounts.map((amount) => Math.max((amount / highest) * MOST, LEAST)) : undefined
}

/** The year of a span, or its first and last day. */
export function spanText(kind: unknown, { budgetYearBegin: begin, budgetYearEnd: end }: Days) {
  if (isOneOf(Number(kind), MONTHS, QUARTERS, YEAR)) return dateFormat(begin, 'YYYY')
  return `${dateFormat(begin)}~${dateFormat(end)}`
}

/** What the periods of a span are called in a chart. */
export function periodLabels(kind: unknown, count: number, days: Days) {
  const units: Record<number, string> = { [MONTHS]: '月', [QUARTERS]: '季度' }
  const unit = units[Number(kind)]
  return Array.from({ length: count }, (_, at) => (unit ? `${at + 1}${unit}` : spanText(kind, days)))
}
