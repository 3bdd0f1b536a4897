import { pages, type Source } from '@/components/list/pagedList'
import { call, listOf } from '@/shell/http'
import type { IncomeInvoice, PoolInvoice } from './records'

export const readInvoice = (invoiceId: number | string) =>
  call<IncomeInvoice>('/api/tm/getIincome', { invoiceId }, { quiet: true })

const pool = pages<PoolInvoice>('/api/sys/app/getAppQbxInvoiceList')

/** What the pool still has. A page may be short: only an empty one is the last. */
export const poolInvoices: Source<PoolInvoice> = async ({ keyword: _keyword, ...query }) => {
  const answer = await pool(query)
  const list = listOf<PoolInvoice>(answer.data)
  return { ...answer, data: { list, isLastPage: !list.length } }
}
