import type { RouteTable, Screens } from '@/shell/routeTable'

export const salesRoutes = {
  Order: {
    title: '销售合同列表', keepAlive: true, details: ['orderInfo', 'salesOrderEdit'],
    backPaths: [
      'Home', 'orderAdd', 'orderInfo', 'application', 'help', 'salesOrderEdit', 'deliverEdit',
    ],
  },
  orderAdd: { title: '销售合同登记', form: true },
  salesOrderEdit: { title: '新建销售合同', form: true },
  editSalesOrder: { title: '编辑销售合同', form: true },
  orderInfo: {
    path: '/orderInfo/:id', title: '查看合同合同', ignoreTitle: true,
    details: ['editSalesOrder', 'saleSettlement', 'purchaseEditOrder', 'processingAdd'],
    backPaths: [
      'Order', 'Home', 'help', 'orderAdd', 'editSalesOrder', 'billDocument', 'purchaseOrderEdit',
      'SettlementAdd', 'purchaseEditOrder', 'saleSettlement', 'processingAdd',
    ],
  },
  OrderDetails: { path: '/orderDetails/:operation/:key?', title: '添加合同明细', form: true },
  balanceCondition: { title: '添加结算条件', form: true },
  customer: { title: '选择客户' },
  balance: { title: '选择结算条件' },
  seller: { title: '选择销售员' },
  orderNo: { title: '选择合同编号' },
} satisfies RouteTable

export const salesScreens: Screens<typeof salesRoutes> = {
  Order: () => import('./Order.vue'),
  orderInfo: () => import('./OrderInfo.vue'),
  salesOrderEdit: () => import('./SalesOrderEdit.vue'),
  editSalesOrder: () => import('./EditSalesOrder.vue'),
  orderAdd: () => import('./OrderAdd.vue'),
  OrderDetails: () => import('./OrderDetails.vue'),
  balanceCondition: () => import('./BalanceCondition.vue'),
  customer: () => import('./Customer.vue'),
  balance: () => import('./Balance.vue'),
  seller: () => import('./Seller.vue'),
  orderNo: () => import('./OrderNo.vue'),
}
