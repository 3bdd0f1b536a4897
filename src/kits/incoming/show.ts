import { openCover } from '@/shell/covers'
import { late } from '@/shell/late'

const InvoiceView = late(() => import('./InvoiceView.vue'))

/** Shows the invoice of a record of spending over the document that holds it. */
export const showInvoice = (invoiceId: number | string) => openCover(InvoiceView, { invoiceId }, '关联发票')
