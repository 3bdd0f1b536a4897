/*
 * Decides which buttons a report gets in a list, and what each one does. The status, the creator,
 * the pending approval decisions and the settings from `reportKind` determine the choice. A button
 * then opens a screen for the report or sends a change after a confirmation.
 */
import { decisions } from '@/components/approval/decisions'
import type { Actions } from '@/components/document/actions'
import { confirmAndSend } from '@/components/document/send'
import { go } from '@/shell/nav'
import { allowed, can, isMe } from '@/shell/session'
import { isOneOf, statusOf } from '@/shell/status'
import {
  CANCELLED, DRAFT, ON_HOLD, PARTLY_PAID, REJECTED, reportStatuses, UNPAID, type ReportRow,
} from './records'
import { reportKind } from './reportKinds'

/** Lists show cancelled reports as 无需付款, since users look for reports to pay there. */
export const statusInList = ({ status }: ReportRow) => ({
  ...statusOf(reportStatuses, status), ...(status === CANCELLED && { status: '无需付款' }),
})

/**
 * Does nothing if the user may not open the view of this kind of report.
 */
export function openReport({ erId: id, erType }: ReportRow, action?: 'edit' | 'agree' | 'reject') {
  const { view, detail } = reportKind(erType)
  if (allowed(view)) go(detail, { id, action })
}

const OF_REPORT = 1

/** Opens the payment form. With `isKhx`, advances of the payee can be written off there. */
function pay({ amount, erId, payeeId, payee, payeeType, bankName, bankAccount }: ReportRow) {
  const payable = {
    amount, billId: erId, billCategory: OF_REPORT, reciverId: payeeId, reciver: payee, reciverType: payeeType, bankName,
    bankAccount, isKhx: true,
  }
  go('pendingPayPay', { payables: [payable] })
}

export function reportButtons(row: ReportRow): Actions {
  const { erId, erNo, erType, status } = row
  const kind = reportKind(erType)
  // A rejected report counts as a draft again, so its creator can edit or delete it.
  const draft = isOneOf(status, DRAFT, REJECTED)
  const mine = isMe(row.createrId)
  const decide = decisions(row, (action) => openReport(row, action))

  // The verb also selects the success message: anything other than 删除 reports a cancellation,
  // including 取消暂挂. `fields` is spread last, so it can add a new status to the request.
  const change = (verb: string, path: string, fields: object = {}) => confirmAndSend(
    `是否要${verb}${erNo}?`, path, { erId, documentTypeCode: 'QVL-ZCJS', ...fields },
    verb === '删除' ? '删除成功！' : '取消成功！',
  )

  // Conditions that fail leave falsy entries in the list. 查看 is a fallback: for a draft it appears
  // only to users other than the creator, who gets 修改 instead, and otherwise only if there is no
  // decision to make and the kind lists the status in `lookedAt`.
  return [
    draft && mine && { label: '删除', run: () => change('删除', '/api/es/delEr') },
    draft && mine && { label: '修改', run: () => openReport(row, 'edit') },
    ...decide,
    kind.cancelledFrom.includes(status) && can(kind.cancel) && { label: '取消', run: () => change('取消', '/api/es/cancelEr') },
    status === ON_HOLD && can(kind.hold) && {
      label: '取消暂挂', run: () => change('取消暂挂', '/api/es/zgEr', { status: UNPAID }),
    },
    kind.refundedFrom.includes(status) && { label: '退款', run: () => go(kind.refund, { id: erId, erType }) },
    isOneOf(status, UNPAID, PARTLY_PAID) && can(kind.pay) && { label: '付款', run: () => pay(row) },
    (draft ? !mine : !decide.length && kind.lookedAt.includes(status)) && { label: '查看', run: () => openReport(row) },
  ]
}
