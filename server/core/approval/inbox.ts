/*
 * Builds a user's inbox from the approvals held in memory. Approvals are narrowed by company,
 * draft state and document kind, then matched against the relation tests, and finally turned into
 * list rows with fields read from the document.
 */
import { docKinds } from '../../../src/shell/docKinds'
import { isOneOf } from '../../../src/shell/status'
import { nameOf } from '../people'
import { AGREED, approvals, REJECTED, rowOf, trails, waiting, type Approval } from './documents'
import type { Reader } from './readers'

/** Inbox of a user. `getType` selects documents to decide (1), decided (2), created (3) or copied (4); otherwise all of these. */
export function inboxOf(who: Reader, getType?: unknown) {
  const { company, user } = who
  const filters: Record<number, (approval: Approval) => boolean> = {
    // An approver of a later step does not match until `current` reaches that step.
    1: (approval) => !!waiting(approval)?.userIds.includes(user.id),
    // Relies on the trail, so a decision still counts after the document is resubmitted with new
    // steps.
    2: ({ docId }) =>
      !!trails.get(docId)?.some(({ userId, operationType }) =>
        userId === user.id && isOneOf(operationType, AGREED, REJECTED)),
    3: (approval) => rowOf(approval)[approval.kind.creator] === user.id,
    4: ({ copies }) => copies.some(({ userId }) => userId === user.id),
  }
  // A missing or unknown type finds no filter, and a document then needs to pass just one of the
  // four tests.
  const selected = filters[Number(getType)]
  const tests = selected ? [selected] : Object.values(filters)
  return [...approvals.values()]
    .filter((approval) => approval.company === company && approval.state !== 'draft')
    .filter(({ kind }) => docKinds[kind.name].inbox !== undefined)
    .filter((approval) => tests.some((test) => test(approval)))
    .map((approval) => {
      const { kind, docId, submitted } = approval
      const row = rowOf(approval)
      const step = waiting(approval)
      return {
        billId: docId,
        billType: docKinds[kind.name].inbox,
        typeName: docKinds[kind.name].name,
        billNo: String(row[kind.number] ?? ''),
        receiver: String(row[kind.title] ?? ''),
        amount: kind.worth ? kind.worth(row, who) : kind.amount ? row[kind.amount] : null,
        billStatus: row[kind.statusField ?? 'status'],
        createTime: String((kind.created && row[kind.created]) ?? submitted),
        ownerName: nameOf(row[kind.creator]),
        wfvtId: step?.userIds.includes(user.id) ? step.wfvtId : undefined,
      }
    })
}
