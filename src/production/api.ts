import { chosen, pages, type Source } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type {
  BillOfMaterials, BillRow, BookingRow, JobBooking, PendingLine, ProcessingOrder, ProcessingOrderRow, WageTotal, WorkProcedure,
} from './records'

const quiet = { quiet: true }

/** Asks only by what the user has chosen. */
const byChosen = <Row>(source: Source<Row>): Source<Row> => (query) => source(chosen(query))

export const procedures = pages<WorkProcedure>('/api/sys/procedure/list')
export const readProcedure = (proceId: unknown) =>
  call<WorkProcedure>('/api/sys/procedure/detail', { proceId: Number(proceId) }, quiet)

export const bills = pages<BillRow>('/api/whMaterialsAll/list')
/** `billStatus` 0 reads the bill in force, 2 the one that waits for approval. */
export const readBill = (billId: unknown, billStatus: unknown) =>
  call<BillOfMaterials>('/api/whMaterialsAll/one', { billId, billStatus }, quiet)

const allOrders = pages<ProcessingOrderRow>('/api/sys/whManufactureAll/list')
export const orders = byChosen(allOrders)
/** With the keys that a list of orders always sends. */
export const ordersListed = byChosen((query) => allOrders({ status: '', projectId: '', onceWork: '', ...query }))
export const readOrder = (processId: unknown) =>
  call<ProcessingOrder>('/api/sys/whManufactureAll/detail', { processId }, quiet)

/** Steps of orders that are not all booked yet. */
export const pendingLines = byChosen(pages<PendingLine>('/api/work/getWaitWorkOrder'))
export const readPendingLine = (processId: unknown, pmanId: unknown) =>
  call<PendingLine>('/api/work/selectByWaitWorkOrder', { pmanId, processId }, quiet)

export const bookings = byChosen(pages<BookingRow>('/api/work/getWorkOrderList'))
export const readBooking = (orderId: unknown) =>
  call<JobBooking>('/api/work/getWorkOrderInfo', { orderId: Number(orderId) }, quiet)

export const wageTotals = pages<WageTotal>('/api/work/getWorkOrderTotalMobile')
