import type { DocKindName } from '@/shell/docKinds'
import type { RouteName } from '@/shell/routeTable'
import { PATH } from './api'
import { COST, IN, MATERIAL, OTHER, OUT, PURCHASE, SALE, type Direction } from './records'

/** Everything in which goods that come in differ from goods that go out. */
export interface Movement {
  direction: Direction
  doc: DocKindName
  /** It begins most labels. */
  word: string
  /** The numbering series, and the sorts of other documents. */
  prefix: string
  sorts: number
  list: RouteName
  waiting: RouteName
  detail: RouteName
  editor: RouteName
  /** Stands before the rights to view, add and confirm. */
  rights: string
  /** The flow that approves a document depends on its warehouse, under this key, and on its kind. */
  place: 'inBound' | 'outBound'
  flows: Record<number, number>
  titles: Record<number, string>
  draft: string
  submit: string
  /** What can be made by hand, and what the list tells of the kind that cannot. */
  creates: readonly (readonly [type: number, name: string, icon: string])[]
  madeByItself: string
  /** What is wrong with a line that holds more than its contract leaves. */
  tooMuch: string
}

export const movements: Record<Direction, Movement> = {
  [IN]: {
    direction: IN,
    doc: 'stockIn',
    word: '入库',
    prefix: 'RK',
    sorts: 4,
    list: 'inInventory',
    waiting: 'waitinInventory',
    detail: 'inventoryDetails',
    editor: 'inInventoryEdit',
    rights: 'wh:in',
    place: 'inBound',
    flows: { [PURCHASE]: 6, [OTHER]: 8, [MATERIAL]: 4, [COST]: 14 },
    titles: { [PURCHASE]: '新建采购入库单', [SALE]: '新建销售退货单', [OTHER]: '新建其他入库单' },
    draft: `${PATH}/subStorage`,
    submit: `${PATH}/storage`,
    creates: [
      [COST, '成本调增', 'icon-qitaruku'],
      [PURCHASE, '采购入库', 'icon-caigouruku'],
      [SALE, '销售退货', 'icon-xiaoshoutuihuodan'],
      [OTHER, '其他入库', 'icon-qitaruku'],
    ],
    madeByItself: '销售退货单不需要手动创建，该单据将会在合同交付的负数产品服务交付确认后自动生成。',
    tooMuch: '在关联合同中待入库数量不足',
  },
  [OUT]: {
    direction: OUT,
    doc: 'stockOut',
    word: '出库',
    prefix: 'CK',
    sorts: 5,
    list: 'outInventory',
    waiting: 'waitoutInventory',
    detail: 'outInventoryDetails',
    editor: 'outInventoryEdit',
    rights: 'wh:out',
    place: 'outBound',
    flows: { [PURCHASE]: 1, [SALE]: 2, [OTHER]: 3, [MATERIAL]: 9, [COST]: 13 },
    titles: { [PURCHASE]: '新建采购退货单', [SALE]: '新建销售出库单', [OTHER]: '新建其他出库单' },
    draft: `${PATH}/outSubStorage`,
    submit: `${PATH}/outStorage`,
    creates: [
      [COST, '成本调减', 'icon-qitachuku'],
      [SALE, '销售出库', 'icon-xiaoshouchuku'],
      [PURCHASE, '采购退货', 'icon-caigoutuihuo'],
      [OTHER, '其他出库', 'icon-qitachuku'],
    ],
    madeByItself: '销售出库单不需要手动创建，该单据将会在合同交付的正数产品服务交付确认后自动生成。',
    tooMuch: '在关联合同中可退货数量不足',
  },
}

/** Addresses know a change of cost by another number than the documents. */
const COST_IN_ADDRESS = 4

export const typeInAddress = (type: number) => (type === COST ? COST_IN_ADDRESS : type)
export const typeOfAddress = (type: unknown) => (Number(type) === COST_IN_ADDRESS ? COST : Number(type))

/** Only these are changed in their own editor: the others belong to the document that made them. */
export const editable = ({ type }: { type: number }) => [PURCHASE, SALE, OTHER, COST].includes(type)

export const MONEY = 'data:wh:money:menu'
