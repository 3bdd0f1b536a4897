import dayjs from 'dayjs'
import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { Direction, GoodsRecord } from '@/kits/goods/records'
import type { SpendingRecord } from '@/kits/spending/records'
import type { NamedProduct } from '@/masterdata/records'
import type { StockKind } from '@/shell/stockKind'
import type { Statuses } from '@/shell/status'
import type { StockStatus } from '@/stock/records'
import { product, round, type Num } from '../components/decimal'
import { editedIn } from '../components/document/conflicts'

type Id = number | string

/** Picker items for a table of codes and texts. */
export const itemsOf = (texts: Record<number, string>) =>
  Object.entries(texts).map(([value, text]) => ({ value: Number(value), text }))

/** Employees are responsible for in-house procedures, partners for outsourced ones. */
export enum ProcedureKind {
  IN_HOUSE = 1,
  OUTSOURCED = 2,
}
export const { IN_HOUSE, OUTSOURCED } = ProcedureKind
export const procedureKinds: Record<number, string> = { [IN_HOUSE]: '内部工序', [OUTSOURCED]: '委外工序' }

export enum WageUnit {
  BY_TIME = 1,
  BY_PIECE = 2,
}
export const { BY_TIME, BY_PIECE } = WageUnit
export const billingTypes: Record<number, string> = { [BY_TIME]: '计时', [BY_PIECE]: '计件' }
export const wageUnits: Record<number, string> = { [BY_TIME]: '元/小时', [BY_PIECE]: '元/个' }

export const wageFor = ({ billingType, price }: { billingType: WageUnit; price: Num }, pieces: Num, hours: Num) =>
  round(product(price, Number(billingType) === BY_TIME ? hours : pieces))

/** Rounded down to one decimal: 9:00 to 10:59 is 1.9 hours. */
export const hoursBetween = (start: string, end: string) => Math.floor(dayjs(end).diff(start, 'minute') / 6) / 10

export enum ExecuteType {
  SERIAL = 1,
  PARALLEL = 2,
}
export const { SERIAL, PARALLEL } = ExecuteType
export const executeTypes: Record<number, string> = { [SERIAL]: '串行', [PARALLEL]: '并行' }

/** Validates wages and material quantities: no sign, and at most six decimals, or two if the value is below 1. */
export const isPrice = (value: unknown) => /^(\d+|0\.\d{1,2}|[1-9]\d*\.\d{1,6})$/.test(String(value ?? ''))

/** Common fields of procedures and of the steps of bills and orders. */
interface Work {
  proceId: number
  proceNo: string
  proceName: string
  proceType: ProcedureKind
  principalType: ProcedureKind
  /** Ids of the persons responsible: one or more employees, or one partner. */
  responseIdList: number[]
  principalName: string
  /** The workshop. */
  deptId?: number | ''
  deptName: string
  billingType: WageUnit
  /** Wage per hour or per piece. */
  price: number | string
  /** Planned hours. */
  quantity: number | string
  remark: string
  /** Address of the drawing. */
  imgUrl: string
}

/** A procedure from the company's master data. Steps of bills and orders start as copies of one. */
export interface WorkProcedure extends Work {
  status: ProcedureStatus
  attachs: Attachment[]
}

export enum ProcedureStatus {
  INVALID = 0,
  VALID = 1,
}
export const { INVALID, VALID } = ProcedureStatus
export const procedureStatuses: Statuses<ProcedureStatus> = {
  [VALID]: { status: '有效', meaning: 'stopped' },
  [INVALID]: { status: '失效', meaning: 'refused' },
}

/** A step of a bill of materials or an order. */
export interface ProcedureLine extends Work {
  /** Position in the sequence of steps. Several steps may have the same one. */
  sequence: number
  executeType: ExecuteType
  /** The ids of the persons responsible, joined by commas. */
  principal: string
}

export enum StepStatus {
  NOT_BEGUN = 1,
  UNDER_WAY = 2,
  ENDED = 3,
}
export const { NOT_BEGUN, UNDER_WAY, ENDED } = StepStatus
export const lineStatuses: Statuses<StepStatus> = {
  [NOT_BEGUN]: { status: '未执行', meaning: 'stopped' },
  [UNDER_WAY]: { status: '执行中', meaning: 'running' },
  [ENDED]: { status: '已结束', meaning: 'done' },
}

/** A step of an order, on which work is booked. */
export interface OrderProcedure extends ProcedureLine {
  /** Missing until the order is stored. */
  pmanId?: number
  startTime: string
  endTime: string
  status: StepStatus
  /** Booked pieces and hours: `in…` awaiting approval, `end…` approved. */
  inQuantity: number
  inUseTime: number
  endQuantity: number
  endUseTime: number
  /** Booked and planned quantity, as text: "3/10". */
  compareName: string
}

export const editedStep = editedIn<OrderProcedure>([
  'proceId', 'sequence', 'proceType', 'responseIdList', 'deptId', 'billingType', 'price', 'quantity', 'remark', 'startTime',
  'endTime',
], {}, 'pmanId')

export enum ProcessingType {
  OWN_WORK = 1,
  CUSTOMER_MATERIAL = 2,
  OUTSIDE_WORK = 3,
}
export const { OWN_WORK, CUSTOMER_MATERIAL, OUTSIDE_WORK } = ProcessingType
export const processingTypes: Record<number, string> = {
  [OWN_WORK]: '内部加工单', [CUSTOMER_MATERIAL]: '来料加工单', [OUTSIDE_WORK]: '委外加工单',
}

/**
 * Production continues after a change or the completion of an order was rejected (SENT_BACK), and after the finished goods
 * were taken out for rework (REWORKED). A rejected new order (REFUSED) can be changed or deleted like a draft.
 */
export enum OrderStatus {
  DRAFT = -1,
  WAITING = 0,
  PRODUCING = 1,
  FINISHING = 2,
  FINISHED = 3,
  SENT_BACK = 4,
  REWORKING = 5,
  REWORKED = 6,
  REFUSED = 7,
  CANCELLED = 99,
}
export const {
  DRAFT, WAITING, PRODUCING, FINISHING, FINISHED, SENT_BACK, REWORKING, REWORKED, REFUSED, CANCELLED,
} = OrderStatus
export const orderStatuses: Statuses<OrderStatus> = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [WAITING]: { status: '审批中', meaning: 'waiting' },
  [PRODUCING]: { status: '生产中', meaning: 'running' },
  [FINISHING]: { status: '待完工', meaning: 'running' },
  [FINISHED]: { status: '已完工', meaning: 'done' },
  [SENT_BACK]: { status: '已驳回', meaning: 'refused' },
  [REWORKING]: { status: '待返工', meaning: 'running' },
  [REWORKED]: { status: '已返工', meaning: 'running' },
  [REFUSED]: { status: '已驳回', meaning: 'refused' },
  [CANCELLED]: { status: '已取消', meaning: 'stopped' },
}
/** The status allows taking material, booking work and recording costs. */
export const inProduction = (status?: OrderStatus) =>
  status === PRODUCING || status === SENT_BACK || status === REWORKED
/** The status allows changing all fields, and deleting the order. */
export const isOpen = (status?: OrderStatus) => status === DRAFT || status === REFUSED

/** Codes of the operations that move the finished goods of an order: into a warehouse, or out again for rework. */
export const [FINISH, REWORK] = [3, 4]
export const REWORK_HINT = '返工后加工单会回到生产中状态，请与仓库人员交接出库，并等待仓库人员确认。确定返工吗？'

/** Material that an order has taken and not returned, summed over its stock documents. */
export interface StockMaterial extends GoodsRecord {
  quantity: number
  price: number
  amount: number
}

/** A stock document of an order. */
export interface GoodsMovement {
  id: number
  inventoryNo: string
  direction: Direction
  type: StockKind
  status: StockStatus
  sumAmount: number
  createTime: string
  typeName: string
  whName: string
  createUser: string
  quantity: number
}

/** Basis for allocating overhead costs to orders: hours, pieces or material cost. */
export enum ShareType {
  BY_HOURS = 1,
  BY_PIECES = 2,
  BY_MATERIAL = 3,
}
export const { BY_HOURS, BY_PIECES, BY_MATERIAL } = ShareType

/** The share of an overhead cost that is allocated to an order. */
export interface OverheadShare {
  typeName: string
  shareType: ShareType
  shareTypeName: string
  shareUnit: number
  quantiy: number
  amount: number | null
}

/** Units of the allocation rate and its base. */
export const shareUnits: Record<number, { rate: string; base: string }> = {
  [BY_HOURS]: { rate: '元/小时', base: '小时' }, [BY_PIECES]: { rate: '元/件', base: '件' }, [BY_MATERIAL]: { rate: '元', base: '元' },
}

/** An order to make a quantity of one product. */
export interface ProcessingOrder extends NamedProduct, Approvable {
  processId: number
  processNo: string
  processingType: ProcessingType
  processSummary: string
  projectId?: number
  projectName: string
  /** 1: the product is stocked by attributes, such as batches or serial numbers. */
  openAttri: number
  plannedQuantity: number
  actualQuantity: number
  remarks: string
  attachments: Attachment[]
  executeType: ExecuteType
  procedureList: OrderProcedure[]
  status: OrderStatus
  processTime: string
  completeTime: string
  createUser: number
  createUserName: string
  /** Costs: material, expenses, wages, total, and total per piece. */
  materialCosts: number
  costOfCost: number
  personCost: number
  sumCost: number
  unitCost: number
  whCost: OverheadShare[]
  recordList: SpendingRecord[]
  pickingList: StockMaterial[]
  detailList: GoodsMovement[]
  /** The documents of `detailList` that belong to finishing and rework. */
  detailWorkList: GoodsMovement[]
}

export interface ProcessingOrderRow extends Omit<ProcessingOrder,
  'procedureList' | 'attachments' | 'whCost' | 'recordList' | 'pickingList' | 'detailList' | 'detailWorkList'> {
  /** The current step. */
  procdureVO: OrderProcedure | null
  verifierUserId: Id | null
  verifierUserName: string
}

export enum BillStatus {
  BILL_VALID = 0,
  BILL_INVALID = 1,
  BILL_WAITING = 2,
  BILL_REFUSED = 3,
  BILL_DRAFT = 8,
}
export const { BILL_VALID, BILL_INVALID, BILL_WAITING, BILL_REFUSED, BILL_DRAFT } = BillStatus
export const billStatuses: Statuses<BillStatus> = {
  [BILL_DRAFT]: { status: '待提交', meaning: 'waiting' },
  [BILL_WAITING]: { status: '待审批', meaning: 'waiting' },
  [BILL_REFUSED]: { status: '已驳回', meaning: 'refused' },
  [BILL_VALID]: { status: '已通过', meaning: 'done' },
  [BILL_INVALID]: { status: '已失效', meaning: 'stopped' },
}

/** A line of a bill of materials; `dosage` is the quantity for one piece of the product. */
export interface MaterialLine extends NamedProduct {
  typeName: string
  dosage: number | string
  detailRemark: string
}

export const editedMaterial = editedIn<MaterialLine>(['serviceId', 'dosage', 'detailRemark'], {}, 'serviceId')

export interface BillOfMaterials extends NamedProduct, Approvable {
  billId: number
  billNo: string
  billStatus: BillStatus
  typeName: string
  responsibleId: number
  responsibleName: string
  createTime: string
  updateTime: string
  remark: string
  attachments: Attachment[]
  detailVOList: MaterialLine[]
  procedureList: ProcedureLine[]
}

export interface BillRow extends Pick<BillOfMaterials,
  'billId' | 'billNo' | 'billStatus' | 'serviceName' | 'serviceNo' | 'specification' | 'serviceUnit'> {
  /** Number of materials, and number of steps. */
  goodNum: number
  gxNum: number
  verifierUserId: Id | null
  wfvtId: Id | null
}

export enum BookingStatus {
  BOOKING_DRAFT = 1,
  BOOKING_REFUSED = 2,
  BOOKING_WAITING = 3,
  BOOKED = 4,
  BOOKING_CANCELLED = 99,
}
export const { BOOKING_DRAFT, BOOKING_REFUSED, BOOKING_WAITING, BOOKED, BOOKING_CANCELLED } = BookingStatus
export const bookingStatuses: Statuses<BookingStatus> = {
  [BOOKING_DRAFT]: { status: '待提交', meaning: 'waiting' },
  [BOOKING_REFUSED]: { status: '已驳回', meaning: 'refused' },
  [BOOKING_WAITING]: { status: '审批中', meaning: 'waiting' },
  [BOOKED]: { status: '已审批', meaning: 'done' },
  [BOOKING_CANCELLED]: { status: '已删除', meaning: 'stopped' },
}

/** Work that was done on a step of an order, and its wage. */
export interface JobBooking extends Approvable {
  orderId: number
  /** Number of the booking, not of the procedure. */
  proceNo: string
  processId: number
  processNo: string
  processSummary: string
  projectName: string
  pmanId: number
  proceId: number
  proceName: string
  proceType: ProcedureKind
  imgUrl: string
  deptName: string
  principalType: ProcedureKind
  principal: Id
  principalName: string
  quantity: number
  startTime: string
  endTime: string
  /** Hours worked. */
  userTime: number
  price: number
  billingType: WageUnit
  /** Same as `billingType`: the detail request returns it under this name. */
  billType: WageUnit
  salary: number
  remark: string
  fjList: Attachment[]
  status: BookingStatus
  reporter: string
  reporterId: number
  createTime: string
}

export interface BookingRow extends JobBooking {
  createUser: number
  verifierUserId: Id | null
  verifierUserName: string
  wfvtId: Id | null
  procedureStatus: StepStatus
}

/** A step of an order with pieces left to book. */
export interface PendingLine extends OrderProcedure {
  processId: number
  processNo: string
  /** Number of pieces left to book. */
  workQuantity: number
}

/** Total wages of a person, workshop, project, product or procedure. */
export interface WageTotal {
  hsId: number
  hsName: string
  /** For persons: employee or partner. */
  rowsType?: PartyKind
  proceId?: number
  proceName?: string
  /** Hourly wages, piecework wages, and their sum. */
  jsSalary: number
  jjSalary: number
  salary: number
  rateText: string
}
