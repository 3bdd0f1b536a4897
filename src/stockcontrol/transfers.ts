import { chosen, pages, type Query, type Source } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type { StockTransfer, TransferRow } from './records'

export const PATH = '/api/wareHouse/whInventoryTransfer'

const allTransfers = pages<TransferRow>(`${PATH}/list`)
/** Leaves filters without a value out of the request, except for `status`, which is empty for the tab 全部. */
export const transfers: Source<TransferRow> = ({ status, ...query }: Query) =>
  allTransfers({ status, ...chosen(query) })

export const readTransfer = (transferId: unknown) =>
  call<StockTransfer>(`${PATH}/detail`, { transferId }, { quiet: true })
