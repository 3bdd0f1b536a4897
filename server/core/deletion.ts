import { docKinds } from '../../src/shell/docKinds'
import type { Right } from '../../src/shell/rightsTable'
import { kinds as documentKinds } from './approval/documents'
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

/** Its own number: some documents only have that of the record in question. */
const numberOf = (user: object, record: object) =>
  Object.entries(user).find(([key, value]) => /No$/.test(key) && value && !Object.values(record).includes(value))?.[1] as
    string | undefined

function kindNameOf(company: Company, user: object) {
  const kind = documentKinds.find(({ rows }) => rows.of(company).some((row) => row === user))
  return kind && docKinds[kind.name].name
}

/** Refuses where any other record refers to this one. `parts` are the records that go with it; `so` says what is refused. */
export function refuseIfUsed(company: Company, record: object, id: number, parts: object[] = [], so = '') {
  const users = recordsOf(company).filter((one) => one !== record && !parts.includes(one) && refers(one, id))
  if (!users.length) return
  const number = users.map((one) => numberOf(one, record)).find(Boolean)
  const kind = users.map((one) => kindNameOf(company, one)).find(Boolean)
  const name = number ? `单据 ${number} ` : kind ? `“${kind}”` : '其他数据'
  refuse(`已被${name}使用${so}`)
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
