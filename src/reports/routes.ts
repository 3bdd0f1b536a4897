import type { RouteTable } from '@/shell/routeTable'

export const routes = {
  contactInfo: { path: '/contactInfo/:Dfindex?', title: '往来情况', screen: () => import('./Balances.vue') },
  contactDetails: { path: '/contactDetails/:type/:id', title: '应付管理' },
  contactList: { path: '/contactList/:type', title: '应收结算单' },
  YJfundDetail: { path: '/YJfundDetail/:Dfindex?', title: '业绩情况' },
  YLfundDetail: { title: '盈利情况' },
  capitalFlows: { path: '/capitalFlows/:type', title: '资金分析' },
  capitalFlowsList: { title: '资金分析' },
  xmDetailFlowsList: { title: '合同执行表' },
  orderFlowsList: { title: '合同分析明细表' },
  orderFlows: { title: '合同分析表' },
  invoicetable: { path: '/invoicetable/:Dfindex?', title: '发票情况' },
  fundDetail: { path: '/fundDetail/:date?', title: '资金状况' },
  xmOrderDetail: { title: '合同执行表' },
} satisfies RouteTable
