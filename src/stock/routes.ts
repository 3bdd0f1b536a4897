import type { PanelTable, RouteTable } from '@/shell/routeTable'

export const routes = {
  check: { title: '库存查询' },
  attributeCheck: { title: '库存查询' },
  checkDetails: { path: '/checkDetails/:id', title: '库存查询详情' },
  inInventory: { title: '入库管理' },
  rejectedWh: { title: '可采购退货' },
  lendOut: { title: '借用借出单' },
  waitinInventory: { title: '入库管理' },
  inInventoryEdit: { path: '/inInventoryEdit/:id/:type', title: '新建入库' },
  outInventory: { title: '出库管理' },
  outInventoryEdit: { path: '/outInventoryEdit/:id/:type', title: '新建出库' },
  waitoutInventory: { title: '出库管理' },
  inventoryDetails: { path: '/inventoryDetails/:id', title: '入库单详情' },
  outInventoryDetails: { path: '/outInventoryDetails/:id', title: '出库单详情' },
  inventoryParticulars: { title: '出入库明细' },
  inventorySummary: { title: '出入库汇总' },
} satisfies RouteTable

export const panels = {
  auxpropList: { title: '选择属性', screen: () => import('@/kits/goods/LineAttributes.vue') },
} satisfies PanelTable
