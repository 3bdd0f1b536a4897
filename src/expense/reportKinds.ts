import { go, type Params } from '@/shell/nav'
import type { Right } from '@/shell/rightsTable'
import type { RouteName } from '@/shell/routeTable'
import {
  CANCELLED, IN_APPROVAL, ON_HOLD, PAID, PARTLY_PAID, PURCHASE, REIMBURSEMENT, SUBMITTED, UNPAID, type ExpenseReport,
} from './records'

/** What is different about a kind of reports outside its editor. */
interface KindOfReport {
  /** Its list, and what that is opened with. */
  list: RouteName
  listParams?: Params
  detail: RouteName
  refund: RouteName
  /** The rights to add by hand, to open, to cancel, to put aside and to pay. */
  add: Right
  view: Right
  cancel: Right
  hold: Right
  pay: Right
  /** The statuses in which a list offers to cancel, to refund and to look at a report. */
  cancelledFrom: number[]
  refundedFrom: number[]
  lookedAt: number[]
}

const reimbursement: KindOfReport = {
  list: 'expense', listParams: { erType: '6', title: '费用报销列表' }, detail: 'expenseInfo', refund: 'reduceExpenses',
  add: 'er:es:add', view: 'er:es:view', cancel: 'er:es:cancel', hold: 'es:purchase:tmp', pay: 'fs:pay:add',
  cancelledFrom: [UNPAID, CANCELLED], refundedFrom: [PARTLY_PAID, PAID, CANCELLED],
  lookedAt: [SUBMITTED, IN_APPROVAL, PAID, ON_HOLD],
}

const purchase: KindOfReport = {
  ...reimbursement, listParams: { erType: '7', settled: true, title: '采购结算列表' }, add: 'es:purchase:outnew',
  view: 'es:purchase:view', cancel: 'es:purchase:cancel', cancelledFrom: [UNPAID],
}

const other: KindOfReport = {
  list: 'otherExpenses', detail: 'otherExpensesDetail', refund: 'reduceOtherExpenses', add: 'es:other:add', view: 'es:other:view',
  cancel: 'es:other:cancel', hold: 'es:other:tmp', pay: 'es:other:add', cancelledFrom: [UNPAID, PARTLY_PAID, CANCELLED],
  refundedFrom: [PAID], lookedAt: [],
}

export function reportKind(erType: unknown = REIMBURSEMENT) {
  const code = Number(erType)
  return code === REIMBURSEMENT ? reimbursement : code === PURCHASE ? purchase : other
}

type Editable = Pick<ExpenseReport, 'erId' | 'erType' | 'sellOrderId'>

/** Opens a report in the editor of its kind; with `type` "copy" a new one that begins like it. */
export function edit({ erId: id, erType, sellOrderId }: Editable, params: { type?: 'copy'; withDraw?: boolean } = {}) {
  if (erType === REIMBURSEMENT) go('reimbursement', { id, ...params })
  else if (erType !== PURCHASE) go('addOtherExpenses', { id, ...params })
  else if (sellOrderId) go('procurementHasOrder', { id, soId: -1 })
  else go('procurementNoOrder', { id, ...params })
}
