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

/** A document to be paid, as the lists hand it over. */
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
  /** The account that the document names. */
  id?: Id
  relatedBankId?: Id
  /** Advances of the payee can be written off against it. */
  isKhx?: boolean
}

export interface PaymentDraft {
  entry: MoneyEntry
  /** Where the money of a single document goes. */
  payee: Payee
  /** What is to be paid, and how much of it this order pays and writes off. */
  total: number
  paid: Num
  writtenOff: Num
  /** What the payee holds of the company's money. */
  advanced: number
}

const quiet = { quiet: true }

/** The account that a document names; one without id is looked up by its number. A person has a usual one. */
async function payeeOf(payable: ChosenPayable): Promise<Payee> {
  const { reciverType, reciverId, reciver, bankName = '', bankAccount = '', id, relatedBankId } = payable
  const accounts = (await payeeAccounts({ relatedId: reciverId, type: reciverType })) ?? []
  const known = accounts.find((one) => sameId(id || relatedBankId, one.relatedBankId)) ??
    accounts.find(({ relatedBankAccount }) => sameId(bankAccount, relatedBankAccount))
  const usual = !bankAccount && Number(reciverType) === EMPLOYEE ? accounts[0] : undefined
  return Object.assign(newPayee({ kind: Number(reciverType), id: reciverId, name: reciver }), {
    relatedBankId: id || relatedBankId || '', relatedBankName: bankName, relatedBankAccount: bankAccount, ...(known ?? usual),
  })
}

/** What is to be paid by now, and what can be written off against it. */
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
  // Somebody was quicker than the list that it was chosen in.
  if (!open) countRefusal()
  return { status: 200, message: '', data: { total: open, paid: open, advanced: Number(advanced.data) || 0, payee } }
}

export const blankPayment = (): PaymentDraft =>
  ({ entry: newEntry(), payee: newPayee(), total: 0, paid: 0, writtenOff: 0, advanced: 0 })

/** A write-off lowers what is left to pay. More than there is to write off counts as a slip, and as none. */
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
