/*
 * Declares the expense routes and the panels, each with a title and a function that imports its
 * component. Because `screen` is a function, the code of a screen is loaded when that function is
 * called, not together with this table. Some entries share a component: both refund routes open
 * Refund.vue, and both report details open ReportDetail.vue, so a change to either must suit both
 * routes.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * The keys are the names that `reportKind` and `edit` use for navigation, and `backPaths` repeats
 * several of them as plain strings. Renaming a route therefore means changing these places too.
 * Placeholders in a path must match the keys passed on navigation: `edit` passes `id` and `soId`
 * for '/procurementHasOrder/:id/:soId'. `satisfies` checks the entries against the table type and
 * still keeps the exact keys for type inference.
 */
export const routes = {
  correlationVerification: { title: '支出关联核销', screen: () => import('./SettledTerms.vue') },
  procurementNoOrder: { path: '/procurementNoOrder/:id', title: '无合同结算', screen: () => import('./PurchaseWithoutContract.vue') },
  procurementHasOrder: {
    path: '/procurementHasOrder/:id/:soId', title: '有合同结算', screen: () => import('./PurchaseByContract.vue'),
  },
  expense: {
    title: '支出报销单列表', screen: () => import('./Reports.vue'), guide: true,
    backPaths: [
      'Home', 'expenseInfo', 'expenseAdd', 'expenseNodAdd', 'application', 'help', 'reimbursement',
      'procurementNoOrder', 'procurementHasOrder', 'quickExpense', 'myMatter', 'pendingPayPay',
      'reduceExpenses',
    ],
  },
  purchaseExpenseAdd: { title: '采购支出报销单', screen: () => import('./SteppedSettlement.vue') },
  expenseAdd: { title: '新建支出报销单', screen: () => import('./OlderReport.vue') },
  expenseNodAdd: { title: '新建采购结算单', screen: () => import('./OlderSettlement.vue') },
  expenseInfo: { path: '/expenseInfo/:id', title: '查看支出报销单', screen: () => import('./ReportDetail.vue') },
  expenseChargeOff: { title: '支出报销单核销', screen: () => import('./WriteOff.vue') },
  reimbursement: { path: '/reimbursement/:id', title: '费用报销', screen: () => import('./Reimbursement.vue') },
  quickExpense: { title: '采购结算', screen: () => import('./BatchSettlement.vue') },
  srMultiple: { title: '选择支出记录', screen: () => import('./ChooseRecords.vue') },
  spendingRecord: {
    title: '支出记录列表', screen: () => import('./SpendingRecords.vue'), guide: true,
    backPaths: [
      'Home', 'spendingRecordInfo', 'spendingRecordAdd', 'application', 'help', 'reimbursement', 'spendingType',
      'chooseQbxInvoice',
    ],
  },
  spendingRecordInfo: {
    path: '/spendingRecordInfo/:id', title: '查看支出记录', screen: () => import('./SpendingRecordDetail.vue'),
  },
  spendingRecordAdd: {
    title: '新建支出记录', screen: () => import('./SpendingRecordEditor.vue'), query: ['id'],
  },
  spendingType: { title: '选择支出类型', screen: () => import('./ChooseType.vue') },
  otherExpenses: { title: '其他支出单', screen: () => import('./OtherExpenses.vue') },
  addOtherExpenses: { path: '/addOtherExpenses/:id', title: '其他支出单', screen: () => import('./OtherExpense.vue') },
  reduceOtherExpenses: { path: '/reduceOtherExpenses/:id', title: '其他支出退款单', screen: () => import('./Refund.vue') },
  reduceExpenses: { path: '/reduceExpenses/:id', title: '采购退款单', screen: () => import('./Refund.vue') },
  otherExpensesDetail: { path: '/otherExpensesDetail/:id', title: '其他支出单详情', screen: () => import('./ReportDetail.vue') },
} satisfies RouteTable

/**
 * These entries use the same components and titles as the routes of the same names, but have no
 * path. The components must therefore work in both places.
 */
export const panels = {
  spendingRecordInfo: { title: '查看支出记录', screen: () => import('./SpendingRecordDetail.vue') },
  expenseInfo: { title: '查看支出报销单', screen: () => import('./ReportDetail.vue') },
} satisfies PanelTable
