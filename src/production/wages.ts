import dayjs from 'dayjs'
import { monthOf } from '@/components/document/period'
import { dateFormat } from '@/shell/format'
import { listOf } from '@/shell/http'
import { wageTotals } from './api'
import type { WageTotal } from './records'

/** Dimensions by which wages are grouped; `key` is the request field that selects one group. */
export const dimensions = [
  { text: '按负责人', value: 1, key: 'principal' },
  { text: '按加工车间', value: 2, key: 'deptId' },
  { text: '按项目', value: 3, key: 'projectId' },
  { text: '按产品服务', value: 4, key: 'serviceId' },
]

/** Route parameters of the levels below the first one. */
export interface WageGroup {
  startTime: string | number
  endTime: string | number
  id: number | string
  name: string
  type: number
  /** For persons: 1 employee, 2 partner. Both may have the same id. */
  userType?: number
  procedure?: number
}

/** The period of a level: the current month, unless both days are given. */
export function daysOf({ startTime, endTime }: Partial<WageGroup>) {
  const [from, to] = [startTime, endTime].map((day) => (Number(day) === 0 ? '' : dateFormat(day)))
  if (from && to) return { from, to }
  const month = monthOf(dayjs().toDate())
  return { from: dateFormat(month.from), to: dateFormat(month.to) }
}

export function groupKeys({ type, id, userType }: Partial<WageGroup>) {
  const { key } = dimensions.find(({ value }) => value === Number(type)) ?? dimensions[0]
  return { principalType: userType, [key]: id }
}

const ROWS = 10

/** Loads all pages. The server does not mark the last one, so loading stops at a page that is not full or has no new rows. */
export async function allWages(query: object) {
  const all = new Map<string, WageTotal>()
  for (let page = 1; ; page++) {
    const answer = await wageTotals({ ...query, page, rows: ROWS })
    if (answer.status !== 200) return answer
    const rows = listOf<WageTotal>(answer.data)
    const before = all.size
    for (const row of rows) all.set([row.proceId ?? '', row.rowsType ?? '', row.hsId].join(), row)
    if (rows.length < ROWS || all.size === before) return { ...answer, data: [...all.values()] }
  }
}
