import type { Right } from '../../src/shell/rightsTable'
import { post, type Call } from './operations'
import type { Company } from './people'
import { refuse } from './refusal'
import { recordsOf } from './store'

/** Names of fields that only say where a record belongs, such as a message or a bank account. */
const BELONGS = ['targetId', 'docId']

function refers(value: unknown, id: number): boolean {
  if (!value || typeof value !== 'object') return false
  return Object.entries(value).some(([key, field]) => {
    if (/IdList$/.test(key)) return (field as unknown[]).map(Number).includes(id)
    return typeof field === 'object'
      ? refers(field, id)
      : Number(field) === id && /(Id|Bankid)$/.test(key) && !BELONGS.includes(key)
  })
}

const numberOf = (record: object) =>
  Object.entries(record).find(([key, value]) => /No$/.test(key) && value)?.[1] as string | undefined

/** Refuses where any other record refers to this one. `parts` are the records that go with it; `so` says what is refused. */
export function refuseIfUsed(company: Company, record: object, id: number, parts: object[] = [], so = '') {
  const users = recordsOf(company).filter((one) => one !== record && !parts.includes(one) && refers(one, id))
  const number = users.map(numberOf).find(Boolean)
  if (users.length) refuse(`已被${number ? `单据 ${number} ` : '其他数据'}使用${so}`)
}

type Remove = (call: Call, id: unknown) => void
const kinds = new Map<string, { needs: Right; remove: Remove }>()

/** Lets the shared delete remove records of one more kind, for those who hold the permission. */
export const deletable = (sourceTable: string, needs: Right, remove: Remove) =>
  void kinds.set(sourceTable, { needs, remove })

post('/api/sys/delData', (call) => {
  const kind = kinds.get(String(call.body.sourceTable)) ?? refuse('不能删除这类数据')
  if (!call.can(kind.needs)) refuse('您无此权限')
  kind.remove(call, call.body.value)
})
