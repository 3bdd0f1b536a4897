import type { RouteTable } from '@/shell/routeTable'

export const routes = {
  processing: { title: '生产加工' },
  processingAdd: { title: '新建生产加工单' },
  processingInfo: { path: '/processingInfo/:id', title: '生产加工' },
  processingPicking: { path: '/processingPicking/:id', title: '领料' },
  processingRejectedMaterial: { path: '/processingRejectedMaterial/:id', title: '退料' },
  processingCostRecords: { path: '/processingCostRecords/:id', title: '新建费用记录' },
  procedureLinked: { title: '新建报工单' },
} satisfies RouteTable
