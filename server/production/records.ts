import {
  BOOKED, BOOKING_WAITING, CANCELLED, FINISHING, inProduction, type BillStatus, type BookingStatus, type ExecuteType,
  type OrderStatus, type ProcedureKind, type ProcessingType, type ShareType, type StepStatus, type WageUnit, type WorkProcedure,
} from '../../src/production/records'
import { cents, sum, table, type Attachment, type Company } from '../core'
import { onHand, stockOf } from '../goods'
import { products } from '../masterdata'

type Kept<Row> = Omit<Row, 'principalName' | 'deptName'>

export type Procedure = Kept<WorkProcedure> & { deptId?: number; price: number; quantity: number; userId: number }

/** A step of a bill or an order. It is a copy: whatever becomes of its procedure, it stays. */
export type Step = Omit<Procedure, 'status' | 'attachs' | 'userId'> & { sequence: number; executeType: ExecuteType }

export type OrderStep = Step & { pmanId: number; startTime: string; endTime: string; status: StepStatus }

/** What a bill says of its product. */
export interface BillContent {
  serviceId: number
  responsibleId: number
  detailList: { serviceId: number; dosage: number; detailRemark: string }[]
  procedureList: Step[]
  inactive: boolean
}

export interface Bill extends BillContent {
  billId: number
  billNo: string
  serviceName: string
  billStatus: BillStatus
  userId: number
  createTime: string
  updateTime: string
  /** What was approved last, and when. It counts while a change waits, and after its refusal. */
  inForce?: BillContent & { since: string }
}

/** What the editor of an order writes. */
export interface OrderContent {
  processNo: string
  processingType: ProcessingType
  processSummary: string
  projectId?: number
  serviceId: number
  plannedQuantity: number
  remarks: string
  attachments: Attachment[]
  executeType: ExecuteType
  procedureList: OrderStep[]
}

export interface Order extends OrderContent {
  processId: number
  status: OrderStatus
  processTime: string
  createUser: number
  actualQuantity: number
  /** When it was last finished; it stays after a rework. */
  completeTime: string
  /** The line of the sales contract that it is made for. */
  detailId?: number
  /** The order as it is made while a change of it waits for approval. */
  inForce?: OrderContent
}

/** Work on a step, as the step was then. */
export interface Booking {
  orderId: number
  proceNo: string
  processId: number
  pmanId: number
  proceId: number
  proceName: string
  deptId?: number
  principalType: ProcedureKind
  /** Who has done it: an employee or, of another type, a partner. */
  principalId: number
  quantity: number
  startTime: string
  endTime: string
  userTime: number
  price: number
  billingType: WageUnit
  salary: number
  remark: string
  fjList: Attachment[]
  status: BookingStatus
  reporterId: number
  createTime: string
}

/** Costs that no document of an order names, as power and machines. */
interface Overhead {
  overheadId: number
  typeName: string
  shareType: ShareType
  shareUnit: number
}

export const overheads = table<Overhead, 'overheadId'>('overheadId')
export const procedures = table<Procedure, 'proceId'>('proceId')
export const bills = table<Bill, 'billId'>('billId')
export const orders = table<Order, 'processId'>('processId')
export const bookings = table<Booking, 'orderId'>('orderId')

/** What a product is made of at present, and by which steps: its bill that was approved last. */
export function billInForce(company: Company, serviceId: unknown): Bill['inForce'] {
  const all = bills.of(company).flatMap(({ inForce }) =>
    inForce?.serviceId === Number(serviceId) && !inForce.inactive ? [inForce] : [])
  return all.sort((a, b) => b.since.localeCompare(a.since))[0]
}

/** The materials of a product, as contracts buy them. */
export const partsOf = (company: Company, serviceId: unknown) =>
  (billInForce(company, serviceId)?.detailList ?? []).map(({ serviceId: part, dosage }) => {
    const { fieldIds: _fields, ...product } = products.get(company, part)
    return { ...product, dosage, ...stockOf(company, { serviceId: part }) }
  })

const isBeingMade = ({ status, inForce }: Order) => inProduction(status) || status === FINISHING || !!inForce

/** How much of a product will come out of production. */
export const beingMade = (company: Company, serviceId: number, made = orders.of(company)) =>
  sum(made.filter((order) => order.serviceId === serviceId && isBeingMade(order)),
    ({ plannedQuantity, actualQuantity }) => Math.max(plannedQuantity - actualQuantity, 0))

interface Need {
  detailId: number
  serviceId: number
  quantity: number
}

/** What production has done for a line of a sales contract, itself or through its project, and what is still to be made. */
export function madeFor(company: Company, { detailId, serviceId, quantity }: Need, projectId?: number) {
  const own = orders.of(company).filter((order) =>
    order.status !== CANCELLED && order.serviceId === serviceId &&
    (order.detailId === detailId || (!!projectId && order.projectId === projectId)))
  const inProQuantity = beingMade(company, serviceId, own)
  const compQuantity = sum(own, ({ actualQuantity }) => actualQuantity)
  return {
    processQuantity: Math.max(cents(quantity - inProQuantity - compQuantity), 0),
    processInQuantity: beingMade(company, serviceId),
    inProQuantity,
    compQuantity,
    proInvenQuantity: projectId ? onHand(company, { serviceId, projectId }) : 0,
    totalInvenQuantity: onHand(company, { serviceId }),
  }
}

/** Pieces and hours that were booked on a step of an order: still in approval, and approved. */
export function doneOf(company: Company, pmanId: number) {
  const own = bookings.of(company).filter((booking) => booking.pmanId === pmanId)
  const total = (status: BookingStatus, field: 'quantity' | 'userTime') =>
    sum(own.filter((booking) => booking.status === status), (booking) => booking[field])
  return {
    inQuantity: total(BOOKING_WAITING, 'quantity'), inUseTime: total(BOOKING_WAITING, 'userTime'),
    endQuantity: total(BOOKED, 'quantity'), endUseTime: total(BOOKED, 'userTime'),
  }
}

/** What the work on an order has cost. */
export const wagesOf = (company: Company, processId: number) =>
  sum(bookings.of(company).filter((one) => one.processId === processId && one.status === BOOKED), ({ salary }) => salary)
