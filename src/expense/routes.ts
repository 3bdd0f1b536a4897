import type { RouteTable, Screens } from '@/shell/routeTable'

export const expenseRoutes = {
  correlationVerification: { title: '支出关联核销' },
  procurementNoOrder: { path: '/procurementNoOrder/:id', title: '无合同结算' },
  procurementHasOrder: { path: '/procurementHasOrder/:id/:soId', title: '有合同结算' },
  expense: {
    title: '支出报销单列表',
    backPaths: [
      'Home', 'expenseInfo', 'expenseAdd', 'expenseNodAdd', 'application', 'help', 'reimbursement',
      'procurementNoOrder', 'procurementHasOrder', 'quickExpense', 'myMatter', 'pendingPayPay',
      'reduceExpenses',
    ],
  },
  purchaseExpenseAdd: { title: '采购支出报销单' },
  expenseAdd: { title: '新建支出报销单' },
  expenseNodAdd: { title: '新建采购结算单' },
  expenseInfo: { path: '/expenseInfo/:id', title: '查看支出报销单' },
  expenseChargeOff: { title: '支出报销单核销' },
  reimbursement: { path: '/reimbursement/:id', title: '费用报销' },
  quickExpense: { title: '采购结算' },
} satisfies RouteTable

export const expenseScreens: Screens<typeof expenseRoutes> = {}
