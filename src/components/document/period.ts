import { DATE_TIME, period, periodStart } from '@/shell/format'
import { ask, listOf } from '@/shell/http'

/** A month with its first and last moment, as queries want them. */
export interface Period {
  month: string
  from: string
  to: string
}

/** The last accounting period. */
export async function lastPeriod() {
  const periods = listOf<{ period: string }>(await ask('/api/sys/getacccoutp'))
  const start = periodStart(periods[periods.length - 1]?.period ?? '')
  return start && {
    month: start.format('YYYY-MM'),
    from: start.format(DATE_TIME),
    to: start.endOf('month').format(DATE_TIME),
  }
}

/** Whether documents may still be dated into the month of a day; nothing when that cannot be told. */
export async function inOpenPeriod(day: string) {
  const periods = await ask<object>('/api/sys/getacccoutp')
  return periods && listOf<{ period: string }>(periods).some((one) => one.period === period(day))
}
