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
  status: number
}

export const IN_USE = 0
export const DISABLED = 1

export interface Subject {
  id: number
  code: string
  name: string
}

export interface AccountingPeriod {
  periodId: number
  /** "2025年07月" */
  period: string
  status: number
}

export const OPEN = 0
export const CLOSED = 1

export interface BankName {
  id: number
  name: string
  /** What bank fields take. */
  codeValue: string
}
