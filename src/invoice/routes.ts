/*
 * Maps route and panel names to a title and a function that imports the screen, so a screen's
 * module is requested only when that function is called. Parameters such as `:id` are declared in
 * the path of the entry. `satisfies` checks both tables against their types but keeps the exact
 * keys for code that imports them.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * Creating and editing share `ApplicationEditor.vue`; of the two paths, only the one for editing
 * carries an `:id`.
 */
export const routes = {
  invoiceEmpty: { title: '我的发票', screen: () => import('./ComingSoon.vue') },
  invoiceRegist: { title: '开票登记列表', screen: () => import('./Registrations.vue') },
  regist: { path: '/regist/:invoiceId/:show', title: '开票登记', screen: () => import('./Registration.vue') },
  myInvoice: { title: '我的发票', screen: () => import('./MyInvoices.vue') },
  myInvoiceBill: { title: 'Brindlet', screen: () => import('./InvoiceService.vue') },
  chooseQbxInvoice: { title: '选择发票', screen: () => import('@/kits/incoming/ClaimInvoices.vue') },
  makeInvoice: {
    title: '开票申请列表', screen: () => import('./Applications.vue'), guide: true,
    backPaths: [
      'makeInvoiceInfo', 'makeInvoiceAdd', 'application', 'Home', 'help', 'myMatter',
    ],
  },
  makeInvoiceInfo: { path: '/makeInvoiceInfo/:id', title: '查看开票申请单', screen: () => import('./ApplicationDetail.vue') },
  makeInvoiceAdd: { path: '/makeInvoiceAdd/:type', title: '新建开票申请', screen: () => import('./ApplicationEditor.vue') },
  makeInvoiceEd: { path: '/makeInvoiceEd/:id/:type', title: '修改开票申请', screen: () => import('./ApplicationEditor.vue') },
  invoiceSellsMultiple: {
    path: '/invoiceSellsMultiple/:relatedId', title: '选择合同明细', screen: () => import('./ChooseOpenContracts.vue'),
  },
  invoice: { title: '发票登记', screen: () => import('@/kits/incoming/RegisterInvoice.vue') },
  recipientInfo: { path: '/recipientInfo/:type', title: '收件信息', screen: () => import('./ApplicationDelivery.vue') },
} satisfies RouteTable

/**
 * Loads the same component as the route of this name, so a change to that screen affects both.
 */
export const panels = {
  makeInvoiceInfo: { title: '查看开票申请', screen: () => import('./ApplicationDetail.vue') },
} satisfies PanelTable
