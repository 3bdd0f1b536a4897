import { PARTNER, type PartyKind } from '../../src/components/pick/records'
import type { AdvanceKind } from '../../src/payments/records'
import { book, inflow, type Entry, type NewEntry } from './ledger'
import type { Company, Employee } from './people'

/** A document with an open amount. Its business area provides the data; payments and receipts settle it. */
export interface Debt {
  kind: DebtKind
  documentId: number
  documentNo: string
  date: string
  /** Subject. */
  title: string
  /** Document type as shown to users. */
  category: string
  partyType: PartyKind
  partyId: number
  subId?: number
  /** Bank account of the party, if the document names one. */
  relatedBankId?: number
  /** Creator of the document. */
  userId: number
  deptId?: number
  projectId?: number
  contractId?: number
  /** Open amount: positive if the company pays it, negative if the company receives it. */
  amount: number
  /** Only for advances. */
  billType?: AdvanceKind
  /** For documents whose terms are received separately. Receipts take from the balance of `lineId`. */
  terms?: { lineId: number; settlementId: number; termName: string; amount: number }[]
  /** Ledger fields for the money that settles it. The kind is `received`, `paid`, `reimbursed`, `lent` … */
  books: Pick<Entry, 'kind' | 'type' | 'employeeId'>
}

/**
 * - `settlement`: sales settlement or its refund
 * - `report`: expense report, purchase settlement and the like
 * - `advance`: approved advance that is not yet paid
 * - `lent`: paid advance that is not yet returned or written off. It uses the balance `writeOff`, all others use `pay`.
 * - `prereceipt`: pre-receipt whose money has not arrived
 */
export type DebtKind = 'settlement' | 'report' | 'advance' | 'lent' | 'prereceipt'

interface Source {
  /** Returns all open documents, or only the given one. */
  open(company: Company, documentId?: number): Debt[]
  /** Updates the status of a document after a payment or receipt has changed its open amount. */
  changed(company: Company, documentId: number, user: Employee): void
}

const sources = new Map<DebtKind, Source>()

/** Registers a kind of debts at server start. */
export const registerDebts = (kind: DebtKind, source: Source) => void sources.set(kind, source)

export const debts = (company: Company, ...kinds: DebtKind[]) =>
  kinds.flatMap((kind) => sources.get(kind)?.open(company) ?? [])

/** The debt of one document, or undefined if nothing is open. */
export const debtOf = (company: Company, kind: DebtKind, documentId: unknown) =>
  sources.get(kind)?.open(company, Number(documentId)).find((debt) => debt.documentId === Number(documentId))

export const debtChanged = (company: Company, kind: DebtKind, documentId: number, user: Employee) =>
  sources.get(kind)?.changed(company, documentId, user)

type Money = Pick<NewEntry, 'accountId' | 'documentId' | 'date'>

/** Ledger entry for money that settles a debt. `paid` is positive for payments and negative for receipts. */
export function moneyEntry(debt: Debt, paid: number, money: Money): NewEntry {
  const { partyType, partyId, deptId, projectId, contractId, documentId: settles, books } = debt
  return {
    ...(partyType === PARTNER ? { partnerId: partyId } : { employeeId: partyId }),
    deptId, projectId, contractId, settles, ...books, ...money, amount: inflow.includes(books.kind) ? -paid : paid,
  }
}

export const bookMoney = (company: Company, debt: Debt, paid: number, money: Money) =>
  book(company, moneyEntry(debt, paid, money))
