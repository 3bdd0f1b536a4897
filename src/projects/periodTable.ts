/** The periods of budgets: months, quarters, a year or a custom span. */
import { CUSTOM, MONTHS, QUARTERS, YEAR, type Period, type PeriodKind } from './records'

const numerals = ['一', '二', '三', '四', '五', '六', '七', '八', '九', '十', '十一', '十二']

interface Division {
  text: string
  value: PeriodKind
  /** Months per period. */
  months: number
  label: (numeral: string) => string
}

export const divisions: Division[] = [
  { text: '按月份', value: MONTHS, months: 1, label: (numeral) => `${numeral}月份` },
  { text: '按季度', value: QUARTERS, months: 3, label: (numeral) => `第${numeral}季度` },
  { text: '按年', value: YEAR, months: 12, label: () => '金额' },
  { text: '按自定', value: CUSTOM, months: 12, label: () => '金额' },
]

export const divisionOf = (kind: unknown) =>
  divisions.find(({ value }) => value === Number(kind)) ?? divisions[divisions.length - 1]!

const two = (value: number) => String(value).padStart(2, '0')

/** Start and end of the months `first` to `last` (1 to 12). */
function timesOf(year: number | string, first: number, last: number) {
  const lastDay = new Date(Number(year), last, 0).getDate()
  return { beginTime: `${year}-${two(first)}-01 00:00:00`, endTime: `${year}-${two(last)}-${two(lastDay)} 23:59:59` }
}

/** The periods of a year, with amount 0. */
export function periodsOf(kind: PeriodKind, year: number | string): Period[] {
  const { months, label } = divisionOf(kind)
  return numerals.slice(0, 12 / months).map((numeral, at) => ({
    label: label(numeral), index: at + 1, amount: '0', ...timesOf(year, at * months + 1, (at + 1) * months),
  }))
}
