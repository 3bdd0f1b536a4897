import { docKinds } from '../../src/shell/docKinds'
import type { Right } from '../../src/shell/rightsTable'
import { kinds as documentKinds } from './approval/documents'
import { post, type Call } from './operations'
import type { Company } from './people'
import { refuse } from './refusal'
import { recordsOf } from './store'

/** Fields that link a dependent record, such as a message, to its document. They do not prevent its deletion. */
const LINK_TO_OWNER = ['targetId', 'docId']

function refers(value: unknown, id: number): boolean {
  if (!value || typeof value !== 'object') return false
  return Object.entries(value).some(([key, field]) => {
    if (/IdList$/.test(key)) return (field as unknown[]).map(Number).includes(id)
    return typeof field === 'object'
      ? refers(field, id)
      : Number(field) === id && /(Id|Bankid)$/.test(key) && !LINK_TO_OWNER.includes(key)
  })
}

/** Number of a document that refers to `record`, unless it is only a copy of the number of `record`. */
const numberOf = (referrer: object, record: object) =>
  Object.entries(referrer).find(([key, value]) => /No$/.test(key) && value && !Object.values(record).includes(value))?.[1] as
    string | undefined

function kindNameOf(company: Company, referrer: object) {
  const kind = documentKinds.find(({ rows }) => rows.of(company).some((row) => row === referrer))
  return kind && docKinds[kind.name].name
}

/** Refuses if another record refers to this one. Ignores `parts`, which are deleted with it. `so` is appended to the message. */
export function refuseIfUsed(company: Company, record: object, id: number, parts: object[] = [], so = '') {
  const referrers = recordsOf(company).filter((one) => one !== record && !parts.includes(one) && refers(one, id))
  if (!referrers.length) return
  const number = referrers.map((one) => numberOf(one, record)).find(Boolean)
  const kind = referrers.map((one) => kindNameOf(company, one)).find(Boolean)
  const name = number ? `单据 ${number} ` : kind ? `“${kind}”` : '其他数据'
  refuse(`已被${name}使用${so}`)
}

type Remove = (call: Call, id: unknown) => void
const kinds = new Map<string, { needs: Right; remove: Remove }>()

/** Registers records of a table for the shared delete operation, with the required permission. */
export const deletable = (sourceTable: string, needs: Right, remove: Remove) =>
  void kinds.set(sourceTable, { needs, remove })

post('/api/sys/delData', (call) => {
  const kind = kinds.get(String(call.body.sourceTable)) ?? refuse('不能删除这类数据')
  if (!call.can(kind.needs)) refuse('您无此权限')
  kind.remove(call, call.body.value)
})
