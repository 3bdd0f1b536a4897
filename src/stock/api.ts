import { pages, type Query, type Source } from '@/components/list/pagedList'
import { PATH } from '@/kits/goods/directionTable'
import { onBothSides } from '@/kits/goods/onHand'
import { ask, call } from '@/shell/http'
import type { AwaitingContract, StockDocument, StockRow } from './records'

const allDocuments = pages<StockRow>(`${PATH}/list`)
/** What is not chosen is not sent. */
export const stockDocuments: Source<StockRow> = ({ type, keyword, beginTime, endTime, ...query }: Query) =>
  allDocuments({
    ...query, type: type || undefined, keyword: keyword || undefined,
    beginTime: beginTime || undefined, endTime: endTime || undefined,
  })

const allAwaiting = pages<AwaitingContract>(`${PATH}/unList`)
export const awaitingContracts: Source<AwaitingContract> = ({ keyword, ...query }: Query) =>
  allAwaiting({ ...query, keyword: keyword || undefined })

/** With `changePrice` changes of cost tell the price before, as their editor wants it. */
export const readDocument = (id: unknown, changePrice?: true) =>
  call<StockDocument>(`${PATH}/getOne`, { id, changePrice }, { quiet: true })

/** What a product of a purchase contract goes back at, sealed by the server. */
export const returnPrice = (sellsOrderId: unknown, serviceId: number) =>
  ask<{ storagePriceToken?: string }>(`${PATH}/getStoragePrice`, { sellsOrderId, serviceId })

/** On hand in a warehouse, of one project or of all, as lines show it. */
export async function onHandIn(serviceIds: number[], whId: unknown, projectId: unknown) {
  const project = projectId || '-1'
  const found = await onBothSides(serviceIds, { inWh: whId, outWh: whId, inProject: project, outProject: project })
  return found && new Map(serviceIds.map(Number).map((id) => [id, { whStock: found.get(id)?.outStock ?? 0 }]))
}
