import type { Num } from '@/components/decimal'
import { sendDocument } from '@/components/document/send'
import { moneyFormat } from '@/shell/format'
import { askRows, call } from '@/shell/http'
import type { Payment, Receipt, Transfer } from './records'

type Id = number | string

const quiet = { quiet: true }

/** Empty filters for the lists of receivables and payables: the server expects all of them. */
export const unlimited = { projectId: '', sDate: '', eDate: '', samount: '', eamount: '' }

export const readReceipt = (receivId: unknown) => call<Receipt>('/api/fs/fsonereceipt', { receivId }, quiet)
export const readPayment = (paymentId: unknown) => call<Payment>('/api/fs/fsonepayment', { paymentId }, quiet)
export const readTransfer = (id: object) => call<Transfer>('/api/fs/CaptransferDetail', id, quiet)

/** Loads the unpaid amount of an expense report. */
export const amountDue = (erId: Id) => call<Num>('/api/es/getPaymentAmount', { erId }, quiet)

export const cancelReceipt = (receivId: Id) => sendDocument('/api/fs/cancelFsReceiptsAll', { receivId })
export const cancelPayment = (paymentId: Id) => sendDocument('/api/fs/cancelpayment', { paymentId: String(paymentId) })

export interface OpenAccount {
  bankId: number
  accountName: string
  bankAccount: string
  /** Balance; missing if the user may not see it. */
  amount?: number
  status?: number
}

export const accountText = ({ accountName, amount }: OpenAccount) =>
  accountName + (amount === undefined ? '' : `(${moneyFormat(amount)})`)

/** Loads all accounts of the company, also the disabled ones. */
export const companyAccounts = () => askRows<OpenAccount>('/api/sys/selectSBS', { page: 0, rows: 0 })
