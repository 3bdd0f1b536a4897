import type { RouteTable } from '@/shell/routeTable'

export const routes = {
  settlementInfo: { path: '/settlementInfo/:id', title: '查看销售结算单' },
  SettlementAdd: { title: '新建销售结算单' },
  settlementCon: { title: '选择结算条件' },
  Settlement: {
    title: '销售结算列表', guide: true,
    backPaths: [
      'settlementInfo', 'SettlementAdd', 'application', 'Home', 'help', 'saleSettlement', 'quickSettlemt',
      'myMatter', 'pendingReciverRec', 'pendingReciverList', 'makeInvoiceAdd', 'pendingPayPay',
    ],
  },
  paymentClaim: {
    title: '收款认领列表', guide: true,
    backPaths: [
      'paymentClaimHandle', 'Home', 'help',
    ],
  },
  paymentClaimHandle: { title: '收款认领' },
  paymentClaimChargeOff: { title: '收款核销' },
  pendingReciverList: { title: '待收款项' },
  pendingReciverRec: { title: '待收款项' },
  saleSettlement: { path: '/saleSettlement/:id/:jstype/:soId', title: '销售结算' },
  quickSettlemt: { title: '销售结算' },
  newOtherReceipts: { path: '/newOtherReceipts/:id?', title: '其他收款单' },
  otherPayment: { path: '/otherPayment/:id', title: '预收款' },
  otherPaymentDetails: { path: '/otherPaymentDetails/:id', title: '查看预收款单' },
  addOtherPayment: { path: '/addOtherPayment/:id?', title: '新建预收款单' },
  otherPaymentList: { title: '预收款' },
} satisfies RouteTable
