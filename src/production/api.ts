import { chosen, pages, type Source } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type {
  BillOfMaterials, BillRow, BookingRow, JobBooking, PendingLine, ProcessingOrder, ProcessingOrderRow, WageTotal, WorkProcedure,
} from './records'

const quiet = { quiet: true }

/** Leaves filters without a value out of the request. */
const byChosen = <Row>(source: Source<Row>): Source<Row> => (query) => source(chosen(query))

export const procedures = pages<WorkProcedure>('/api/sys/procedure/list')
export const readProcedure = (proceId: unknown) =>
  call<WorkProcedure>('/api/sys/procedure/detail', { proceId: Number(proceId) }, quiet)

export const bills = pages<BillRow>('/api/whMaterialsAll/list')
/** While a change of the bill awaits approval, `billStatus` 0 returns the content in force, and 2 the change. */
export const readBill = (billId: unknown, billStatus: unknown) =>
  call<BillOfMaterials>('/api/whMaterialsAll/one', { billId, billStatus }, quiet)

const allOrders = pages<ProcessingOrderRow>('/api/sys/whManufactureAll/list')
export const orders = byChosen(allOrders)
/** For the order list, which always sends these filters, even without a value. */
export const ordersListed = byChosen((query) => allOrders({ status: '', projectId: '', onceWork: '', ...query }))
export const readOrder = (processId: unknown) =>
  call<ProcessingOrder>('/api/sys/whManufactureAll/detail', { processId }, quiet)

/** Steps of orders with pieces left to book. */
export const pendingLines = byChosen(pages<PendingLine>('/api/work/getWaitWorkOrder'))
export const readPendingLine = (processId: unknown, pmanId: unknown) =>
  call<PendingLine>('/api/work/selectByWaitWorkOrder', { pmanId, processId }, quiet)

export const bookings = byChosen(pages<BookingRow>('/api/work/getWorkOrderList'))
export const readBooking = (orderId: unknown) =>
  call<JobBooking>('/api/work/getWorkOrderInfo', { orderId: Number(orderId) }, quiet)

export const wageTotals = pages<WageTotal>('/api/work/getWorkOrderTotalMobile')
