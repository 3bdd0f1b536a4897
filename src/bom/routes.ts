/*
 * Lists the screens for bills of materials, work steps, job reports and wage totals with their
 * titles.
 */
import type { RouteTable } from '@/shell/routeTable'

/**
 * `satisfies` checks the entries but keeps the exact route names in the type, which an annotation
 * would widen.
 */
export const routes = {
  materialsList: { title: '物料清单' },
  materialsListDetail: { title: '物料清单详情' },
  materialsListAdd: { title: '新建物料清单' },
  workProcedure: { title: '工序管理' },
  procedureAdd: { title: '新建工序' },
  bookedOrderList: { title: '工序报工' },
  unbookedOrderList: { title: '工序报工' },
  jobBooking: { title: '新建报工单' },
  jobBookingAdd: { title: '新建报工单' },
  paymentList: { title: '计时计件工资汇总' },
  paymentLevelA: { title: '计时计件工资汇总' },
  paymentLevelB: { title: '计时计件工资汇总' },
  orderDetail: { path: '/orderDetail/:id', title: '报工单详情' },
} satisfies RouteTable
