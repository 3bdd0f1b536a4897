import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { GoodsRecord } from '@/kits/goods/records'
import type { Statuses } from '@/shell/status'

export enum DeliveryStatus {
  DRAFT = 1,
  /** Approved; the handover of the goods still has to be confirmed. */
  TO_CONFIRM = 2,
  CONFIRMED = 3,
  REJECTED = 4,
  WAITING = 5,
}
export const { DRAFT, TO_CONFIRM, CONFIRMED, REJECTED, WAITING } = DeliveryStatus

export const deliveryStatuses: Statuses<DeliveryStatus> = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [TO_CONFIRM]: { status: '待确认', meaning: 'waiting' },
  [CONFIRMED]: { status: '已确认', meaning: 'done' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
  [WAITING]: { status: '审批中', meaning: 'waiting' },
}

/** Months of a service have no approval: the employee in charge reports them, and the report is then confirmed. */
export enum MonthStatus {
  TO_REPORT = 1,
  REPORTED = 2,
  MONTH_CONFIRMED = 3,
  MONTH_REJECTED = 4,
}
export const { TO_REPORT, REPORTED, MONTH_CONFIRMED, MONTH_REJECTED } = MonthStatus

export const monthStatuses: Statuses<MonthStatus> = {
  [TO_REPORT]: { status: '待提报', meaning: 'waiting' },
  [REPORTED]: { status: '已提报', meaning: 'waiting' },
  [MONTH_CONFIRMED]: { status: '已确认', meaning: 'done' },
  [MONTH_REJECTED]: { status: '已驳回', meaning: 'refused' },
}

export const MONEY = 'data:deliver:money:view'

/** Filter options for how a product is charged. `any` is the label for no limit. */
export const valuations = (any: string) =>
  [{ label: any, value: '' }, ...['按消耗', '按租期', '按发货'].map((value) => ({ label: value, value }))]

/** Values of the list filter `tabType`: deliveries and returns, or only deliveries. */
export const BOTH = 'null'
export const DELIVERIES = 1

/** Delivered quantity and amount of a contract line, and the remainder after that. Returns have negative figures. */
export interface Delivered {
  recordUnit: number
  /** Null if the user may not see amounts. */
  recordAmount: number | null
  recordUndeliverUnit: number
  recordUndeliverAmount: number | null
}

export interface DeliveryLine extends GoodsRecord, Delivered {
  recordId?: number
  deliverId?: number
  /** The contract line. */
  detailId: number
}

export interface Delivery extends Approvable {
  deliverId: number
  /** For returns: the delivery that is returned. */
  referDeliverId?: number
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAmount: number | null
  relatedName: string
  projectId: number | ''
  projectName: string
  whId: number | ''
  whName: string
  oparateTime: string
  status: DeliveryStatus
  userId: number
  /** The salesperson. */
  suserId: number
  realName: string
  note: string
  rejectReason: string
  fjList: Attachment[]
  records: DeliveryLine[]
  /** Basis for the stock on hand: `WAREHOUSE_STOCK` or `PROJECT_STOCK`. */
  selectCount: string
}

export const WAREHOUSE_STOCK = '仓库库存'
export const PROJECT_STOCK = '项目库存'

export interface DeliveryRow
  extends Pick<
    Delivery,
    | 'deliverId' | 'referDeliverId' | 'status' | 'relatedName' | 'oparateTime' | 'sellsOrderNo' | 'realName' | 'userId'
    | 'projectName' | 'sellsOrderAmount'
  > {
  verifierUserId: number | null
  verifierUserName: string
}

/** A month of a service that is charged by use or by time. */
export interface MonthRecord extends Delivered {
  recordId: number
  deliverId: number
  status: MonthStatus
  /** The first day of the month. */
  oparateTime: string
  bz: string
  rejectReason: string
  fjList: Attachment[]
}

export interface MonthRow extends MonthRecord {
  oparateTimeStr: string
  relatedName: string
  serviceName: string
  sellsOrderNo: string
  realName: string
}

/** A service with its monthly records, of which the requested one is the first. */
export interface Service {
  deliverId: number
  suserId: number
  realName: string
  relatedName: string
  sellsOrderNo: string
  serviceName: string
  serviceValuation: string
  projectName: string
  /** Quantity and amount in the contract. */
  totalUnit: number
  totalAmount: number | null
  fjList: Attachment[]
  records: MonthRecord[]
}

/** A contract that is not fully delivered. */
export interface OpenContract {
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAbstract: string
  projectId: number | ''
  projectName: string
  relatedName: string
  realName: string
  undeliverAmount: number | null
  status: DeliveryStatus
  /** 1: delivered automatically by its settlement, 2: delivered by hand. */
  autoDeliver: number
  referDeliverId?: number
  deliverId?: number
}
