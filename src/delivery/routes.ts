import type { RouteTable } from '@/shell/routeTable'

export const routes = {
  deliver: {
    title: '合同交付列表', guide: true,
    backPaths: [
      'Home', 'deliverAdd', 'deliverInfo', 'help', 'deliverEdit', 'reverseDeliverEdit', 'unDeliver',
    ],
  },
  rejected: { title: '可销售退货' },
  unDeliver: {
    title: '待交付列表',
    backPaths: [
      'Home', 'deliverAdd', 'deliverInfo', 'help', 'deliverEdit', 'reverseDeliverEdit', 'deliver', 'myMatter',
    ],
  },
  deliverAdd: { title: '批量提报' },
  deliverInfo: { path: '/deliverInfo/:id/:dateStr?', title: '填写合同交付' },
  deliverEdit: { path: '/deliverEdit/:id', title: '新建合同交付' },
  reverseDeliverEdit: { path: '/reverseDeliverEdit/:deliverId/:edit', title: '合同逆交付' },
  deliverConfirm: { title: '交付确认', guide: true },
} satisfies RouteTable
