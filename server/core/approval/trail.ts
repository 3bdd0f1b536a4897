/*
 * Builds the approval history of a document and adds comments to it. Both exports look up the
 * document by trail code and id and check the reader's access, but `trailOf` answers with an empty
 * list where `comment` refuses. The history consists of the recorded entries, followed by one
 * computed entry for the step that is still waiting.
 */
import { trailCode } from '../../../src/shell/docKinds'
import type { Attachment } from '../files'
import { employee, nameOf, type Company } from '../people'
import { refuse } from '../refusal'
import { asApprover } from './chain'
import {
  approvals, COMMENT, heading, kinds, nameAndNumber, notifyAbout, PENDING, record, trails, waiting, type Step,
} from './documents'
import { maySee, refuseWithoutAccess, type Reader } from './readers'

/** Finds a document by trail code and id. */
function documentAt(company: Company, docType: unknown, docId: unknown) {
  for (const kind of kinds) {
    // A matching id is not enough: the trail code of the kind, including its sub-kind if it has
    // one, must match too.
    const row = kind.rows.find(company, docId)
    if (row && trailCode(kind.name, kind.subKind && row[kind.subKind]) === Number(docType)) return { kind, row }
  }
  return undefined
}

const stepFields = ({ wfvtId, verifierId, type }: Partial<Step> = {}) => ({ wfvtId, verifierId, type })

export function trailOf(who: Reader, docType: unknown, docId: unknown) {
  const { company } = who
  const id = Number(docId)
  if (!documentAt(company, docType, id) || !maySee(who, id)) return []
  const done = (trails.get(id) ?? []).map(({ step, userId, ...entry }) => ({
    ...entry, ...stepFields(step), docType, userId, userName: nameOf(userId), imgUrl: employee(company, userId)?.imgUrl ?? '',
  }))
  const approval = approvals.get(id)
  const step = approval && waiting(approval)
  if (!step) return done
  const { realName, imgUrl } = asApprover(company, step)
  // Not stored, but derived from the approval on each call, so it disappears as soon as no step is
  // waiting.
  const pending = {
    ...stepFields(step),
    docType,
    userName: realName,
    imgUrl,
    operationType: PENDING,
    operationTypeName: '待审批',
    dingMessageBody: `${heading(approval)}需要您审批！`,
    dingIdList: step.userIds.map((userId) => employee(company, userId)?.dingId),
  }
  return [...done, pending]
}

export function comment(who: Reader, docType: unknown, docId: unknown, opinion: string, fjList: Attachment[], to: number[]) {
  const { company, user } = who
  const { kind, row } = documentAt(company, docType, docId) ?? refuse('单据不存在或已被删除')
  const id = Number(docId)
  refuseWithoutAccess(who, id)
  record(id, user, COMMENT, '评论', { opinion, fjList })
  // Without chosen readers, the creator of the document is notified.
  const readers = to.length ? to : [Number(row[kind.creator])]
  notifyAbout({ kind, company, docId: id }, readers, `${user.realName}评论了${nameAndNumber(kind, row)}`, opinion)
}
