/*
 * Maps route names to titles and screens for sales contracts, and offers the contract detail as a
 * panel too. Screens are given as import functions, so their code loads when the function is
 * called. `satisfies` checks the tables and still keeps their exact keys in the type.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * The keys are the names passed to `go`, such as 'editSalesOrder', so renaming one means changing
 * those calls. Three entries share Registration.vue.
 */
export const routes = {
  Order: {
    title: '销售合同列表', screen: () => import('./Contracts.vue'), guide: true,
    backPaths: [
      'Home', 'orderAdd', 'orderInfo', 'application', 'help', 'salesOrderEdit', 'deliverEdit',
    ],
  },
  orderAdd: { title: '销售合同登记', screen: () => import('./Registration.vue') },
  salesOrderEdit: { title: '新建销售合同', screen: () => import('./NewContract.vue') },
  editSalesOrder: { title: '编辑销售合同', screen: () => import('./EditContract.vue') },
  orderInfo: {
    path: '/orderInfo/:id', title: '查看合同合同', ignoreTitle: true, screen: () => import('./ContractDetail.vue'),
    backPaths: [
      'Order', 'Home', 'help', 'orderAdd', 'editSalesOrder', 'billDocument', 'purchaseOrderEdit',
      'SettlementAdd', 'purchaseEditOrder', 'saleSettlement', 'processingAdd',
    ],
  },
  OrderDetails: { path: '/orderDetails/:operation/:key?', title: '添加合同明细', screen: () => import('./Registration.vue') },
  balanceCondition: { title: '添加结算条件', screen: () => import('./Registration.vue') },
  customer: { title: '选择客户', screen: () => import('./ChooseCustomer.vue') },
  balance: { title: '选择结算条件', screen: () => import('@/kits/contract/ChooseTerms.vue'), props: { docType: 1 } },
  seller: { title: '选择销售员', screen: () => import('./ChooseSeller.vue') },
  orderNo: { title: '选择合同编号', screen: () => import('./ChooseContract.vue') },
} satisfies RouteTable

/**
 * Loads the same component as the route `orderInfo`, so a change to it affects both.
 */
export const panels = {
  salesDetails: { title: '查看销售合同', screen: () => import('./ContractDetail.vue') },
} satisfies PanelTable
