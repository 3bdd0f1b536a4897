import { today } from './clock'
import { post } from './operations'
import type { Company } from './people'
import { refuse } from './refusal'
import { registerState } from './store'
import { textOf } from './lists'

const counters = registerState(new Map<string, number>())

/** Next number of a series, such as XSDD202408060012. Each call returns a new number. */
export function nextNumber({ orgId }: Company, prefix: string) {
  const key = `${orgId} ${prefix}`
  const count = (counters.get(key) ?? 0) + 1
  counters.set(key, count)
  return `${prefix}${today().replaceAll('-', '')}${String(count).padStart(4, '0')}`
}

interface Wanted<Row> {
  typed: unknown
  former?: Row
  /** Prefix of the series, if a new number is needed. */
  prefix: string
  /** Name of the number in the error message. */
  name?: string
}

/** Number of a record that is being saved: as typed, else unchanged, else the next one. Refuses duplicates. */
export function ownNumber<Key extends string, Row extends Record<Key, string>>(
  company: Company, { of }: { of: (company: Company) => Row[] }, key: Key, { typed, former, prefix, name = '单号' }: Wanted<Row>,
): string {
  const number = textOf(typed) || former?.[key] || nextNumber(company, prefix)
  if (of(company).some((one) => one !== former && one[key] === number)) refuse(`${name} ${number} 已被使用`)
  return number
}

post('/api/public/getAutoCode', ({ company, body }) => {
  const prefix = String(body.autoCode)
  return /^[A-Z]{2,6}$/.test(prefix) ? nextNumber(company, prefix) : refuse('没有这种编号')
})
