import { openCover } from '@/shell/covers'
import { lazy } from '@/shell/lazy'

const InvoiceView = lazy(() => import('./InvoiceView.vue'))

/** Opens the invoice of a spending record in a panel. */
export const showInvoice = (invoiceId: number | string) => openCover(InvoiceView, { invoiceId }, '关联发票')
