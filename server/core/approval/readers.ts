import { isOneOf } from '../../../src/shell/status'
import { wasNotified } from '../messages'
import type { Call, Who } from '../operations'
import { refuse } from '../refusal'
import { AGREED, approvals, HANDED_OVER, kinds, REJECTED, trails } from './documents'

function documentOf({ company }: Who, docId: number) {
  const kind = kinds.find(({ rows }) => rows.find(company, docId))
  return kind && { kind, row: kind.rows.find(company, docId)! }
}

const DECISIONS = [AGREED, REJECTED, HANDED_OVER]

/** True for the document's creator, its approvers and copy recipients, users who got a message about it, and its `concerns`. */
export function concerns(who: Who, docId: number): boolean {
  const { kind, row } = documentOf(who, docId) ?? {}
  if (!kind || !row) return false
  const { id } = who.user
  const { steps = [], copies = [] } = approvals.get(docId) ?? {}
  return row[kind.creator] === id || !!kind.concerns?.(row, who) || wasNotified(who.company, id, docId) ||
    steps.some(({ userIds }) => userIds.includes(id)) || copies.some(({ userId }) => userId === id) ||
    !!trails.get(docId)?.some(({ userId, operationType }) => userId === id && isOneOf(operationType, ...DECISIONS))
}

export type Reader = Pick<Call, 'company' | 'user' | 'can'>

/** True if the user has a permission to read this kind of document, or if the document concerns the user. */
export function maySee(who: Reader, docId: number) {
  const { kind, row } = documentOf(who, docId) ?? {}
  const readers = row && kind?.readers?.(row)
  return !readers || readers.some(who.can) || concerns(who, docId)
}

export function refuseWithoutAccess(who: Reader, docId: number) {
  if (!maySee(who, docId)) refuse('您无此权限')
}
