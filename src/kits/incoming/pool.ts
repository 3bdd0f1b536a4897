import type { PickItem } from '@/components/pick/PickRow.vue'
import { openCover } from '@/shell/covers'
import { dateFormat, moneyFormat } from '@/shell/format'
import { lazy } from '@/shell/lazy'
import type { IncomeInvoice, InvoiceApplyOption } from './records'
import type { InvoiceDraft, InvoicePlace } from './rules'

const PoolInvoiceCard = lazy(() => import('./PoolInvoiceCard.vue'))
const InvoicePool = lazy(() => import('./InvoicePool.vue'))

/** An invoice of the pool, and how its seller is stored. */
export type PoolChoice = readonly [invoice: InvoiceDraft, option: InvoiceApplyOption]

export const manyRates = ({ invoiceCode, invoceNumber }: InvoiceDraft) =>
  `发票代码：${invoiceCode}发票号码：${invoceNumber}明细存在多税率不可选择。`

export const poolRow = (invoice: Partial<IncomeInvoice> = {}, claimer: string): PickItem => ({
  title: invoice.orelatedName,
  lines: [
    ['发票类型', invoice.qbxInvoiceTypeName],
    ['开票日期', dateFormat(invoice.invoiceDate)],
    ['发票代码', invoice.invoiceCode],
    ['发票号码', invoice.invoceNumber],
    ['价税合计', moneyFormat(invoice.invoiceMoney)],
    ['税额', moneyFormat(invoice.tax)],
    [claimer, invoice.claimer],
    ['备注', invoice.remark],
  ],
})

/** Shows an invoice of the pool and asks about its seller. Returns undefined if the user wants to choose another invoice. */
export const takeSeller = (invoice: InvoiceDraft, oneOff = false) =>
  openCover(PoolInvoiceCard, { invoice, oneOff }, '发票登记')

export interface PoolWant {
  place: InvoicePlace
  /** Amount of the record that the invoice is for. */
  amount?: number | string
  /** Preselects 一次性单位 for the seller. */
  oneOff?: boolean
  /** The invoice that the record already has. It opens at once, in a panel over the list. */
  invoice?: InvoiceDraft
}

export const pickPoolInvoice = (want: PoolWant) => openCover(InvoicePool, want, '发票登记')
