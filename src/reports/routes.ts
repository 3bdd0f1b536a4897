/*
 * Maps the route names of the report screens to their titles and components. Each screen is
 * imported inside a function, so its code is loaded when the route needs it and not with the
 * table.
 */
import type { RouteTable } from '@/shell/routeTable'

/**
 * `satisfies` checks the entries but keeps the exact route names in the type. A parameter with "?"
 * may be left out, as in /contactInfo, whereas contactDetails needs both `type` and `id`.
 */
export const routes = {
  contactInfo: { path: '/contactInfo/:Dfindex?', title: '往来情况', screen: () => import('./Balances.vue') },
  contactDetails: { path: '/contactDetails/:type/:id', title: '应付管理', screen: () => import('./Ageing.vue') },
  contactList: { path: '/contactList/:type', title: '应收结算单', screen: () => import('./OwedDocuments.vue') },
  YJfundDetail: { path: '/YJfundDetail/:Dfindex?', title: '业绩情况', screen: () => import('./Performance.vue') },
  YLfundDetail: { title: '盈利情况', query: ['type'], screen: () => import('./Profits.vue') },
  capitalFlows: { path: '/capitalFlows/:type', title: '资金分析', screen: () => import('./Flows.vue') },
  capitalFlowsList: { title: '资金分析', screen: () => import('./FlowDocuments.vue') },
  xmDetailFlowsList: { title: '合同执行表', screen: () => import('./ExecutedContracts.vue') },
  orderFlowsList: { title: '合同分析明细表', screen: () => import('./AnalysedLines.vue') },
  orderFlows: { title: '合同分析表', screen: () => import('./Analysis.vue') },
  invoicetable: { path: '/invoicetable/:Dfindex?', title: '发票情况', screen: () => import('./Invoices.vue') },
  fundDetail: { path: '/fundDetail/:date?', title: '资金状况', screen: () => import('./FundStatus.vue') },
  xmOrderDetail: { title: '合同执行表', screen: () => import('./Execution.vue') },
} satisfies RouteTable
