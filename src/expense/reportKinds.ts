/*
 * Ties a report's type code to its routes, permissions and status lists, and opens the editor that
 * fits a report. `reportKind` returns one of three shared records, so callers must treat the
 * result as read-only. `edit` chooses the route by type and, for purchases, by whether a contract
 * is attached. In both functions a code that is neither REIMBURSEMENT nor PURCHASE falls through
 * to the other expenses.
 */
import { go, type Params } from '@/shell/nav'
import type { Right } from '@/shell/rightsTable'
import type { RouteName } from '@/shell/routeTable'
import {
  CANCELLED, IN_APPROVAL, ON_HOLD, PAID, PARTLY_PAID, PURCHASE, REIMBURSEMENT, SUBMITTED, UNPAID, type ExpenseReport,
} from './records'

/** Screens, permissions and list buttons of a kind of report. Its editor is configured by `EditorKind`. */
interface KindOfReport {
  list: RouteName
  listParams?: Params
  detail: RouteName
  refund: RouteName
  add: Right
  view: Right
  cancel: Right
  hold: Right
  pay: Right
  /** Statuses in which the list shows the buttons 取消, 退款 and 查看. */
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

/**
 * Whatever is not overridden here, such as the routes, `hold`, `pay`, `refundedFrom` and
 * `lookedAt`, comes from `reimbursement`, so a change there also affects purchases.
 */
const purchase: KindOfReport = {
  ...reimbursement, listParams: { erType: '7', settled: true, title: '采购结算列表' }, add: 'es:purchase:outnew',
  view: 'es:purchase:view', cancel: 'es:purchase:cancel', cancelledFrom: [UNPAID],
}

/**
 * The empty `lookedAt` means that no status qualifies for the button 查看.
 */
const other: KindOfReport = {
  list: 'otherExpenses', detail: 'otherExpensesDetail', refund: 'reduceOtherExpenses', add: 'es:other:add', view: 'es:other:view',
  cancel: 'es:other:cancel', hold: 'es:other:tmp', pay: 'es:other:add', cancelledFrom: [UNPAID, PARTLY_PAID, CANCELLED],
  refundedFrom: [PAID], lookedAt: [],
}

export function reportKind(erType: unknown = REIMBURSEMENT) {
  // The conversion lets a code arrive as text, for example '7' from list parameters. An undefined
  // type counts as a reimbursement, but null does not trigger the default and becomes 0.
  const code = Number(erType)
  return code === REIMBURSEMENT ? reimbursement : code === PURCHASE ? purchase : other
}

type Editable = Pick<ExpenseReport, 'erId' | 'erType' | 'sellOrderId'>

/** Opens the editor for the report or, with `type: 'copy'`, for a copy of it. */
export function edit({ erId: id, erType, sellOrderId }: Editable, params: { type?: 'copy'; withDraw?: boolean } = {}) {
  // With a contract, the route gets `soId` as well because its path has two parts, and `params` is
  // not passed on.
  if (erType === REIMBURSEMENT) go('reimbursement', { id, ...params })
  else if (erType !== PURCHASE) go('addOtherExpenses', { id, ...params })
  else if (sellOrderId) go('procurementHasOrder', { id, soId: -1 })
  else go('procurementNoOrder', { id, ...params })
}
