/*
 * Connects the production pages with their titles and the screens that show them. Each `screen` is
 * a function around a dynamic import, so a page's code is loaded when that function is called and
 * not together with this table. Some screens serve several entries, which then differ in `props`,
 * `query` or title. `satisfies` checks both tables against the shell's types but keeps their exact
 * keys for typed lookups.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * These names must match the fields of `WageGroup`, from which `daysOf` and `groupKeys` read the
 * period and the group. The second level adds `procedure`.
 */
const WAGE_GROUP = ['startTime', 'endTime', 'id', 'name', 'type', 'userType']

/**
 * `MaterialMove.vue` handles both directions of material, told apart by `move`. `PendingLines.vue`
 * and `Wages.vue` are also reused, with `choosing` and `within` as switches.
 */
export const routes = {
  processing: { title: '生产加工', screen: () => import('./Orders.vue') },
  processingAdd: { title: '新建生产加工单', screen: () => import('./NewOrder.vue'), query: ['type'] },
  processingInfo: {
    path: '/processingInfo/:id', title: '生产加工', screen: () => import('./OrderDetail.vue'), query: ['close'],
  },
  processingPicking: {
    path: '/processingPicking/:id', title: '领料', screen: () => import('./MaterialMove.vue'), props: { move: 'take' },
  },
  processingRejectedMaterial: {
    path: '/processingRejectedMaterial/:id', title: '退料', screen: () => import('./MaterialMove.vue'), props: { move: 'return' },
  },
  processingCostRecords: {
    path: '/processingCostRecords/:id', title: '新建费用记录', screen: () => import('./CostRecord.vue'),
  },
  materialsList: { title: '物料清单', screen: () => import('./Bills.vue') },
  materialsListDetail: { title: '物料清单详情', screen: () => import('./BillDetail.vue') },
  materialsListAdd: { title: '新建物料清单', screen: () => import('./BillEditor.vue') },
  workProcedure: { title: '工序管理', screen: () => import('./Procedures.vue') },
  procedureAdd: { title: '新建工序', screen: () => import('./ProcedureEditor.vue') },
  bookedOrderList: { title: '工序报工', screen: () => import('./Bookings.vue') },
  unbookedOrderList: { title: '工序报工', screen: () => import('./PendingLines.vue') },
  procedureLinked: { title: '新建报工单', screen: () => import('./PendingLines.vue'), props: { choosing: true } },
  jobBooking: {
    title: '新建报工单', screen: () => import('./JobBooking.vue'), query: ['processId', 'pmanId', 'principalType', 'orderId'],
  },
  jobBookingAdd: { title: '新建报工单', screen: () => import('./NewBooking.vue') },
  orderDetail: { path: '/orderDetail/:id', title: '报工单详情', screen: () => import('./BookingDetail.vue') },
  paymentList: { title: '计时计件工资汇总', screen: () => import('./Wages.vue') },
  paymentLevelA: {
    title: '计时计件工资汇总', screen: () => import('./Wages.vue'), props: { within: true }, query: WAGE_GROUP,
  },
  paymentLevelB: {
    title: '计时计件工资汇总', screen: () => import('./WageBookings.vue'), query: [...WAGE_GROUP, 'procedure'],
  },
} satisfies RouteTable

/**
 * Uses the same key and component as the route `processingInfo`, but has its own title and no
 * path.
 */
export const panels = {
  processingInfo: { title: '查看加工单', screen: () => import('./OrderDetail.vue') },
} satisfies PanelTable
