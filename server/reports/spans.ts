import dayjs from 'dayjs'
import { DATE_TIME, refuse } from '../core'

export interface Span {
  from: string
  to: string
}

/** The first and last second of a month such as "2025年07月". */
export function monthOf(period: unknown): Span {
  const [, year, month] = /^(\d{4})年(\d{2})月$/.exec(String(period)) ?? refuse('会计期间格式不正确')
  const start = dayjs(`${year}-${month}-01`)
  return { from: start.format(DATE_TIME), to: start.endOf('month').format(DATE_TIME) }
}

/** One second earlier. */
export const before = (time: string) => dayjs(time).subtract(1, 'second').format(DATE_TIME)
