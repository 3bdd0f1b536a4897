import { today } from './clock'
import { post } from './operations'
import type { Company } from './people'
import { refuse } from './refusal'
import { onEmpty } from './store'

const counters = new Map<string, number>()
onEmpty(() => counters.clear())

/** The next number of a series, such as XSDD202408060012. Each is handed out once. */
export function nextNumber({ orgId }: Company, prefix: string) {
  const key = `${orgId} ${prefix}`
  const count = (counters.get(key) ?? 0) + 1
  counters.set(key, count)
  return `${prefix}${today().replaceAll('-', '')}${String(count).padStart(4, '0')}`
}

post('/api/public/getAutoCode', ({ company, body }) => {
  const prefix = String(body.autoCode)
  return /^[A-Z]{2,6}$/.test(prefix) ? nextNumber(company, prefix) : refuse('没有这种编号')
})
