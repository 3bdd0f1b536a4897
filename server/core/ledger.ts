import { now } from './clock'
import { between, cents, sum } from './lists'
import type { Company } from './people'
import { refuse } from './refusal'
import { table } from './store'

/** What a company's figures are made of, and whether it moves money into or out of its own accounts. */
const kinds = {
  /** Contracts in force. */
  saleSigned: 0,
  purchaseSigned: 0,
  /** Income from what was delivered. */
  delivered: 0,
  /** Settled with customers and suppliers, and what was paid of it. */
  receivable: 0,
  received: 1,
  payable: 0,
  paid: -1,
  /** Costs as they count for the profit; what employees claimed included. */
  expense: 0,
  /** An employee's expense reports and loans. A write-off sets the one against the other. */
  claimed: 0,
  reimbursed: -1,
  lent: -1,
  repaid: 1,
  writtenOff: 0,
  /** Any other movement of the company's own accounts. */
  moneyIn: 1,
  moneyOut: -1,
  /** Between the company's own accounts: above 0 on the one, below 0 on the other. */
  transferred: 1,
  /** Goods at cost: in the warehouses, and in production. */
  stockIn: 0,
  stockOut: 0,
  productionIn: 0,
  productionOut: 0,
  /** Invoices; the tax on them stands in `tax`. */
  invoiceOut: 0,
  invoiceIn: 0,
  /** The profit that a project's budget expects. */
  budgeted: 0,
}

export type Kind = keyof typeof kinds

export interface Entry {
  entryId: number
  kind: Kind
  date: string
  /** Positive as a rule; what is taken back is booked again with a minus. */
  amount: number
  tax?: number
  /** What it was for: 差旅费, 工资 … */
  type?: string
  /** When a receivable or payable has to be paid. */
  dueDate?: string
  partnerId?: number
  employeeId?: number
  projectId?: number
  contractId?: number
  /** What was delivered, or what that cost. */
  serviceId?: number
  /** The company's own bank account. */
  accountId?: number
  /** The document behind it. */
  documentId?: number
  /** The document that the money was for. */
  settles?: number
}

interface Span {
  from?: string
  to?: string
}

const ledger = table<Entry, 'entryId'>('entryId')

export type NewEntry = Omit<Entry, 'entryId' | 'date'> & { date?: string }

/** Books what a document brought about once it counts: at its approval, its confirmation, its payment. */
export function book(company: Company, entry: NewEntry) {
  // One amount without end would spoil every total.
  if (!Number.isFinite(Number(entry.amount))) refuse('金额不正确')
  return ledger.add(company, { ...entry, date: entry.date ?? now(), amount: cents(entry.amount) })
}

const sources: ((company: Company) => NewEntry[])[] = []

/** An area enters here what its documents will book once they are approved or confirmed. Reports show it as such. */
export const foresees = (source: (company: Company) => NewEntry[]) => void sources.push(source)
export const foreseen = (company: Company) => sources.flatMap((source) => source(company))

/** The entries of one kind or several, of a time and with other fields as given. */
export function entries(company: Company, kind: Kind | Kind[], { from, to }: Span = {}, fields: Partial<Entry> = {}) {
  const wanted = [kind].flat()
  const given = Object.entries(fields) as [keyof Entry, unknown][]
  return ledger.of(company).filter((entry) =>
    wanted.includes(entry.kind) && between(entry.date, from, to) && given.every(([key, value]) => entry[key] === value))
}

/** The total of such entries. */
export function booked(...query: Parameters<typeof entries>) {
  return sum(entries(...query), ({ amount }) => amount)
}

const moving = (direction: number) => (Object.keys(kinds) as Kind[]).filter((kind) => kinds[kind] === direction)
/** The kinds by which money comes into the company's own accounts, and leaves them. */
export const inflow = moving(1)
export const outflow = moving(-1)
/** What an entry of such a kind has added to its account. */
export const moneyInto = ({ kind, amount }: Pick<Entry, 'kind' | 'amount'>) => (outflow.includes(kind) ? -amount : amount)
