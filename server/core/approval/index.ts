import type { DocKindName } from '../../../src/shell/docKinds'
import { anHourLater, now } from '../clock'
import type { Attachment } from '../files'
import { markMessagesRead } from '../messages'
import type { Who } from '../operations'
import { employee, nameOf, type Company } from '../people'
import { refuse } from '../refusal'
import { newId, type Table } from '../store'
import { put } from '../undo'
import { asApprover, asCopy, copiesFor, flowOf, stepsFor } from './chain'
import { decide, finish } from './decisions'
import {
  approvals, heading, kinds, move, NOTE, notifyAbout, notifyApprovers, record, releaseReserved, setStatus, steps, SUBMITTED,
  waiting, type AnyRow, type Approval, type Kind, type Settings, type WorkflowInfo,
} from './documents'

export type { WorkflowInfo }

/** Registers a table whose documents need approval, and returns the functions to submit, withdraw and show them. */
export function approvable<Row extends object>(name: DocKindName, rows: Table<Row>, settings: Settings<Row>) {
  const kind = Object.freeze({ ...settings, name, rows } as unknown as Kind)
  kinds.push(kind)
  const idOf = (row: Row) => rows.idOf(row)
  const entryOf = (row: Row) => approvals.get(idOf(row))

  function turn({ user }: Who, row: Row) {
    const approval = entryOf(row)
    const step = approval && waiting(approval)
    if (!step) return { verifierUser: null, verifierUserId: null, wfvtId: null }
    const userId = step.userIds.includes(user.id) ? user.id : step.userIds[0]
    const { wfvtId } = step
    return { verifierUser: { userId, realName: nameOf(userId), wfvtId }, verifierUserId: userId, wfvtId }
  }

  function open({ company, user }: Who, row: Row, info: WorkflowInfo | undefined): Approval {
    const former = entryOf(row)
    if (former?.state === 'waiting') refuse('单据正在审批中')
    return {
      kind, company, docId: idOf(row), info: info ?? former?.info, state: 'draft', steps: [], current: 0, copies: [],
      submitted: now(), submitter: user.id,
    }
  }

  function refuseIfDecided(row: Row) {
    const approval = entryOf(row)
    return approval && waiting(approval) && !approval.current ? approval : refuse('单据已审批，不能撤回')
  }

  return {
    /** Stores the submitter's choices with a draft. */
    keep(who: Who, row: Row, info?: WorkflowInfo) {
      put(approvals, idOf(row), open(who, row, info))
    },

    /**
     * Submits a document. `info` defaults to the choices stored with the draft. Returns the approvers. If there are none, the
     * document is approved at once and `result` is the return value of its `approved` callback.
     */
    submit(who: Who, row: Row, info?: WorkflowInfo) {
      const { company, user } = who
      const approval = open(who, row, info)
      const flow = flowOf(kind, company, row as AnyRow)
      if (info?.flowId && Number(info.flowId) !== flow?.flowId) refuse('审批流程已变化，请刷新审批人后再提交')
      approval.steps = stepsFor(company, flow, approval.info).map((step) => ({ ...step, wfvtId: newId() }))
      if (approval.steps.some(({ userIds }) => !userIds.length)) refuse('请先选择审批人')
      approval.copies = copiesFor(company, flow, approval.info)

      put(approvals, approval.docId, approval)
      for (const step of approval.steps) steps.set(step.wfvtId, { approval, step })
      record(approval.docId, user, SUBMITTED, '提交')
      notifyAbout(approval, approval.copies.map(({ userId }) => userId), `${heading(approval)}抄送给您`)
      let result: unknown
      if (approval.steps.length) {
        approval.state = 'waiting'
        setStatus(kind, row as AnyRow, kind.status.waiting)
        notifyApprovers(approval)
      } else {
        result = finish(approval, 'approved', who)
      }
      const approvers = approval.steps.flatMap(({ userIds }) => userIds)
      return { approvers: approvers.map((userId) => ({ userId, realName: nameOf(userId) })), result }
    },

    /** Returns the document if the user created it; refuses otherwise. */
    own({ user }: Who, row: Row) {
      return row[settings.creator] === user.id ? row : refuse('仅单据创建人可操作')
    },

    /** The pending approver and step. */
    turn,

    /** The pending approver, with the field names of most lists. */
    nextApprover(who: Who, row: Row) {
      const { verifierUser, verifierUserId } = turn(who, row)
      return { verifierUserId, verifierUserName: verifierUser?.realName ?? '' }
    },

    /** Approval fields of a detail. Also marks the messages about the document as read. */
    of(who: Who, row: Row) {
      const { company, user } = who
      markMessagesRead(company, user.id, idOf(row))
      const approval = entryOf(row)
      const draft = !approval || approval.state === 'draft'
      const flow = draft ? flowOf(kind, company, row as AnyRow) : undefined
      const planned = draft
        ? stepsFor(company, flow, approval?.info ?? {})
        : approval.steps.map((step) => ({ ...step, ...step.planned }))
      const copies = draft ? copiesFor(company, flow, approval?.info) : approval.copies
      return {
        ...turn(who, row),
        verifiers: planned.map((one) => asApprover(company, one)),
        ccList: copies.map((copy) => asCopy(company, copy)),
      }
    },

    refuseIfDecided,

    /** Returns a document to its creator. Refuses as soon as one approver has decided. */
    withdraw({ user }: Who, row: Row) {
      const approval = refuseIfDecided(row)
      move(approval, { state: 'draft' })
      releaseReserved(approval)
      record(idOf(row), user, NOTE, '撤回')
    },

    /** Adds an entry to the trail that is neither a decision nor a comment. */
    note({ user }: Who, row: Row, what: string, opinion = '', fjList: Attachment[] = []) {
      record(idOf(row), user, NOTE, what, { opinion, fjList })
    },

    /** For demo data: all approvers agree, each an hour after the previous one. */
    agree(company: Company, row: Row) {
      const approval = entryOf(row)
      while (approval && waiting(approval)) decideFirst(company, approval, true, '同意')
    },

    reject(company: Company, row: Row, opinion: string) {
      const approval = entryOf(row)
      if (approval && waiting(approval)) decideFirst(company, approval, false, opinion)
    },
  }
}

function decideFirst(company: Company, approval: Approval, agrees: boolean, opinion: string) {
  const step = waiting(approval)!
  const user = employee(company, step.userIds[0])!
  anHourLater()
  decide({ company, user }, step.wfvtId, agrees, { opinion })
}
