import type { StockKind } from '@/shell/stockKind'
import {
  ASSEMBLY, COST, IN, MATERIAL, OTHER, OUT, PRODUCT, PURCHASE, SALE, type Direction, type SummaryGroup,
} from './records'

/** Settings of one kind of stock documents. Used by app and server. */
interface KindOfStock {
  /** Name of the stock-in and of the stock-out; empty for kinds without a name. */
  names: Record<Direction, string>
  /** The kind of contract that its goods belong to. */
  contract: 'purchase' | 'sale' | false
  /** Moves the material or the finished product of a production order. */
  production: 'material' | 'product' | false
  /** Not based on another document: users choose the products and the document type, and can save drafts, copy and cancel. */
  free: boolean
  /** Changes the value of goods in stock, without moving any. */
  revalues: boolean
  /** Users can create it; otherwise only other documents do. */
  byHand: boolean
  /** Unique number of the kind in the address of the editor. False if it is edited in the document that created it. */
  editor: number | false
  /** Its entry in the menu for new documents, at position `place`. `name` replaces the one in `names`. */
  offer: Record<Direction, { place: number; icon: string; name?: string }> | false
  /** Price of outgoing goods: the average of the stock, or the price at which these goods came in. */
  leavesAt: 'average' | 'cost'
  /** Its approval flow: the category, and the number of the flow in that category. */
  category: Record<Direction, number>
  flow: Record<Direction, number | undefined>
  /** Column of the stock summary that counts its movements. */
  group: Record<Direction, SummaryGroup>
}

const category = { [IN]: 14, [OUT]: 13 }
const other: Pick<KindOfStock, 'category' | 'group'> =
  { category, group: { [IN]: 'otherInBound', [OUT]: 'otherOutBound' } }

export const stockKinds: Record<StockKind, KindOfStock> = {
  [PURCHASE]: {
    names: { [IN]: '采购入库', [OUT]: '采购退货' },
    contract: 'purchase', production: false, free: false, revalues: false, byHand: true, editor: 1, leavesAt: 'cost',
    offer: {
      [IN]: { place: 2, icon: 'icon-caigouruku' },
      [OUT]: { place: 3, icon: 'icon-caigoutuihuo' },
    },
    category, flow: { [IN]: 6, [OUT]: 1 }, group: { [IN]: 'purchaseInBound', [OUT]: 'purchaseReturn' },
  },
  [SALE]: {
    names: { [IN]: '销售退货', [OUT]: '销售出库' },
    contract: 'sale', production: false, free: false, revalues: false, byHand: false, editor: 2, leavesAt: 'average',
    offer: {
      [IN]: { place: 3, icon: 'icon-xiaoshoutuihuodan' },
      [OUT]: { place: 2, icon: 'icon-xiaoshouchuku' },
    },
    category, flow: { [IN]: undefined, [OUT]: 2 }, group: { [IN]: 'salesReturn', [OUT]: 'salesOutBound' },
  },
  [OTHER]: {
    names: { [IN]: '其他入库', [OUT]: '其他出库' },
    contract: false, production: false, free: true, revalues: false, byHand: true, editor: 3, leavesAt: 'average',
    offer: {
      [IN]: { place: 4, icon: 'icon-qitaruku' },
      [OUT]: { place: 4, icon: 'icon-qitachuku' },
    },
    flow: { [IN]: 8, [OUT]: 3 }, ...other,
  },
  [MATERIAL]: {
    names: { [IN]: '生产退料', [OUT]: '生产领料' },
    contract: false, production: 'material', free: false, revalues: false, byHand: true, editor: false, offer: false,
    leavesAt: 'average',
    category, flow: { [IN]: 4, [OUT]: 9 }, group: { [IN]: 'productReturn', [OUT]: 'productIn' },
  },
  [PRODUCT]: {
    names: { [IN]: '完工入库', [OUT]: '返工出库' },
    contract: false, production: 'product', free: false, revalues: false, byHand: false, editor: false, offer: false,
    leavesAt: 'cost',
    // The reverse of other kinds: finished goods use the category of stock-outs, rework that of stock-ins.
    category: { [IN]: 13, [OUT]: 14 }, flow: { [IN]: undefined, [OUT]: undefined },
    group: { [IN]: 'comInBound', [OUT]: 'returnOutBound' },
  },
  [ASSEMBLY]: {
    names: { [IN]: '', [OUT]: '' },
    contract: false, production: false, free: false, revalues: false, byHand: false, editor: false, offer: false,
    leavesAt: 'average',
    flow: { [IN]: undefined, [OUT]: undefined }, ...other,
  },
  [COST]: {
    names: { [IN]: '', [OUT]: '' },
    contract: false, production: false, free: false, revalues: true, byHand: true, editor: 4, leavesAt: 'average',
    offer: {
      [IN]: { place: 1, icon: 'icon-qitaruku', name: '成本调增' },
      [OUT]: { place: 1, icon: 'icon-qitachuku', name: '成本调减' },
    },
    flow: { [IN]: 14, [OUT]: 13 }, ...other,
  },
}

const codes = Object.keys(stockKinds).map(Number) as StockKind[]

/** The kind with this code; undefined for unknown codes. */
export const knownKind = (type: unknown) => codes.find((code) => code === Number(type))

/** The menu entries for new documents of a direction, in their order. */
export const offersOf = (direction: Direction) =>
  codes
    .flatMap((kind) => {
      const { offer, names } = stockKinds[kind]
      return offer ? { kind, name: names[direction], ...offer[direction] } : []
    })
    .sort((one, other) => one.place - other.place)

/** The kind with this number in the address of the editor. */
export const kindInAddress = (editor: unknown) => codes.find((code) => stockKinds[code].editor === Number(editor))

/** Settings for the kind of a document. Unknown kinds of a newer server fall back to ASSEMBLY, which users cannot create. */
export const stockKindOf = ({ type }: { type: unknown }) => stockKinds[knownKind(type) ?? ASSEMBLY]

/** Name of a stock movement in reports. Movements of production orders have none there. */
export function movementName({ direction, type }: { direction: Direction; type: StockKind | 0 }) {
  if (direction === OUT && !type) return '库存调拨'
  const { production, names } = stockKindOf({ type })
  return production ? '' : names[direction]
}

/** Query for the approval flow of a production order's finished goods (IN), or of goods taken out again for rework (OUT). */
export function productFlow(direction: Direction, projectId: unknown, whId: unknown) {
  const common = { category: String(stockKinds[PRODUCT].category[direction]), projectId }
  return direction === IN ? { ...common, inBound: whId } : { ...common, outBound: '' }
}

/**
 * Query for the approval flow of material that a production order takes (OUT) or returns (IN). The server expects other names
 * for warehouse and amount in each direction.
 */
export function materialFlow(direction: Direction, projectId: unknown, whId: unknown, amount: number) {
  const common = { whType: stockKinds[MATERIAL].flow[direction], projectId }
  return direction === OUT ? { ...common, InBound: whId, allAmount: amount } : { ...common, OutBound: whId, amount }
}
