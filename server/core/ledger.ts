import { now, timeOf } from './clock'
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

/** Stands on the days that were planned, also those to come. */
const PLANNED: Kind = 'budgeted'

export interface Entry {
  entryId: number
  kind: Kind
  date: string
  /** When it was entered, whatever day it counts on. */
  enteredAt: string
  /** Positive as a rule; what is taken back is booked again with a minus. */
  amount: number
  /** The entry that this one takes back. */
  takesBack?: number
  tax?: number
  /** What it was for: 差旅费, 工资 … */
  type?: string
  /** When a receivable or payable has to be paid. */
  dueDate?: string
  partnerId?: number
  employeeId?: number
  /** The department that the document names. Without one it is that of the employee. */
  deptId?: number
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

/** What goods cost that a stock count has missed, and has found. */
export const [LOST, FOUND] = ['盘亏', '盘盈']

const ledger = table<Entry, 'entryId'>('entryId')

/** The day is that of the document. */
export type NewEntry = Omit<Entry, 'entryId' | 'enteredAt' | 'takesBack'>

let isClosed = (_company: Company, _day: string) => false
/** Whoever keeps the periods tells here whether the month of a day is closed. */
export const closesBooks = (tells: typeof isClosed) => void (isClosed = tells)

/** The day on which a document counts: its own, or today where that is still to come or its month is closed. */
export function countsOn(company: Company, date: string) {
  const day = timeOf(date)
  return !day || day > now() || isClosed(company, day) ? now() : day
}

function enter(company: Company, { date, ...entry }: Omit<Entry, 'entryId' | 'enteredAt'>) {
  return ledger.add(company, { ...entry, date: entry.kind === PLANNED ? date : countsOn(company, date), enteredAt: now() })
}

/** Books what a document brought about once it counts: at its approval, its confirmation, its payment. */
export function book(company: Company, entry: NewEntry) {
  // One amount without end would spoil every total.
  if (!Number.isFinite(Number(entry.amount))) refuse('金额不正确')
  return enter(company, { ...entry, amount: cents(entry.amount) })
}

/** What a document has booked and nobody has taken back. */
export function bookedBy(company: Company, documentId: number) {
  const own = ledger.of(company).filter((entry) => entry.documentId === documentId)
  const gone = new Set(own.map(({ takesBack }) => takesBack))
  return own.filter(({ entryId, takesBack }) => !takesBack && !gone.has(entryId))
}

/** Takes back exactly what a document has booked, or a part of it, on the same day as far as its month is open. */
export function unbook(company: Company, documentId: number, part = bookedBy(company, documentId)) {
  for (const { entryId: takesBack, ...entry } of part) {
    enter(company, { ...entry, takesBack, amount: -entry.amount, tax: entry.tax && -entry.tax })
  }
}

/** What was booked on a contract before it had a project belongs to its first one. */
export function giveProject(company: Company, contractId: number, projectId: number) {
  for (const { entryId } of ledger.of(company).filter((entry) => entry.contractId === contractId && !entry.projectId)) {
    ledger.get(company, entryId).projectId = projectId
  }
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
