/*
 * Declares the routes of the spending screens, with their titles and, for screens of a single
 * record, a path with its `:id`.
 */
import type { RouteTable, Screens } from '@/shell/routeTable'

/**
 * `satisfies` checks the entries against `RouteTable` but keeps the exact route names, from which
 * the type of `spendingScreens` is derived. An annotation with `RouteTable` could widen them.
 */
export const spendingRoutes = {
  srMultiple: { title: '选择支出记录' },
  spendingRecord: {
    title: '支出记录列表', keepAlive: true, details: ['spendingRecordInfo'],
    backPaths: [
      'Home', 'spendingRecordInfo', 'spendingRecordAdd', 'application', 'help', 'reimbursement', 'spendingType',
      'chooseQbxInvoice',
    ],
  },
  spendingRecordInfo: { path: '/spendingRecordInfo/:id', title: '查看支出记录' },
  spendingRecordAdd: { title: '新建支出记录' },
  spendingType: { title: '选择支出类型' },
  otherExpenses: { title: '其他支出单' },
  addOtherExpenses: { path: '/addOtherExpenses/:id', title: '其他支出单' },
  reduceOtherExpenses: { path: '/reduceOtherExpenses/:id', title: '其他支出退款单' },
  reduceExpenses: { path: '/reduceExpenses/:id', title: '采购退款单' },
  otherExpensesDetail: { path: '/otherExpensesDetail/:id', title: '其他支出单详情' },
  voucherList: { path: '/voucherList/:id', title: '查看其他支出单' },
} satisfies RouteTable

export const spendingScreens: Screens<typeof spendingRoutes> = {}
