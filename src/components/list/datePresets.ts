import dayjs, { type Dayjs } from 'dayjs'
import { DATE_TIME, DAY } from '@/shell/format'

export const CUSTOM = '8'

export const datePresets = [
  { label: '不限', value: '' },
  { label: '今天', value: '1' },
  { label: '昨天', value: '2' },
  { label: '本周', value: '3' },
  { label: '本月', value: '4' },
  { label: '上个月', value: '5' },
  { label: '本年', value: '6' },
  { label: '至今', value: '7' },
  { label: '自定义时间', value: CUSTOM },
]

const monday = (day: Dayjs) => day.subtract((day.day() + 6) % 7, 'day')

/** First and last second of a preset as request fields, empty for 不限. With `toDate`, 本月 ends today. */
export function presetRange(preset: string, toDate = false): [from: string, to: string] {
  const today = dayjs()
  const spans: Record<string, [Dayjs, Dayjs]> = {
    1: [today, today],
    2: [today.subtract(1, 'day'), today.subtract(1, 'day')],
    3: [monday(today), monday(today).add(6, 'day')],
    4: [today.startOf('month'), toDate ? today : today.endOf('month')],
    5: [today.subtract(1, 'month').startOf('month'), today.subtract(1, 'month').endOf('month')],
    6: [today.startOf('year'), today.endOf('year')],
    7: [dayjs('1900-01-01'), today],
  }
  const span = spans[preset]
  return span ? [span[0].startOf('day').format(DATE_TIME), span[1].endOf('day').format(DATE_TIME)] : ['', '']
}

/** From the first second of one day to the last second of another. */
export const dayRange = (from: string, to: string): [from: string, to: string] => [
  `${dayjs(from).format(DAY)} 00:00:00`,
  `${dayjs(to).format(DAY)} 23:59:59`,
]

/** The range from one month ago until today, with which date filters are filled initially. */
export const lastMonth = () => dayRange(dayjs().subtract(1, 'month').format(DAY), dayjs().format(DAY))

/** Like `dayRange`, for minutes. */
export const minuteRange = (from: string, to: string): [from: string, to: string] => [
  from.replace(/\d\d$/, '00'),
  to.replace(/\d\d$/, '59'),
]
