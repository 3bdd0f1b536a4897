import { chosen, pages, type Query, type Source } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type { StockTransfer, TransferRow } from './records'

/** Where the operations of transfers lie. */
export const PATH = '/api/wareHouse/whInventoryTransfer'

const allTransfers = pages<TransferRow>(`${PATH}/list`)
/** What is not chosen is not sent; only the tab 全部 says so. */
export const transfers: Source<TransferRow> = ({ status, ...query }: Query) =>
  allTransfers({ status, ...chosen(query) })

export const readTransfer = (transferId: unknown) =>
  call<StockTransfer>(`${PATH}/detail`, { transferId }, { quiet: true })
