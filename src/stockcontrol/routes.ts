/*
 * Lists the screens for stock counts, locks, transfers and assembly orders. Each component is
 * loaded by a function, so its code is fetched only when the screen is requested. The satisfies
 * check compares the table with RouteTable but keeps its exact keys in the type.
 */
import type { RouteTable } from '@/shell/routeTable'

/**
 * The id of addDisassembly is optional, so that path also matches without one.
 */
export const routes = {
  InventoryCheck: { title: '库存盘点', screen: () => import('./Checks.vue') },
  inventoryCheckEdit: {
    path: '/inventoryCheckEdit/:id/:type', title: '新建库存盘点单', screen: () => import('./CheckEditor.vue'),
  },
  inventoryCheckInfo: { path: '/inventoryCheckInfo/:id', title: '库存盘点单详情', screen: () => import('./CheckDetail.vue') },
  lockWarehouse: { path: '/lockWarehouse/:type', title: '锁定/解锁', screen: () => import('./Locks.vue') },
  allocation: { title: '库存调拨', screen: () => import('./Transfers.vue') },
  allocationEdit: { path: '/allocationEdit/:id', title: '新建调拨', screen: () => import('./TransferEditor.vue') },
  allocationDetails: {
    path: '/allocationDetails/:id', title: '库存调拨单详情', screen: () => import('./TransferDetail.vue'),
  },
  disassembly: { title: '组装拆卸', screen: () => import('./Assemblies.vue') },
  addDisassembly: { path: '/addDisassembly/:id?', title: '添加组装拆卸', screen: () => import('./AssemblyEditor.vue') },
  disassemblyDetail: { path: '/disassemblyDetail/:id', title: '组装拆卸详情', screen: () => import('./AssemblyDetail.vue') },
} satisfies RouteTable
