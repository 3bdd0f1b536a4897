import {
  BOOKED, BOOKING_WAITING, CANCELLED, FINISHING, inProduction, type BillStatus, type BookingStatus, type ExecuteType,
  type OrderStatus, type ProcedureKind, type ProcessingType, type ShareType, type StepStatus, type WageUnit, type WorkProcedure,
} from '../../src/production/records'
import { cents, sum, table, type Attachment, type Company } from '../core'
import { onHand, stockOf } from '../goods'
import { products } from '../masterdata'

type Kept<Row> = Omit<Row, 'principalName' | 'deptName'>

export type Procedure = Kept<WorkProcedure> & { deptId?: number; price: number; quantity: number; userId: number }

/** A step of a bill or an order. It is a copy, so changes of its procedure do not affect it. */
export type Step = Omit<Procedure, 'status' | 'attachs' | 'userId'> & { sequence: number; executeType: ExecuteType }

export type OrderStep = Step & { pmanId: number; startTime: string; endTime: string; status: StepStatus }

/** The fields of a bill that need approval. */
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
  /** The last approved content. It stays in force while a change waits for approval, and after its rejection. */
  inForce?: BillContent & { since: string }
}

/** The fields of an order that users edit. */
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
  /** The time of the last completion; kept after a rework. */
  completeTime: string
  /** The sales contract line for which the goods are made. */
  detailId?: number
  /** The approved content, while a change of it waits for approval. */
  inForce?: OrderContent
}

/** A job booking: work on a step, with a copy of the step's fields. */
export interface Booking {
  orderId: number
  proceNo: string
  processId: number
  pmanId: number
  proceId: number
  proceName: string
  deptId?: number
  principalType: ProcedureKind
  /** The employee or partner who did the work, depending on `principalType`. */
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

/** Costs that are not recorded for each order, such as power and machines. */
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

/** The current materials and steps of a product: the content of its bill that was approved last. */
export function billInForce(company: Company, serviceId: unknown): Bill['inForce'] {
  const all = bills.of(company).flatMap(({ inForce }) =>
    inForce?.serviceId === Number(serviceId) && !inForce.inactive ? [inForce] : [])
  return all.sort((a, b) => b.since.localeCompare(a.since))[0]
}

/** The materials of a product, with quantities and stock figures for contract lines. */
export const partsOf = (company: Company, serviceId: unknown) =>
  (billInForce(company, serviceId)?.detailList ?? []).map(({ serviceId: part, dosage }) => {
    const { fieldIds: _fields, ...product } = products.get(company, part)
    return { ...product, dosage, ...stockOf(company, { serviceId: part }) }
  })

const isBeingMade = ({ status, inForce }: Order) => inProduction(status) || status === FINISHING || !!inForce

/** The quantity of a product that is still in production. */
export const beingMade = (company: Company, serviceId: number, made = orders.of(company)) =>
  sum(made.filter((order) => order.serviceId === serviceId && isBeingMade(order)),
    ({ plannedQuantity, actualQuantity }) => Math.max(plannedQuantity - actualQuantity, 0))

interface Need {
  detailId: number
  serviceId: number
  quantity: number
}

/** Production figures for a sales contract line. Includes orders for the project of the contract. */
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

/** The quantities and hours that are booked on a step: in approval (`in…`) and approved (`end…`). */
export function doneOf(company: Company, pmanId: number) {
  const own = bookings.of(company).filter((booking) => booking.pmanId === pmanId)
  const total = (status: BookingStatus, field: 'quantity' | 'userTime') =>
    sum(own.filter((booking) => booking.status === status), (booking) => booking[field])
  return {
    inQuantity: total(BOOKING_WAITING, 'quantity'), inUseTime: total(BOOKING_WAITING, 'userTime'),
    endQuantity: total(BOOKED, 'quantity'), endUseTime: total(BOOKED, 'userTime'),
  }
}

/** The approved wages for an order. */
export const wagesOf = (company: Company, processId: number) =>
  sum(bookings.of(company).filter((one) => one.processId === processId && one.status === BOOKED), ({ salary }) => salary)
