import type { RouteTable } from '@/shell/routeTable'

export const routes = {
  inventoryCheckEdit: { path: '/inventoryCheckEdit/:id/:type', title: '新建库存盘点单' },
  inventoryCheckInfo: { path: '/inventoryCheckInfo/:id', title: '库存盘点单详情' },
  lockWarehouse: { path: '/lockWarehouse/:type', title: '锁定/解锁' },
  InventoryCheck: { title: '库存盘点' },
  allocation: { title: '库存调拨', screen: () => import('./Transfers.vue') },
  allocationEdit: { path: '/allocationEdit/:id', title: '新建调拨', screen: () => import('./TransferEditor.vue') },
  allocationDetails: {
    path: '/allocationDetails/:id', title: '库存调拨单详情', screen: () => import('./TransferDetail.vue'),
  },
  disassembly: { title: '组装拆卸' },
  addDisassembly: { path: '/addDisassembly/:id?', title: '添加组装拆卸' },
  disassemblyDetail: { path: '/disassemblyDetail/:id', title: '组装拆卸详情' },
} satisfies RouteTable
