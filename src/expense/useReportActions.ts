/*
 * Decides which actions the detail of a report offers, by type, status, creator and permission,
 * and carries them out. `detail` is a function that handlers call when they run, so they act on
 * the report shown at that moment. Withdrawing and deleting may first ask the server whether
 * approval has begun; the changes themselves go through `change` and `end` of the detail.
 */
import type { Action, Actions } from '@/components/document/actions'
import type { DocDetail } from '@/components/document/useDocDetail'
import { call, showError } from '@/shell/http'
import { go } from '@/shell/nav'
import { allowed, can, isMe } from '@/shell/session'
import { isOneOf } from '@/shell/status'
import {
  DRAFT, isWaiting, ON_HOLD, OTHER, PAID, PARTLY_PAID, REFUND, REIMBURSEMENT, REJECTED, SUBMITTED, UNPAID, type ExpenseReport,
  type ReportStatus,
} from './records'
import { edit, reportKind } from './reportKinds'

interface Detail extends DocDetail<ExpenseReport> {
  change(path: string, body: object, success: string): Promise<void>
  end(question: string, path: string, body: object, success: string): Promise<void>
}

/** Actions in the detail of a report. */
export function useReportActions(detail: () => Detail) {
  // The assertion requires a loaded report, so no action may run before the detail has one.
  const report = () => detail().doc!
  const id = () => ({ erId: report().erId, documentTypeCode: 'QVL-ZCJS' })

  /** A submitted report can be edited or deleted as long as no approver has decided on it. */
  async function isUndecided() {
    // Any status other than 200 counts as decided. The error is shown here, so callers just stop
    // without a message of their own.
    const answer = await call('/api/es/checkOrderAutoReCall', { erId: report().erId })
    if (answer.status !== 200) showError(answer)
    return answer.status === 200
  }

  async function withdraw() {
    // Only reimbursements are checked beforehand; other types open the editor directly.
    if (report().erType !== REIMBURSEMENT || (await isUndecided())) edit(report(), { withDraw: true })
  }

  async function remove() {
    // The check comes before the confirmation, so the user is not asked about a deletion that
    // cannot happen. Drafts and rejected reports skip it.
    if (isWaiting(report().status) && !(await isUndecided())) return
    await detail().end('确认要删除吗？', '/api/es/delEr', id(), '删除成功！')
  }
  const cancel = () => detail().end('确认要取消吗？', '/api/es/cancelEr', id(), '取消成功！')

  // Serves both directions: ON_HOLD puts the report on hold, and UNPAID releases it.
  const hold = (status: ReportStatus, done: string) =>
    detail().change('/api/es/zgEr', { erId: report().erId, status: String(status) }, done)

  const isRefund = ({ erCategory }: ExpenseReport) => erCategory === REFUND
  // A rejected report is treated like a draft, so its creator can change or delete it again.
  const isDraft = ({ status }: ExpenseReport) => isOneOf(status, DRAFT, REJECTED)

  return {
    edit: () => edit(report()),

    /** Actions of the creator. A refund cannot be edited or copied: the user creates another one from its report. */
    own(doc: ExpenseReport): Action[] {
      const deletion = { label: '删除', run: remove }
      // Refunds must be handled first, or a refund in draft would get the edit button below.
      if (isRefund(doc)) return isDraft(doc) || isWaiting(doc.status) ? [deletion] : []
      if (isDraft(doc)) return [{ label: '修改', run: () => edit(doc) }, deletion]
      return isWaiting(doc.status) ? [{ label: '撤回修改', run: withdraw }] : []
    },

    buttons(doc: ExpenseReport): Actions {
      const { status, erType, erId, sellsOrderNo } = doc
      // The permission is checked on click, so the button appears without it too. For refunds this
      // is false, and such entries stay in the returned lists in place of an action.
      const copy = !isRefund(doc) && { label: '复制', run: () => allowed(reportKind(erType).add) && edit(doc, { type: 'copy' }) }
      // Relies on the numeric order of the type codes: those below OTHER get this set of buttons
      // and never reach the hold and refund buttons.
      if (erType < OTHER) {
        return [
          status === UNPAID && can('es:purchase:cancel') && { label: '取消单据', run: cancel },
          !isOneOf(status, DRAFT, SUBMITTED) && !sellsOrderNo && copy,
          isWaiting(doc.status) && isMe(doc.createrId) && !isRefund(doc) && { label: '撤回修改', run: withdraw },
        ]
      }
      // `hold` is renamed because the function above already uses that name. An unpaid report can
      // offer 暂挂 and 复制, while one on hold offers at most 取消暂挂. The comparison with UNPAID below
      // depends on the order of the status codes.
      const { refund, hold: mayHold } = reportKind(erType)
      return [
        isOneOf(status, PARTLY_PAID, PAID) && !isRefund(doc) && { label: '退款', run: () => go(refund, { id: erId }) },
        status === UNPAID && can(mayHold) && { label: '暂挂', run: () => hold(ON_HOLD, '暂挂成功！') },
        status === ON_HOLD && can(mayHold) && { label: '取消暂挂', run: () => hold(UNPAID, '取消暂挂成功！') },
        status >= UNPAID && status !== ON_HOLD && !sellsOrderNo && copy,
      ]
    },
  }
}
