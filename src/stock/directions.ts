import { PATH, stockDirections, type StockDirection } from '@/kits/goods/directionTable'
import { IN, OUT, type Direction } from '@/kits/goods/records'
import type { RouteName } from '@/shell/routeTable'

/** Differences between stock-in and stock-out documents. */
export interface Movement extends StockDirection {
  direction: Direction
  list: RouteName
  waiting: RouteName
  detail: RouteName
  editor: RouteName
  /** Prefix of the permissions to view, add and confirm. */
  rights: 'wh:in' | 'wh:out'
  /** Request field with the warehouse, for loading the approvers. */
  place: 'inBound' | 'outBound'
  draft: string
  /** Message for the kind of document that users cannot create, since a delivery generates it. */
  madeByItself: string
  /** Error message for a line that exceeds the open quantity of its contract. */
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
