import { chosen, pages, type Query, type Source } from '@/components/list/pagedList'
import { ask, call, listOf } from '@/shell/http'
import type { StockTransfer, TransferRow } from './records'

/** Where the operations of transfers lie. */
export const PATH = '/api/wareHouse/whInventoryTransfer'

const allTransfers = pages<TransferRow>(`${PATH}/list`)
/** What is not chosen is not sent; only the tab 全部 says so. */
export const transfers: Source<TransferRow> = ({ status, ...query }: Query) =>
  allTransfers({ status, ...chosen(query) })

export const readTransfer = (transferId: unknown) =>
  call<StockTransfer>(`${PATH}/detail`, { transferId }, { quiet: true })

interface OnHand {
  serviceId: number
  inStock: number
  outStock: number
}

/** On hand where goods arrive and where they leave; "-1" asks for a whole warehouse in place of a project. */
export async function onBothSides(
  serviceIdList: number[], places: { inWh: unknown; outWh: unknown; inProject?: unknown; outProject?: unknown },
) {
  const answer = await ask('/api/wareHouse/whInventoryTransferDetail/getInOutStock', { serviceIdList, ...places })
  return answer
    ? new Map(listOf<OnHand>(answer).map(({ serviceId, inStock, outStock }) => [serviceId, { inStock, outStock }]))
    : undefined
}
