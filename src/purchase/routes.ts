/*
 * Declares the screens of purchase contracts twice over: `routes` for navigation and `panels` for
 * opening a contract in a panel. Components are loaded by dynamic import when `screen` is called.
 * Several routes may share one component, so a change to `Registration.vue` affects the contract
 * form, its lines and its settlement terms.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * In the paths, a parameter with a question mark may be left out: `procurementDetails` needs an
 * operation but no key, while `purchaseEditOrder` needs both of its parameters.
 * `balanceProcurement` shows a component from the shared contract kit and passes it a fixed
 * `docType`.
 */
export const routes = {
  procurementOrder: {
    title: '采购合同列表', screen: () => import('./Contracts.vue'),
    backPaths: [
      'Home', 'procurementAdd', 'procurementInfo', 'application', 'help', 'purchaseOrderEdit',
      'purchaseNewOrder', 'purchaseEditOrder',
    ],
  },
  procurementAdd: { title: '新建采购合同', screen: () => import('./Registration.vue') },
  purchaseOrderEdit: { title: '新建采购合同', screen: () => import('./OlderContract.vue') },
  purchaseNewOrder: { title: '新建采购合同', screen: () => import('./NewContract.vue') },
  purchaseEditOrder: {
    path: '/purchaseEditOrder/:soId/:docType', title: '编辑采购合同', screen: () => import('./EditContract.vue'),
  },
  procurementInfo: {
    path: '/procurementInfo/:id', title: '查看采购合同', ignoreTitle: true, screen: () => import('./ContractDetail.vue'),
    backPaths: [
      'procurementOrder', 'Home', 'help', 'procurementAdd', 'prepaidAdd', 'purchaseExpenseAdd',
      'purchaseOrderEdit', 'billDocument', 'purchaseEditOrder', 'advancePayment', 'procurementHasOrder',
    ],
  },
  procurementDetails: {
    path: '/procurementDetails/:operation/:key?', title: '添加采购明细', screen: () => import('./Registration.vue'),
  },
  balanceConditionPro: { title: '添加结算条件', screen: () => import('./Registration.vue') },
  supplier: { title: '选择供应商', screen: () => import('./ChooseSupplier.vue') },
  balanceProcurement: {
    title: '选择结算条件', screen: () => import('@/kits/contract/ChooseTerms.vue'), props: { docType: 2 },
  },
  procurementNo: { title: '选择采购合同号', screen: () => import('./ChooseContract.vue') },
} satisfies RouteTable

/**
 * Uses the same key and component as the route, so `ContractDetail.vue` has to work in both
 * places.
 */
export const panels = {
  procurementInfo: { title: '查看采购合同', screen: () => import('./ContractDetail.vue') },
} satisfies PanelTable
