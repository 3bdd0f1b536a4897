import type { StockKind } from '@/shell/stockKind'
import {
  ASSEMBLY, COST, IN, MATERIAL, OTHER, OUT, PRODUCT, PURCHASE, SALE, type Direction, type SummaryGroup,
} from './records'

/** Everything in which the kinds of stock documents differ, for app and server. */
interface KindOfStock {
  /** What it is called when goods come in, and when they go out; empty where it is a stock document and no more. */
  names: Record<Direction, string>
  /** Whose contract its goods belong to. */
  contract: 'purchase' | 'sale' | false
  /** What it moves for a production order: what that uses up, or what it makes. */
  production: 'material' | 'product' | false
  /** Nothing stands behind it: any goods can move, its user says of which sort it is, keeps drafts and copies, and cancels it. */
  free: boolean
  /** It changes what goods are worth, and moves none. */
  revalues: boolean
  /** Users write it; otherwise it comes about by another document only. */
  byHand: boolean
  /** How the address of its editor names it: no two alike. Without one it is changed where it was made. */
  editor: number | false
  /** Where it stands among what is offered to be made, if there; `name` where that is not its own. */
  offer: Record<Direction, { place: number; icon: string; name?: string }> | false
  /** What goods leave at: the average of all in stock, or what these very goods came for. */
  leavesAt: 'average' | 'cost'
  /** Which category of flows approves it, and which flow of that. */
  category: Record<Direction, number>
  flow: Record<Direction, number | undefined>
  /** Where the summary of movements counts it. */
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
    // Finished goods are approved with what goes out, and rework with what comes in.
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

/** The kind of this code, if there is one. */
export const knownKind = (type: unknown) => codes.find((code) => code === Number(type))

/** The kinds that can be made in a direction, as they are offered. */
export const offersOf = (direction: Direction) =>
  codes
    .flatMap((kind) => {
      const { offer, names } = stockKinds[kind]
      return offer ? { kind, name: names[direction], ...offer[direction] } : []
    })
    .sort((one, other) => one.place - other.place)

/** The kind that the address of an editor names. */
export const kindInAddress = (editor: unknown) => codes.find((code) => stockKinds[code].editor === Number(editor))

/** A kind that only a newer server knows is shown as one that another document has made. */
export const stockKindOf = ({ type }: { type: unknown }) => stockKinds[knownKind(type) ?? ASSEMBLY]

/** What a movement is called in the reports, which do not name those of production. */
export function movementName({ direction, type }: { direction: Direction; type: StockKind | 0 }) {
  if (direction === OUT && !type) return '库存调拨'
  const { production, names } = stockKindOf({ type })
  return production ? '' : names[direction]
}

/** What decides who approves the goods that a production order has made, or takes out again to work them over. */
export function productFlow(direction: Direction, projectId: unknown, whId: unknown) {
  const common = { category: String(stockKinds[PRODUCT].category[direction]), projectId }
  return direction === IN ? { ...common, inBound: whId } : { ...common, outBound: '' }
}

/** The same for the material that an order takes or gives back. Each names its warehouse and its worth in a way of its own. */
export function materialFlow(direction: Direction, projectId: unknown, whId: unknown, amount: number) {
  const common = { whType: stockKinds[MATERIAL].flow[direction], projectId }
  return direction === OUT ? { ...common, InBound: whId, allAmount: amount } : { ...common, OutBound: whId, amount }
}
