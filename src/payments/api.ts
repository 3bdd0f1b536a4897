import { pages, type Source } from '@/components/list/pagedList'
import { payeeAccounts } from '@/components/pick/api'
import { unlimited } from '@/kits/money/api'
import type { Paid, WriteOffs } from '@/kits/money/records'
import { call, recordOf } from '@/shell/http'
import { can } from '@/shell/session'
import { PREPAYMENT, type Advance, type AdvanceRow, type Payable, type PaymentRow } from './records'

type Id = number | string

const quiet = { quiet: true }

const allAdvances = pages<AdvanceRow>('/api/es/selectLoanAll')
/** Without the permission for prepayments, their list is empty. */
export const advances: Source<AdvanceRow> = async (query) =>
  Number(query.billType) === PREPAYMENT && !can('es:prepay:view')
    ? { status: 200, message: '', data: { list: [], isLastPage: true } }
    : allAdvances({ ...query, sje: query.sje || 0 })

/** Reads an advance by its id or, if given, by its number. */
export const readAdvance = (loanId: Id | undefined, loanNo = '') =>
  call<Advance>('/api/es/selectLoanAll', loanNo ? { loanId: null, loanNo } : { loanId }, quiet)

/** Reads an advance for its editor. If the payee's account has no id, finds it by the account number. */
export async function openAdvance(loanId: Id) {
  const answer = await readAdvance(loanId)
  const advance = answer.status === 200 ? recordOf<Advance>(answer.data) : undefined
  if (advance?.relatedBankAccount && !advance.relatedBankId) {
    const accounts = await payeeAccounts({ relatedId: advance.reciverId, type: advance.reciverType })
    const known = accounts?.find(({ relatedBankAccount }) => relatedBankAccount === advance.relatedBankAccount)
    advance.relatedBankId = Number(known?.relatedBankId) || ''
  }
  return answer
}

export const paymentsOf = (loanId: Id) => call<Paid>('/api/es/getEsLoanOfPayment', { loanId }, quiet)
export const writeOffsOf = (loanId: Id) => call<WriteOffs>('/api/es/getEsLoanOfWriteOff', { loanId }, quiet)

const allPayables = pages<Payable>('/api/fs/getObligationsByAnyFiled')
export const payables: typeof allPayables = (query) =>
  allPayables({ billDateSeq: 2, billCategory: '', ...unlimited, ...query })
export const paymentOrders = pages<PaymentRow>('/api/fs/getPaymentOrderList')
