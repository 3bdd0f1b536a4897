import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { Direction, GoodsRecord, SummaryGroup } from '@/kits/goods/records'
import type { NamedProduct } from '@/masterdata/records'
import type { StockKind } from '@/shell/stockKind'
import type { Statuses } from '@/shell/status'

export enum StockStatus {
  CONFIRMED = 1,
  /** Approved: the keeper of the warehouse has to confirm it. */
  TO_CONFIRM = 2,
  REJECTED = 3,
  CANCELLED = 4,
  WAITING = 5,
  DRAFT = 9,
}
export const { CONFIRMED, TO_CONFIRM, REJECTED, CANCELLED, WAITING, DRAFT } = StockStatus

/** A draft shows none. */
export const stockStatuses: Partial<Statuses<StockStatus>> = {
  [CONFIRMED]: { status: '已确认', meaning: 'done' },
  [TO_CONFIRM]: { status: '待确认', meaning: 'waiting' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
  [CANCELLED]: { status: '已取消', meaning: 'stopped' },
  [WAITING]: { status: '审批中', meaning: 'waiting' },
}

/** One line of a stock document. */
export interface StockLine extends GoodsRecord {
  id?: number
  inventoryId?: number
  direction?: Direction
  /** The line of the contract that it was taken from. */
  detailId?: number
  quantity: number
  /** Empty for whoever may not see prices; the token then tells the server. */
  price: number | ''
  amount: number | string
  /** What a piece went out at. */
  avgPrice?: number
  avgPriceToken?: string
  storagePriceToken?: string
  /** Changes of cost: what a piece is worth afterwards, and how many there are. */
  afterPrice?: number
  whStock?: number
  attachments?: Attachment[]
}

export interface StockDocument extends Approvable {
  id: number
  inventoryNo: string
  direction: Direction
  type: StockKind
  status: StockStatus
  /** When the goods move. */
  createTime: string
  whId: number
  whName: string
  projectId: number | ''
  projectName: string
  sellsOrderId?: number
  sellsOrderNo: string
  /** The production order. */
  processId?: number
  processNo: string
  /** Who handles the goods. */
  operatorId: number
  operator: string
  /** Who needs them. */
  payeeId?: number
  payeeType?: PartyKind
  payeeName: string
  /** Which sort of other stock-in or stock-out. */
  orderType?: number
  orderCategoryName: string
  memo: string
  attachments: Attachment[]
  fjList: Attachment[]
  inventoryDetails: StockLine[]
  sumAmount: number
  createBy: number
  createUser: string
  /** The document that made it: it is taken back only together with that one. */
  referId?: number
}

/** A stock document in a list. */
export interface StockRow
  extends Pick<
    StockDocument,
    | 'id' | 'inventoryNo' | 'direction' | 'type' | 'status' | 'createTime' | 'whName' | 'projectName' | 'sellsOrderNo'
    | 'operator' | 'createBy' | 'createUser' | 'referId'
  > {
  amount: number
  quantity: number
  /** What it moves, in a few words. */
  summary: string
  verifierUserId?: number | null
  verifierUserName: string
}

/** A contract with goods that still have to come in, or to go out. */
export interface AwaitingContract {
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAbstract: string
  relatedName: string
  projectName: string
  suserName: string
  amount: number
  /** Of its goods. 0: nothing is known of them. */
  status: StockStatus | 0
}

interface OnHand {
  quantity: number
  /** Nothing for whoever may not see what goods are worth. */
  avgPrice: number | null
  sumAmount: number | null
}

/** A product in stock. */
export type ProductStock = NamedProduct & OnHand

/** A product in stock with one combination of attributes. */
export interface AttributeStock extends ProductStock {
  attriBuild: string
  valueList: number[]
}

/** Where a product lies. */
export interface ProductStockDetail extends ProductStock {
  attachments: Attachment[]
  attriBuild?: string
  inventoryAllList: (OnHand & { whName: string })[]
  inventoryProjectList: (OnHand & { whName: string; projectName: string })[]
}

/** One line of a document that moved goods. */
export interface StockMovement extends OnHand {
  serviceName: string
  specification: string
  direction: Direction
  /** 0: a transfer. */
  type: StockKind | 0
  inventoryNo: string
  createTime: string
  whName: string
  operator: string
  attachments: Attachment[]
}

export interface StockFigure {
  quantity: number
  price: number
  amount: number
}

export interface StockSummary extends Record<SummaryGroup, StockFigure> {
  serviceName: string
  specification: string
  thisIn: number
  /** Below 0. */
  thisOut: number
}
