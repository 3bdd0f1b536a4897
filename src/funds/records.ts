import type { AccountStatus } from '@/components/pick/records'

/** An account of the company itself, which receipts, payments and transfers name. */
export interface CompanyAccount {
  bankId: number
  accountName: string
  openingBank: string
  bankAccount: string
  /** The opening balance, and what the account holds now. */
  initAmount: number
  amount: number
  note: string
  /** The accounting subject that it is booked on. */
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
  /** What bank fields take. */
  codeValue: string
}

/** What a row of the journal is, and under which code the filter asks for it. */
export enum EntryKind {
  RECEIPT = 1,
  PAYMENT = 2,
  TRANSFER = 3,
}
export const { RECEIPT, PAYMENT, TRANSFER } = EntryKind

/** Money that came into the company's accounts, left them or moved between them. */
export interface JournalEntry {
  /** The receipt or payment; of a transfer the side that the row shows. */
  sfId: number
  sfType: EntryKind
  /** A transfer is above 0 where it arrives. */
  sfAcount: number
  sfTime: string
  orderNo: string
  relatedName: string
  note: string
  /** What it was for. */
  lx: string
  /** 1 a receipt, 2 a transfer that can be cancelled from the list. */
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
