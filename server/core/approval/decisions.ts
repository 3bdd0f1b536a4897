/*
 * Carries out decisions on pending steps: agreeing, rejecting and handing over. `decide` and
 * `handOver` both go through `ownStep`, which admits an approver of the current step and nobody
 * else. An agreement moves the document to its next step or, at the last one, calls `finish`; a
 * rejection calls `finish` immediately.
 */
import { markMessagesRead } from '../messages'
import type { Who } from '../operations'
import { ACTIVE, employee } from '../people'
import { refuse } from '../refusal'
import { onRollback, saveState } from '../undo'
import {
  AGREED, HANDED_OVER, heading, move, notifyAbout, notifyApprovers, record, REJECTED, releaseReserved, rowOf, setStatus, steps,
  waiting, type Approval, type Words,
} from './documents'

/**
 * Sets state and status before the callback runs, so the callback sees the final values and may
 * still change the row. Its return value is passed on to the caller.
 */
export function finish(approval: Approval, state: 'approved' | 'rejected', who: Who) {
  const { kind } = approval
  const row = kind.rows.get(who.company, approval.docId)
  move(approval, { state })
  setStatus(kind, row, kind.status[state])
  if (state === 'rejected') releaseReserved(approval)
  return kind[state]?.(row, who)
}

/** Returns a step if it is pending and the user may decide it; refuses otherwise. */
function ownStep({ company, user }: Who, wfvtId: unknown) {
  const { approval, step } = steps.get(Number(wfvtId)) ?? refuse('审批已处理，请刷新后查看')
  // Compares object identity, so a step of an earlier submission or one already passed is refused.
  if (approval.company !== company || waiting(approval) !== step) refuse('审批已处理，请刷新后查看')
  if (!step.userIds.includes(user.id)) refuse('当前不是由您审批')
  return { approval, step }
}

export function decide(who: Who, wfvtId: unknown, agrees: boolean, words: Omit<Words, 'step'> = {}) {
  const { approval, step } = ownStep(who, wfvtId)
  // One decision settles the step, so its other approvers have their messages marked as read too.
  for (const userId of step.userIds) markMessagesRead(who.company, userId, approval.docId)
  const last = approval.current === approval.steps.length - 1
  // Read before `finish`, whose callback may change the row.
  const subject = heading(approval)
  const creator = Number(rowOf(approval)[approval.kind.creator])
  record(approval.docId, who.user, agrees ? AGREED : REJECTED, agrees ? '同意' : '驳回', { ...words, step })
  const result = !agrees ? finish(approval, 'rejected', who) : last ? finish(approval, 'approved', who) : undefined
  if (agrees && !last) {
    // Has to precede `notifyApprovers`, which looks up the step at `current`.
    move(approval, { current: approval.current + 1 })
    notifyApprovers(approval)
  } else {
    // Include the reason: a document that returns to its last approved version may not show the trail.
    const reason = words.opinion ? `：${words.opinion}` : ''
    notifyAbout(approval, [creator, approval.submitter], agrees ? `${subject}已通过审批` : `${subject}被驳回${reason}`, words.opinion)
  }
  return result
}

export function handOver(who: Who, wfvtIds: unknown[], userId: unknown) {
  const next = employee(who.company, userId)
  if (!next || next.status !== ACTIVE) refuse('该员工不能审批')
  if (next.id === who.user.id) refuse('不能移交给自己')
  // `map` checks the whole list before the first change, so one refused id stops the handover of
  // the others. `planned` keeps the first approvers even after repeated handovers.
  for (const { approval, step } of wfvtIds.map((id) => ownStep(who, id))) {
    onRollback(saveState(step))
    const { name, userIds } = step
    Object.assign(step, { planned: step.planned ?? { name, userIds }, userIds: [next.id], name: undefined })
    record(approval.docId, who.user, HANDED_OVER, `移交给${next.realName}`, { step })
    notifyApprovers(approval)
  }
}
