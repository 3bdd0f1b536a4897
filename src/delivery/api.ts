import { pages, type Query, type Source } from '@/components/list/pagedList'
import { askRows, call, listOf, recordOf, type Envelope } from '@/shell/http'
import type { Delivery, DeliveryLine, DeliveryRow, MonthRow, OpenContract, Service } from './records'

const quiet = { quiet: true }

const LATEST_FIRST = { cpfwSeq: 1, ddhSeq: 1, khSeq: 1, qjSeq: 1, xsySeq: 1, cjsj: 2, realName: null, relatedName: null }

const FOUND = '/api/rs/getDeliverByAnyField'
const inOneRow = pages<DeliveryRow>(FOUND)
const byMonth = pages<MonthRow>(FOUND)
const open = pages<OpenContract>('/api/rs/getUnDeliverByAnyField')

/** Deliveries and returns, one row each. */
export const deliveries: Source<DeliveryRow> = (query: Query) => inOneRow({ ...LATEST_FIRST, orgId: null, ...query })
/** Services, one row for each month. */
export const monthRecords: Source<MonthRow> = (query: Query) => byMonth({ ...LATEST_FIRST, orgId: 1, ...query })
export const openContracts: Source<OpenContract> = (query: Query) => open({ ...LATEST_FIRST, orgId: null, ...query })

export async function readDelivery(deliverId: unknown): Promise<Envelope<Delivery>> {
  const answer = await call<Delivery>('/api/rs/getDeliverOne', { deliverId }, quiet)
  const stored = answer.status === 200 && recordOf<Delivery>(answer.data)
  return stored ? { ...answer, data: { ...stored, records: listOf(stored.records) } } : answer
}

/** Loads the open lines of a contract. */
export const openLines = (sellsOrderId: unknown) =>
  call<DeliveryLine[]>('/api/rs/getDeliverSellsOrderDetails', { sellsOrderId }, quiet)

/** Loads the lines of a delivery that can be returned. If there are none, the server responds with the reason as an error. */
export const returnableLines = ({ sellsOrderId, deliverId }: Pick<Delivery, 'sellsOrderId' | 'deliverId'>) =>
  call<DeliveryLine[]>('/api/rs/getReverseDeliverOrderDetails', { sellsOrderId, deliverId }, quiet)

/** Loads the stock on hand in a warehouse, by product id: of the project or, with -1, of the whole warehouse. */
export async function onHand(serviceIdList: number[], whId: unknown, projectId: unknown) {
  const rows = await askRows<{ serviceId: number | string; quantity: number }>(
    '/api/wareHouse/whInventoryDetail/getServiceStorage', { serviceIdList, whId, projectId }, quiet,
  )
  return rows && new Map(rows.map(({ serviceId, quantity }) => [Number(serviceId), { whNum: quantity }]))
}

/** Loads a service that is reported monthly. The requested month is the first of its records. */
export const readService = (deliverId: unknown, month?: string) =>
  call<Service>('/api/rs/getDeliverOne', { deliverId, oparateTime: month ?? '' }, quiet)
