import { difference, round, sum, type Num } from '@/components/decimal'
import { newPayee, type Payee } from '@/components/document/payee'
import { countRefusal } from '@/components/document/send'
import { payeeAccounts } from '@/components/pick/api'
import { EMPLOYEE, type PartyKind } from '@/components/pick/records'
import { amountDue } from '@/kits/money/api'
import { newEntry, type MoneyEntry } from '@/kits/money/entry'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { call, type Envelope } from '@/shell/http'
import { sameId } from '@/shell/session'
import { REPORT, type PayableKind } from './records'

type Id = number | string

/** A document to pay, as passed by the lists. */
export interface ChosenPayable {
  recordId?: number
  billNo?: string
  billCategory: PayableKind
  billId: Id
  amount: Num
  reciverType: PartyKind
  reciverId: Id
  reciver: string
  bankName?: string
  bankAccount?: string
  /** Id of the payee's account, in one of these two fields. */
  id?: Id
  relatedBankId?: Id
  /** Advances of the payee can be written off against the document. */
  isKhx?: boolean
}

export interface PaymentDraft {
  entry: MoneyEntry
  /** The payee of a single document. If there are several, each is paid to its own payee. */
  payee: Payee
  /** The amount to pay, and how much of it this order pays and writes off. */
  total: number
  paid: Num
  writtenOff: Num
  /** The payee's open advances, which can be written off. */
  advanced: number
}

const quiet = { quiet: true }

/** Looks up the account given in the document, by id or number. If there is none, employees get their first account. */
async function payeeOf(payable: ChosenPayable): Promise<Payee> {
  const { reciverType, reciverId, reciver, bankName = '', bankAccount = '', id, relatedBankId } = payable
  const accounts = (await payeeAccounts({ relatedId: reciverId, type: reciverType })) ?? []
  const known = accounts.find((one) => sameId(id || relatedBankId, one.relatedBankId)) ??
    accounts.find(({ relatedBankAccount }) => sameId(bankAccount, relatedBankAccount))
  const fallback = !bankAccount && Number(reciverType) === EMPLOYEE ? accounts[0] : undefined
  return Object.assign(newPayee({ kind: Number(reciverType), id: reciverId, name: reciver }), {
    relatedBankId: id || relatedBankId || '', relatedBankName: bankName, relatedBankAccount: bankAccount, ...(known ?? fallback),
  })
}

/** Loads the amount that is still to be paid, and the advances that can be written off against it. */
export async function openPayment(payables: ChosenPayable[]): Promise<Envelope<Partial<PaymentDraft>>> {
  const total = round(sum(payables.map(({ amount }) => Math.abs(Number(amount)))))
  const [only, ...others] = payables
  if (others.length) return { status: 200, message: '', data: { total } }
  const { billCategory, billId: erId, reciverId: skrId, reciverType: skrType, isKhx } = only
  const ok: Envelope<Num> = { status: 200, message: '', data: undefined }
  const [due, advanced, payee] = await Promise.all([
    billCategory === REPORT ? amountDue(erId) : { ...ok, data: total },
    isKhx ? call<Num>('/api/es/ExpenditureRecordLeftMoney', { page: 0, rows: 0, skrId, skrType }, quiet) : ok,
    payeeOf(only),
  ])
  const failed = [due, advanced].find(({ status }) => status !== 200)
  if (failed) return failed as Envelope<never>
  const open = Number(due.data) || 0
  // The document has been paid since the list was loaded: the list has to reload.
  if (!open) countRefusal()
  return { status: 200, message: '', data: { total: open, paid: open, advanced: Number(advanced.data) || 0, payee } }
}

export const blankPayment = (): PaymentDraft =>
  ({ entry: newEntry(), payee: newPayee(), total: 0, paid: 0, writtenOff: 0, advanced: 0 })

/** Sets the write-off and reduces the payment accordingly. An amount above the limit is treated as a typo and reset to 0. */
export function writeOff(form: PaymentDraft, amount: Num) {
  const fits = sum([amount]) <= Math.min(form.total, form.advanced)
  form.writtenOff = fits ? amount : 0
  form.paid = difference(form.total, form.writtenOff)
}

export function paymentOnWire({ entry, payee, total, paid, writtenOff }: PaymentDraft, payables: ChosenPayable[]) {
  const [only, ...others] = payables
  return {
    bankId: entry.bankId,
    fjList: entry.fjList,
    methodId: entry.paymentId || '0',
    note: entry.note,
    relatedBankId: others.length ? '' : payee.relatedBankId || undefined,
    paymentDate: dateFormat(entry.date, DATE_TIME),
    paymentObjects: payables.map(({ billCategory, billId }) => ({ billCategory, billId })),
    ...(!others.length && only.isKhx && { oblAmount: total, hxAmount: sum([writtenOff]), amount: sum([paid]) }),
  }
}
