/*
 * Maps route names to screens for deliveries, returns and monthly reports, each loaded through a
 * dynamic import when it is needed. Deliveries and returns share one screen, which the `returns`
 * prop switches.
 */
import type { RouteTable } from '@/shell/routeTable'

const delivery = () => import('./DeliveryScreen.vue')

/**
 * `openDelivery` passes `id` to `deliverEdit`, but `deliverId` and `edit` to `reverseDeliverEdit`,
 * so renaming a path parameter requires a change there, too.
 */
export const routes = {
  deliver: {
    title: '合同交付列表', guide: true, screen: () => import('./Deliveries.vue'),
    backPaths: [
      'Home', 'deliverAdd', 'deliverInfo', 'help', 'deliverEdit', 'reverseDeliverEdit', 'unDeliver',
    ],
  },
  rejected: { title: '可销售退货', screen: () => import('./Returnable.vue') },
  unDeliver: {
    title: '待交付列表', screen: () => import('./OpenContracts.vue'),
    backPaths: [
      'Home', 'deliverAdd', 'deliverInfo', 'help', 'deliverEdit', 'reverseDeliverEdit', 'deliver', 'myMatter',
    ],
  },
  deliverAdd: { title: '批量提报', screen: () => import('./ReportMonths.vue') },
  deliverInfo: { path: '/deliverInfo/:id/:dateStr?', title: '填写合同交付', screen: () => import('./MonthForm.vue') },
  deliverEdit: { path: '/deliverEdit/:id', title: '新建合同交付', screen: delivery, props: { returns: false } },
  reverseDeliverEdit: {
    path: '/reverseDeliverEdit/:deliverId/:edit', title: '合同逆交付', screen: delivery, props: { returns: true },
  },
  deliverConfirm: { title: '交付确认', guide: true, screen: () => import('./ConfirmMonths.vue') },
} satisfies RouteTable
