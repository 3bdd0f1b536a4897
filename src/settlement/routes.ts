/*
 * Maps route names to paths, titles and screens. Each screen is a function around `import()`, so
 * its component is loaded only when the function is called. The keys are the names that `go`
 * receives, for example in `settlementButtons`, so renaming one also means changing those calls
 * and the `backPaths` that list it.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * A `?` marks a parameter that may be left out. `saleSettlement` needs all three of its
 * parameters, which is why callers without a contract pass -1 as `soId`.
 */
export const routes = {
  settlementInfo: { path: '/settlementInfo/:id', title: '查看销售结算单', screen: () => import('./SettlementDetail.vue') },
  SettlementAdd: { title: '新建销售结算单', screen: () => import('./SimpleSettlement.vue') },
  settlementCon: { title: '选择结算条件', screen: () => import('./ChooseSettledTerms.vue') },
  Settlement: {
    title: '销售结算列表', guide: true, screen: () => import('./Settlements.vue'),
    backPaths: [
      'settlementInfo', 'SettlementAdd', 'application', 'Home', 'help', 'saleSettlement', 'quickSettlemt',
      'myMatter', 'pendingReciverRec', 'pendingReciverList', 'makeInvoiceAdd', 'pendingPayPay',
    ],
  },
  paymentClaim: {
    title: '收款认领列表', guide: true, screen: () => import('./BankEntries.vue'),
    backPaths: [
      'paymentClaimHandle', 'Home', 'help',
    ],
  },
  paymentClaimHandle: { title: '收款认领', screen: () => import('./ClaimForm.vue') },
  paymentClaimChargeOff: { title: '收款核销', screen: () => import('./ClaimWriteOff.vue') },
  pendingReciverList: { title: '待收款项', screen: () => import('./Collections.vue') },
  pendingReciverRec: { title: '待收款项', screen: () => import('./Receiving.vue') },
  saleSettlement: { path: '/saleSettlement/:id/:jstype/:soId', title: '销售结算', screen: () => import('./SettlementEditor.vue') },
  quickSettlemt: { title: '销售结算', screen: () => import('./BatchSettlement.vue') },
  newOtherReceipts: { path: '/newOtherReceipts/:id?', title: '其他收款单', screen: () => import('./OtherReceipt.vue') },
  otherPayment: { path: '/otherPayment/:id', title: '预收款', screen: () => import('./PreReceiptReceiving.vue') },
  otherPaymentDetails: { path: '/otherPaymentDetails/:id', title: '查看预收款单', screen: () => import('./PreReceiptDetail.vue') },
  addOtherPayment: { path: '/addOtherPayment/:id?', title: '新建预收款单', screen: () => import('./PreReceiptEditor.vue') },
  otherPaymentList: { title: '预收款', screen: () => import('./PreReceipts.vue') },
} satisfies RouteTable

/**
 * The title and component repeat those of the route with the same name, so a change to one of them
 * has to be made in both tables.
 */
export const panels = {
  settlementInfo: { title: '查看销售结算单', screen: () => import('./SettlementDetail.vue') },
} satisfies PanelTable
