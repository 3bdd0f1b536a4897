import { PATH, stockDirections, type StockDirection } from '@/kits/goods/directionTable'
import { IN, OUT, type Direction } from '@/kits/goods/records'
import type { RouteName } from '@/shell/routeTable'

/** Everything in which goods that come in differ from goods that go out. */
export interface Movement extends StockDirection {
  direction: Direction
  list: RouteName
  waiting: RouteName
  detail: RouteName
  editor: RouteName
  /** Stands before the rights to view, add and confirm. */
  rights: 'wh:in' | 'wh:out'
  /** The flow that approves a document depends on its warehouse, under this key, and on its kind. */
  place: 'inBound' | 'outBound'
  draft: string
  /** What is told of the kind that makes itself. */
  madeByItself: string
  /** What is wrong with a line that holds more than its contract leaves. */
  tooMuch: string
}

export const movements: Record<Direction, Movement> = {
  [IN]: {
    ...stockDirections[IN],
    direction: IN,
    list: 'inInventory',
    waiting: 'waitinInventory',
    detail: 'inventoryDetails',
    editor: 'inInventoryEdit',
    rights: 'wh:in',
    place: 'inBound',
    draft: `${PATH}/subStorage`,
    madeByItself: '销售退货单不需要手动创建，该单据将会在合同交付的负数产品服务交付确认后自动生成。',
    tooMuch: '在关联合同中待入库数量不足',
  },
  [OUT]: {
    ...stockDirections[OUT],
    direction: OUT,
    list: 'outInventory',
    waiting: 'waitoutInventory',
    detail: 'outInventoryDetails',
    editor: 'outInventoryEdit',
    rights: 'wh:out',
    place: 'outBound',
    draft: `${PATH}/outSubStorage`,
    madeByItself: '销售出库单不需要手动创建，该单据将会在合同交付的正数产品服务交付确认后自动生成。',
    tooMuch: '在关联合同中可退货数量不足',
  },
}

export const MONEY = 'data:wh:money:menu'
