import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { Direction, GoodsRecord, SummaryGroup } from '@/kits/goods/records'
import type { NamedProduct } from '@/masterdata/records'
import type { StockKind } from '@/shell/stockKind'
import type { Statuses } from '@/shell/status'

export enum StockStatus {
  CONFIRMED = 1,
  /** Approved; the warehouse keeper still has to confirm the movement. */
  TO_CONFIRM = 2,
  REJECTED = 3,
  CANCELLED = 4,
  WAITING = 5,
  DRAFT = 9,
}
export const { CONFIRMED, TO_CONFIRM, REJECTED, CANCELLED, WAITING, DRAFT } = StockStatus

/** Drafts show no status. */
export const stockStatuses: Partial<Statuses<StockStatus>> = {
  [CONFIRMED]: { status: '已确认', meaning: 'done' },
  [TO_CONFIRM]: { status: '待确认', meaning: 'waiting' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
  [CANCELLED]: { status: '已取消', meaning: 'stopped' },
  [WAITING]: { status: '审批中', meaning: 'waiting' },
}

export interface StockLine extends GoodsRecord {
  id?: number
  inventoryId?: number
  direction?: Direction
  /** The contract line. */
  detailId?: number
  quantity: number
  /** Empty if the user may not see prices: the server then reads the price from `avgPriceToken`. */
  price: number | ''
  amount: number | string
  /** Unit price at which the goods went out. */
  avgPrice?: number
  avgPriceToken?: string
  storagePriceToken?: string
  /** Cost adjustments: unit price after the adjustment, and stock on hand. */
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
  /** Time of the movement. */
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
  /** The employee who handles the goods. */
  operatorId: number
  operator: string
  /** The employee or partner who needs the goods. */
  payeeId?: number
  payeeType?: PartyKind
  payeeName: string
  /** Document type, only for documents of the kind 其他. */
  orderType?: number
  orderCategoryName: string
  memo: string
  attachments: Attachment[]
  fjList: Attachment[]
  inventoryDetails: StockLine[]
  sumAmount: number
  createBy: number
  createUser: string
  /** The document that generated this one, which can only be cancelled there. */
  referId?: number
}

export interface StockRow
  extends Pick<
    StockDocument,
    | 'id' | 'inventoryNo' | 'direction' | 'type' | 'status' | 'createTime' | 'whName' | 'projectName' | 'sellsOrderNo'
    | 'operator' | 'createBy' | 'createUser' | 'referId'
  > {
  amount: number
  quantity: number
  /** Short description of the goods. */
  summary: string
  verifierUserId?: number | null
  verifierUserName: string
}

/** A contract with goods that have not been received or delivered yet. */
export interface AwaitingContract {
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAbstract: string
  relatedName: string
  projectName: string
  suserName: string
  amount: number
  /** Status of its goods; 0 if unknown. */
  status: StockStatus | 0
}

interface OnHand {
  quantity: number
  /** Null if the user may not see the value of goods. */
  avgPrice: number | null
  sumAmount: number | null
}

export type ProductStock = NamedProduct & OnHand

/** A product in stock with one combination of attributes. */
export interface AttributeStock extends ProductStock {
  attriBuild: string
  valueList: number[]
}

/** Stock of a product, by warehouse and by project. */
export interface ProductStockDetail extends ProductStock {
  attachments: Attachment[]
  attriBuild?: string
  inventoryAllList: (OnHand & { whName: string })[]
  inventoryProjectList: (OnHand & { whName: string; projectName: string })[]
}

/** A line of a document that has moved goods. */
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
  /** Negative. */
  thisOut: number
}
