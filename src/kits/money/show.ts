import { openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { Right } from '@/shell/rightsTable'

const ReceiptSheet = lazy(() => import('./ReceiptSheet.vue'))
const PaymentSheet = lazy(() => import('./PaymentSheet.vue'))
const TransferSheet = lazy(() => import('./TransferSheet.vue'))

type Id = number | string

interface Settings {
  /** Whoever holds the permission can take the money back. */
  cancel?: boolean
  /** Shows the trail, and the buttons of whoever has to decide. */
  approval?: boolean
  /** The permission for amounts on the screen that names the record: without it they stay hidden here, too. */
  amounts?: Right
}

/* Each shows one record over the screen that names it. */

/** Money that came in. */
export const showReceipt = (receivId: Id, settings: Omit<Settings, 'approval'> = {}) =>
  openSheet(ReceiptSheet, { receivId, ...settings })

/** Money that is paid. */
export const showPayment = (paymentId: Id, settings: Settings = {}) =>
  openSheet(PaymentSheet, { paymentId, ...settings })

/** A transfer by its own id, or by the side of it that a list names: the one that receives, or the one that pays. */
export const showTransfer = (id: { transferId: Id } | { receivId: Id } | { paymentId: Id }) =>
  openSheet(TransferSheet, { id })
