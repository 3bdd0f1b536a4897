import { pages, type Query, type Source } from '@/components/list/pagedList'
import { PATH } from '@/kits/goods/directionTable'
import { onBothSides } from '@/kits/goods/onHand'
import { ask, call } from '@/shell/http'
import type { AwaitingContract, StockDocument, StockRow } from './records'

const allDocuments = pages<StockRow>(`${PATH}/list`)
/** Leaves filters without a value out of the request. */
export const stockDocuments: Source<StockRow> = ({ type, keyword, beginTime, endTime, ...query }: Query) =>
  allDocuments({
    ...query, type: type || undefined, keyword: keyword || undefined,
    beginTime: beginTime || undefined, endTime: endTime || undefined,
  })

const allAwaiting = pages<AwaitingContract>(`${PATH}/unList`)
export const awaitingContracts: Source<AwaitingContract> = ({ keyword, ...query }: Query) =>
  allAwaiting({ ...query, keyword: keyword || undefined })

/** With `changePrice`, the lines of a cost adjustment have the price before the adjustment, which the editor needs. */
export const readDocument = (id: unknown, changePrice?: true) =>
  call<StockDocument>(`${PATH}/getOne`, { id, changePrice }, { quiet: true })

/** Loads the price token for returning a product of a purchase contract to the supplier. */
export const returnPrice = (sellsOrderId: unknown, serviceId: number) =>
  ask<{ storagePriceToken?: string }>(`${PATH}/getStoragePrice`, { sellsOrderId, serviceId })

/** Loads the stock on hand in a warehouse, by product id: of the project or, without one, of the whole warehouse. */
export async function onHandIn(serviceIds: number[], whId: unknown, projectId: unknown) {
  const project = projectId || '-1'
  const found = await onBothSides(serviceIds, { inWh: whId, outWh: whId, inProject: project, outProject: project })
  return found && new Map(serviceIds.map(Number).map((id) => [id, { whStock: found.get(id)?.outStock ?? 0 }]))
}
