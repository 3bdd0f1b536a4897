import { pages, type Source } from '@/components/list/pagedList'
import { call, listOf } from '@/shell/http'
import type { IncomeInvoice, PoolInvoice } from './records'

export const readInvoice = (invoiceId: number | string) =>
  call<IncomeInvoice>('/api/tm/getIincome', { invoiceId }, { quiet: true })

const pool = pages<PoolInvoice>('/api/sys/app/getAppQbxInvoiceList')

/** Lists the invoices in the pool. Any page can be short, so only an empty page marks the end. */
export const poolInvoices: Source<PoolInvoice> = async ({ keyword: _keyword, ...query }) => {
  const answer = await pool(query)
  const list = listOf<PoolInvoice>(answer.data)
  return { ...answer, data: { list, isLastPage: !list.length } }
}
