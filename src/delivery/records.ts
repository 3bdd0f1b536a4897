import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { GoodsRecord } from '@/kits/goods/records'
import type { Statuses } from '@/shell/status'

export enum DeliveryStatus {
  DRAFT = 1,
  /** Approved: somebody has to confirm that the goods were handed over. */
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

/** A month of a service has no approval: whoever carries it out reports it, and somebody confirms that. */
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

/** How a product is charged, with what a filter calls any of them. */
export const valuations = (any: string) =>
  [{ label: any, value: '' }, ...['按消耗', '按租期', '按发货'].map((value) => ({ label: value, value }))]

/** Which deliveries a list shows. */
export const BOTH = 'null'
export const DELIVERIES = 1

/** How much of a line of the contract is handed over, and how much is left after that. What goes back is below 0. */
export interface Delivered {
  recordUnit: number
  /** Amounts are told to those who may see them. */
  recordAmount: number | null
  recordUndeliverUnit: number
  recordUndeliverAmount: number | null
}

/** One line of a delivery. */
export interface DeliveryLine extends GoodsRecord, Delivered {
  recordId?: number
  deliverId?: number
  /** The line of the contract. */
  detailId: number
}

export interface Delivery extends Approvable {
  deliverId: number
  /** What comes back names the delivery by which it went out. */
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
  /** Whose stock counts: that of the warehouse, or only that of the project. */
  selectCount: string
}

export const WAREHOUSE_STOCK = '仓库库存'
export const PROJECT_STOCK = '项目库存'

/** A delivery in a list. */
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

/** Such a month in a list. */
export interface MonthRow extends MonthRecord {
  oparateTimeStr: string
  relatedName: string
  serviceName: string
  sellsOrderNo: string
  realName: string
}

/** The service itself, with its months. The month that was asked for stands first. */
export interface Service {
  deliverId: number
  suserId: number
  realName: string
  relatedName: string
  sellsOrderNo: string
  serviceName: string
  serviceValuation: string
  projectName: string
  /** As the contract has it. */
  totalUnit: number
  totalAmount: number | null
  fjList: Attachment[]
  records: MonthRecord[]
}

/** A contract with something left to hand over. */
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
  /** 1: settling delivers it, 2: it is delivered by hand. */
  autoDeliver: number
  referDeliverId?: number
  deliverId?: number
}
