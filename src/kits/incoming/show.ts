import { openCover } from '@/shell/covers'
import { lazy } from '@/shell/lazy'

const InvoiceView = lazy(() => import('./InvoiceView.vue'))

/** Shows the invoice of a record of spending over the document that holds it. */
export const showInvoice = (invoiceId: number | string) => openCover(InvoiceView, { invoiceId }, '关联发票')
