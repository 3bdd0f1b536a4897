import { openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { Right } from '@/shell/rightsTable'

const ReceiptSheet = lazy(() => import('./ReceiptSheet.vue'))
const PaymentSheet = lazy(() => import('./PaymentSheet.vue'))
const TransferSheet = lazy(() => import('./TransferSheet.vue'))

type Id = number | string

interface Settings {
  /** Adds a button that cancels the record, for users with the permission. */
  cancel?: boolean
  /** Shows the approval trail, and the approver's buttons. */
  approval?: boolean
  /** Permission to see amounts. Pass that of the calling screen, so that amounts hidden there are hidden here, too. */
  amounts?: Right
}

/* Each function shows one record in a sheet above the current screen. */

export const showReceipt = (receivId: Id, settings: Omit<Settings, 'approval'> = {}) =>
  openSheet(ReceiptSheet, { receivId, ...settings })

export const showPayment = (paymentId: Id, settings: Settings = {}) =>
  openSheet(PaymentSheet, { paymentId, ...settings })

/** Opens a transfer by its own id, or by the id that a list of receipts or payments has for it. */
export const showTransfer = (id: { transferId: Id } | { receivId: Id } | { paymentId: Id }) =>
  openSheet(TransferSheet, { id })
