import dayjs, { type Dayjs } from 'dayjs'
import { DATE_TIME, period, periodStart } from '@/shell/format'
import { ask, askRows, call, listOf } from '@/shell/http'

/** A month with its first and last second, as requests need them. */
export interface Period {
  month: string
  from: string
  to: string
}

const PERIODS = '/api/sys/getacccoutp'

export function monthOf(day: Date | Dayjs | string | number): Period {
  const start = dayjs(day).startOf('month')
  return { month: start.format('YYYY-MM'), from: start.format(DATE_TIME), to: start.endOf('month').format(DATE_TIME) }
}

function latestOf(data: unknown) {
  const periods = listOf<{ period: string }>(data)
  const start = periodStart(periods[periods.length - 1]?.period ?? '')
  return start && monthOf(start)
}

/** The latest accounting period. */
export const lastPeriod = async () => latestOf(await ask(PERIODS))

/** Like `lastPeriod`, but returns errors for the screen to show. */
export async function askLastPeriod() {
  const answer = await call(PERIODS, {}, { quiet: true })
  return { ...answer, data: latestOf(answer.data) }
}

/** Whether documents can still be dated on this day. Returns nothing if the request fails. */
export async function inOpenPeriod(day: string) {
  const periods = await askRows<{ period: string }>(PERIODS)
  return periods?.some((one) => one.period === period(day))
}
