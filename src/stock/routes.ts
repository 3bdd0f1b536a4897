/*
 * Maps route names to titles and screens for stock, and names the screens that can also open as
 * panels. Screens load through dynamic imports, so a module is fetched only when its screen is
 * asked for. Incoming and outgoing goods share components, and the `direction` prop tells them
 * apart.
 */
import type { Direction } from '@/kits/goods/records'
import type { PanelTable, RouteTable } from '@/shell/routeTable'

// Only the type is imported, since the routes load at app start and must not load the module with these codes.
const IN: Direction.IN = 1
/**
 * The annotation ties the literal to the enum member for the type checker and leaves no import at
 * run time.
 */
const OUT: Direction.OUT = 2

/**
 * An entry states a path only where the address carries parameters. The editors need both `:id`
 * and `:type`, so code that opens them has to pass the two together, as resubmitting a stored
 * document does.
 */
export const routes = {
  check: { title: '库存查询', screen: () => import('./ProductsInStock.vue') },
  attributeCheck: { title: '库存查询', screen: () => import('./AttributesInStock.vue') },
  checkDetails: { path: '/checkDetails/:id', title: '库存查询详情', screen: () => import('./StockOfProduct.vue') },
  inInventory: { title: '入库管理', screen: () => import('./StockDocuments.vue'), props: { direction: IN } },
  rejectedWh: { title: '可采购退货', screen: () => import('./Returnable.vue') },
  lendOut: { title: '借用借出单', screen: () => import('./Lending.vue') },
  waitinInventory: { title: '入库管理', screen: () => import('./AwaitingContracts.vue'), props: { direction: IN } },
  inInventoryEdit: {
    path: '/inInventoryEdit/:id/:type', title: '新建入库', screen: () => import('./StockEditor.vue'), props: { direction: IN },
  },
  outInventory: { title: '出库管理', screen: () => import('./StockDocuments.vue'), props: { direction: OUT } },
  outInventoryEdit: {
    path: '/outInventoryEdit/:id/:type', title: '新建出库', screen: () => import('./StockEditor.vue'), props: { direction: OUT },
  },
  waitoutInventory: { title: '出库管理', screen: () => import('./AwaitingContracts.vue'), props: { direction: OUT } },
  inventoryDetails: {
    path: '/inventoryDetails/:id', title: '入库单详情', screen: () => import('./StockDetail.vue'), props: { direction: IN },
  },
  outInventoryDetails: {
    path: '/outInventoryDetails/:id', title: '出库单详情', screen: () => import('./StockDetail.vue'), props: { direction: OUT },
  },
  inventoryParticulars: { title: '出入库明细', screen: () => import('./Movements.vue') },
  inventorySummary: { title: '出入库汇总', screen: () => import('./MovementSummary.vue') },
} satisfies RouteTable

/**
 * The two detail entries repeat the routes of the same name without a path, so a new title or prop
 * belongs in both tables.
 */
export const panels = {
  inventoryDetails: { title: '入库单详情', screen: () => import('./StockDetail.vue'), props: { direction: IN } },
  outInventoryDetails: { title: '出库单详情', screen: () => import('./StockDetail.vue'), props: { direction: OUT } },
  auxpropList: { title: '选择属性', screen: () => import('@/kits/goods/LineAttributes.vue') },
} satisfies PanelTable
