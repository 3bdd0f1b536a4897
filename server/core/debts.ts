import { PARTNER, type PartyKind } from '../../src/components/pick/records'
import type { AdvanceKind } from '../../src/payments/records'
import { book, inflow, type Entry, type NewEntry } from './ledger'
import type { Company, Employee } from './people'

/** A document with something still to be paid, or to be received. Its own area says so; payments and receipts settle it. */
export interface Debt {
  kind: DebtKind
  documentId: number
  documentNo: string
  date: string
  /** What it is about, and what sort of document the user calls it. */
  title: string
  category: string
  partyType: PartyKind
  partyId: number
  subId?: number
  /** The account of the party that the document names. */
  relatedBankId?: number
  /** Whoever wrote it. */
  userId: number
  deptId?: number
  projectId?: number
  contractId?: number
  /** What is open: above 0 the company pays it, below 0 it receives it. */
  amount: number
  /** What kind of advance it is. */
  billType?: AdvanceKind
  /** Where the document is made of terms that are received one by one. Receipts take from the balance of the line. */
  terms?: { lineId: number; settlementId: number; termName: string; amount: number }[]
  /** How the money for it is booked: received, paid, reimbursed, lent … */
  books: Pick<Entry, 'kind' | 'type' | 'employeeId'>
}

/**
 * A sales settlement, or its refund; a report of any kind; an advance to be paid, and one that was paid, until it is given
 * back or written off (it has the balance `writeOff`, all others `pay`); a pre-receipt that waits for its money.
 */
export type DebtKind = 'settlement' | 'report' | 'advance' | 'lent' | 'prereceipt'

interface Source {
  /** What is open of all documents; of one where only that is asked for. */
  open(company: Company, documentId?: number): Debt[]
  /** What became of a document after a payment or receipt has taken its part of the balance, or has given it back. */
  changed(company: Company, documentId: number, user: Employee): void
}

const sources = new Map<DebtKind, Source>()

/** An area enters its documents here once, when the server starts. */
export const owes = (kind: DebtKind, source: Source) => void sources.set(kind, source)

export const debts = (company: Company, ...kinds: DebtKind[]) =>
  kinds.flatMap((kind) => sources.get(kind)?.open(company) ?? [])

/** What is open of one document, if anything. */
export const debtOf = (company: Company, kind: DebtKind, documentId: unknown) =>
  sources.get(kind)?.open(company, Number(documentId)).find((debt) => debt.documentId === Number(documentId))

export const debtChanged = (company: Company, kind: DebtKind, documentId: number, user: Employee) =>
  sources.get(kind)?.changed(company, documentId, user)

type Money = Pick<NewEntry, 'accountId' | 'documentId' | 'date'>

/** The money of a payment, or with a minus that of a receipt, as the document wants it booked that is settled by it. */
export function moneyEntry(debt: Debt, paid: number, money: Money): NewEntry {
  const { partyType, partyId, deptId, projectId, contractId, documentId: settles, books } = debt
  return {
    ...(partyType === PARTNER ? { partnerId: partyId } : { employeeId: partyId }),
    deptId, projectId, contractId, settles, ...books, ...money, amount: inflow.includes(books.kind) ? -paid : paid,
  }
}

export const bookMoney = (company: Company, debt: Debt, paid: number, money: Money) =>
  book(company, moneyEntry(debt, paid, money))
