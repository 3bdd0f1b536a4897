import { pages, type Source } from '@/components/list/pagedList'
import type { Paid } from '@/kits/money/records'
import { call } from '@/shell/http'
import { can } from '@/shell/session'
import {
  PREPAYMENT, type LoanRecord, type LoanRow, type LoanWriteOffs, type Payable, type PaymentRow,
} from './records'

type Id = number | string

const quiet = { quiet: true }

const allAdvances = pages<LoanRow>('/api/es/selectLoanAll')
/** Prepayments are shown only to those who may see them. */
export const advances: Source<LoanRow> = async (query) =>
  Number(query.billType) === PREPAYMENT && !can('es:prepay:view')
    ? { status: 200, message: '', data: { list: [], isLastPage: true } }
    : allAdvances({ ...query, sje: query.sje || 0 })

/** By its id or, where only that is known, by its number. */
export const readAdvance = (loanId: Id | undefined, loanNo = '') =>
  call<LoanRecord>('/api/es/selectLoanAll', loanNo ? { loanId: null, loanNo } : { loanId }, quiet)

export const paymentsOf = (loanId: Id) => call<Paid>('/api/es/getEsLoanOfPayment', { loanId }, quiet)
export const writeOffsOf = (loanId: Id) => call<LoanWriteOffs>('/api/es/getEsLoanOfWriteOff', { loanId }, quiet)

export const payables = pages<Payable>('/api/fs/getObligationsByAnyFiled')
export const paymentOrders = pages<PaymentRow>('/api/fs/getPaymentOrderList')
