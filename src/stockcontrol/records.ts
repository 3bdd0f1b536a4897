import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { Direction, GoodsRecord } from '@/kits/goods/records'
import type { SpendingRecord } from '@/kits/spending/records'
import type { Statuses } from '@/shell/status'
import type { StockStatus } from '@/stock/records'

export enum TransferStatus {
  TRANSFERRED = 1,
  TRANSFER_CANCELLED = 2,
  TRANSFER_WAITING = 3,
  TRANSFER_REJECTED = 4,
  TRANSFER_DRAFT = 5,
}
export const { TRANSFERRED, TRANSFER_CANCELLED, TRANSFER_WAITING, TRANSFER_REJECTED, TRANSFER_DRAFT } = TransferStatus

export const transferStatuses: Statuses<TransferStatus> = {
  [TRANSFER_DRAFT]: { status: '待提交', meaning: 'waiting' },
  [TRANSFER_CANCELLED]: { status: '已取消', meaning: 'stopped' },
  [TRANSFER_REJECTED]: { status: '已驳回', meaning: 'refused' },
  [TRANSFER_WAITING]: { status: '审批中', meaning: 'waiting' },
  [TRANSFERRED]: { status: '已确认', meaning: 'done' },
}

export interface TransferLine extends GoodsRecord {
  id?: number
  transferId?: number
  transferQuantity: number
  transferPrice: number
  /** Unit price when the product was chosen. */
  price?: number
  transferAmount: number
  /** Stock on hand at the destination, and at the source. */
  inStock?: number
  outStock?: number
}

/** Moves goods to another warehouse, another project, or both. */
export interface StockTransfer extends Approvable {
  transferId: number
  transferNo: string
  transferDate: string
  status: TransferStatus
  transferInWh: number
  inWhName: string
  transferOutWh: number
  outWhName: string
  inProjectId?: number
  inProjectName: string
  outProjectId?: number
  outProjectName: string
  /** The employee who moves the goods. */
  transferUser: number
  transfer: string
  transferAmount: number
  remarks: string
  attachments: Attachment[]
  createUser: number
  createUserName: string
  transferDetail: TransferLine[]
}

export interface TransferRow
  extends Pick<
    StockTransfer,
    | 'transferId' | 'transferNo' | 'transferDate' | 'inWhName' | 'outWhName' | 'transfer' | 'transferAmount' | 'status'
    | 'createUser'
  > {
  verifierUserId?: number | null
  verifierUserName: string
}

/** A warehouse whose goods can be locked all at once. */
export interface LockableWarehouse {
  id: number
  name: string
  /** 1: locked. */
  lockedStatus: number
}

/** A product in one warehouse. */
export interface LockableProduct {
  serviceId: number
  serviceNo: string
  serviceName: string
  specification: string
  /** 1: locked. */
  lockedStatus: number
}

export enum CheckStatus {
  CHECK_SAVED = 0,
  CHECK_DRAFT = 1,
  CHECK_WAITING = 2,
  CHECK_REJECTED = 3,
  /** Approved; the warehouse keeper still has to confirm the stock documents for the differences. */
  CHECK_TO_CONFIRM = 4,
  CHECK_CONFIRMED = 5,
  CHECK_CANCELLED = 6,
}
export const {
  CHECK_SAVED, CHECK_DRAFT, CHECK_WAITING, CHECK_REJECTED, CHECK_TO_CONFIRM, CHECK_CONFIRMED, CHECK_CANCELLED,
} = CheckStatus

export const checkStatuses: Statuses<CheckStatus> = {
  [CHECK_SAVED]: { status: '待提交', meaning: 'waiting' },
  [CHECK_DRAFT]: { status: '待提交', meaning: 'waiting' },
  [CHECK_WAITING]: { status: '审批中', meaning: 'waiting' },
  [CHECK_REJECTED]: { status: '已驳回', meaning: 'refused' },
  [CHECK_TO_CONFIRM]: { status: '待确认', meaning: 'waiting' },
  [CHECK_CONFIRMED]: { status: '已确认', meaning: 'done' },
  [CHECK_CANCELLED]: { status: '已取消', meaning: 'stopped' },
}

export interface StockCheckLine extends GoodsRecord {
  id?: number
  inventoryId?: number
  direction?: Direction
  /** Stock on hand in the system. */
  quantity: number
  /** Counted quantity; missing until the product has been counted. */
  checkNum?: number | string | null
  /** Surplus. */
  checkProfitNum: number
  /** Shortage, as a negative number. */
  checkLossNum: number
  /** Marks a line that another client has removed. */
  delete?: boolean
}

/** A stock count of one warehouse. */
export interface StockCheck extends Approvable {
  checkId: number
  checkNo: string
  inventoryCheckTime: string
  status: CheckStatus
  whId: number
  whName: string
  /** The employee who counted. */
  userId: number
  operator: string
  realName: string
  memo: string
  attachments: Attachment[]
  createBy: number
  inventoryCheckDetails: StockCheckLine[]
}

export type StockCheckRow =
  Pick<StockCheck, 'checkId' | 'checkNo' | 'inventoryCheckTime' | 'whName' | 'realName' | 'status' | 'createBy'>

export enum AssemblyStatus {
  ASSEMBLY_DRAFT = -1,
  ASSEMBLY_WAITING = 0,
  /** Approved; the warehouse keeper still has to confirm the stock-out and the stock-in. */
  ASSEMBLY_OPEN = 1,
  ASSEMBLED = 3,
  ASSEMBLY_REJECTED = 7,
  ASSEMBLY_CANCELLED = 99,
}
export const {
  ASSEMBLY_DRAFT, ASSEMBLY_WAITING, ASSEMBLY_OPEN, ASSEMBLED, ASSEMBLY_REJECTED, ASSEMBLY_CANCELLED,
} = AssemblyStatus

export const assemblyStatuses: Partial<Statuses<AssemblyStatus>> = {
  [ASSEMBLY_DRAFT]: { status: '待提交', meaning: 'waiting' },
  [ASSEMBLY_WAITING]: { status: '审批中', meaning: 'waiting' },
  [ASSEMBLY_OPEN]: { status: '未完成', meaning: 'running' },
  [ASSEMBLED]: { status: '已完成', meaning: 'done' },
  [ASSEMBLY_REJECTED]: { status: '已驳回', meaning: 'refused' },
}

export interface AssemblyLine extends GoodsRecord {
  id?: number
  /** 1 comes in, 2 goes out. */
  direction?: Direction
  processId?: number
  quantity: number
  price: number
  totalPrice: number | string
  avgPriceToken?: string
  attachments?: Attachment[]
}

/** The stock-in or the stock-out of an assembly order. */
export interface AssemblyDocument {
  id: number
  inventoryNo: string
  status: StockStatus
}

/** Assembles parts into a product, or takes a product apart. */
export interface AssemblyOrder extends Approvable {
  processId: number
  processNo: string
  processTime: string
  processSummary: string
  status: AssemblyStatus
  inWhId: number
  inWarehouseName: string
  /** Project of the incoming goods. */
  projectId?: number
  inProjectName: string
  outWhId: number
  outWarehouseName: string
  outProjectId?: number
  outProjectName: string
  assemblerId: number
  /** Name of the assembler. */
  realName: string
  remarks: string
  attachments: Attachment[]
  createUser: number
  createUserName: string
  createTime: string
  inService: AssemblyLine[]
  outService: AssemblyLine[]
  inInventoryId?: number
  outInventoryId?: number
  inInventory?: AssemblyDocument | null
  outInventory?: AssemblyDocument | null
  /** Expenses for the order. */
  recordList?: SpendingRecord[] | null
}

export interface AssemblyRow
  extends Pick<
    AssemblyOrder, 'processId' | 'processSummary' | 'processNo' | 'createTime' | 'realName' | 'status' | 'createUser'
  > {
  wfvtId?: number | null
  verifierUserId?: number | null
  verifierUserName: string
}
