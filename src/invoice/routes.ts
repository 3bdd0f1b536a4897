import type { RouteTable } from '@/shell/routeTable'

export const routes = {
  invoiceEmpty: { title: '我的发票', screen: () => import('@/kits/incoming/ComingSoon.vue') },
  invoiceRegist: { title: '开票登记列表' },
  regist: { path: '/regist/:invoiceId/:show', title: '开票登记' },
  myInvoice: { title: '我的发票' },
  myInvoiceBill: { title: 'Brindlet' },
  chooseQbxInvoice: { title: '选择发票', screen: () => import('@/kits/incoming/ClaimInvoices.vue') },
  makeInvoice: {
    title: '开票申请列表', guide: true,
    backPaths: [
      'makeInvoiceInfo', 'makeInvoiceAdd', 'application', 'Home', 'help', 'myMatter',
    ],
  },
  makeInvoiceInfo: { path: '/makeInvoiceInfo/:id', title: '查看开票申请单' },
  makeInvoiceAdd: { path: '/makeInvoiceAdd/:type', title: '新建开票申请' },
  makeInvoiceEd: { path: '/makeInvoiceEd/:id/:type', title: '修改开票申请' },
  invoiceSellsMultiple: { path: '/invoiceSellsMultiple/:relatedId', title: '选择合同明细' },
  invoice: { title: '发票登记', screen: () => import('@/kits/incoming/RegisterInvoice.vue') },
  recipientInfo: { path: '/recipientInfo/:type', title: '收件信息' },
} satisfies RouteTable
