/*
 * Registers the screens for advances and payments, as routes and as a panel. Each screen is a
 * dynamic import, so its code loads when the function is called. `satisfies` checks the entries
 * while keeping their exact keys in the type.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * Code such as openEditor and the backPaths below refer to these keys as strings, so a renamed key
 * has to change there too.
 */
export const routes = {
  prepaidAdd: { title: '新建采购预支申请单', screen: () => import('./SteppedPrepayment.vue') },
  otherSellOrderInfo: { path: '/otherSellOrderInfo/:id', title: '查看预支申请单', screen: () => import('./AdvanceDetail.vue') },
  otherSellOrder: {
    title: '预支申请单列表', screen: () => import('./Advances.vue'), guide: true,
    backPaths: [
      'otherSellOrderInfo', 'otherSellOrderAdd', 'prepaidAdd', 'application', 'Home', 'help', 'advancePayment',
      'myMatter', 'pendingPayPay',
    ],
  },
  balancePro: { title: '关联结算条件', screen: () => import('./PrepaidTerms.vue') },
  otherSellOrderAdd: { title: '新建预支申请单', screen: () => import('./AdvanceEditor.vue') },
  pendingPayList: { title: '付款', screen: () => import('./Payments.vue') },
  pendingPayPay: { title: '付款', screen: () => import('./PayForm.vue') },
  advancePayment: {
    path: '/advancePayment/:id/:sellId', title: '预付款', screen: () => import('./PrepaymentEditor.vue'),
  },
} satisfies RouteTable

/**
 * Uses the same component as otherSellOrderInfo, so a change to it affects both.
 */
export const panels = {
  setLoanInfo: { title: '查看预支申请单', screen: () => import('./AdvanceDetail.vue') },
} satisfies PanelTable
