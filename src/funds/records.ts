import type { AccountStatus } from '@/components/pick/records'

/** A bank account of the company, for receipts, payments and transfers. */
export interface CompanyAccount {
  bankId: number
  accountName: string
  openingBank: string
  bankAccount: string
  /** Opening balance. */
  initAmount: number
  /** Current balance. */
  amount: number
  note: string
  /** Id, code and name of its accounting subject. */
  acId: number
  code: string
  acname: string
  /** The data group, '' for none. */
  did: number | ''
  didName: string
  status: AccountStatus
}

export interface Subject {
  id: number
  code: string
  name: string
}

export interface AccountingPeriod {
  periodId: number
  /** "2025年07月" */
  period: string
  status: PeriodStatus
}

export enum PeriodStatus {
  OPEN = 0,
  CLOSED = 1,
}
export const { OPEN, CLOSED } = PeriodStatus

export interface BankName {
  id: number
  name: string
  /** The text that goes into bank fields. */
  codeValue: string
}

/** Type of a ledger entry. The filter of the journal uses the same codes. */
export enum EntryKind {
  RECEIPT = 1,
  PAYMENT = 2,
  TRANSFER = 3,
}
export const { RECEIPT, PAYMENT, TRANSFER } = EntryKind

/** A ledger entry: a receipt, a payment, or one side of a transfer. */
export interface JournalEntry {
  /** Id of the receipt or payment; for a transfer, of the side that this entry books. */
  sfId: number
  sfType: EntryKind
  /** For a transfer, positive on the receiving account and negative on the other one. */
  sfAcount: number
  sfTime: string
  orderNo: string
  relatedName: string
  note: string
  /** Purpose. */
  lx: string
  /** A receipt can be cancelled from the list only if this is 1, a transfer only if it is 2. */
  source: number
  transferId?: number
}

/** A line of a bank's statement. */
export interface StatementLine {
  lx: string
  referNo: string
  relatedAccountname: string
  journalTime: string
  note: string
  inoutAmount: number
}
