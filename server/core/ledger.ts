import { now, timeOf } from './clock'
import { between, cents, sum } from './lists'
import type { Company } from './people'
import { refuse } from './refusal'
import { table } from './store'

/** Kinds of ledger entries. 1 moves money into the company's own accounts, -1 moves it out, 0 moves none. */
const kinds = {
  /** Approved contracts. */
  saleSigned: 0,
  purchaseSigned: 0,
  /** Income from deliveries. */
  delivered: 0,
  /** Settlements with customers and suppliers, and their payments. */
  receivable: 0,
  received: 1,
  payable: 0,
  paid: -1,
  /** Costs that reduce the profit, including expenses claimed by employees. */
  expense: 0,
  /** Expense reports and loans of employees. `writtenOff` offsets a loan against a report. */
  claimed: 0,
  reimbursed: -1,
  lent: -1,
  repaid: 1,
  writtenOff: 0,
  /** Other movements of the company's own accounts. */
  moneyIn: 1,
  moneyOut: -1,
  /** Transfers between the company's own accounts: a positive entry for one and a negative entry for the other. */
  transferred: 1,
  /** Goods at cost, in warehouses and in production. */
  stockIn: 0,
  stockOut: 0,
  productionIn: 0,
  productionOut: 0,
  /** Invoices. Their tax is in `tax`. */
  invoiceOut: 0,
  invoiceIn: 0,
  /** Expected profit of project budgets. */
  budgeted: 0,
}

export type Kind = keyof typeof kinds

/** Entries of this kind keep their date even if it is in the future or in a closed month. */
const PLANNED: Kind = 'budgeted'

export interface Entry {
  entryId: number
  kind: Kind
  date: string
  /** Time of the booking, which may differ from `date`. */
  enteredAt: string
  /** Usually positive. A reversal has the negated amount. */
  amount: number
  /** Id of the entry that this one reverses. */
  takesBack?: number
  tax?: number
  /** Type of cost: 差旅费, 工资 … */
  type?: string
  /** Only for receivables and payables. */
  dueDate?: string
  partnerId?: number
  employeeId?: number
  /** Department named in the document. If missing, reports use the department of the employee. */
  deptId?: number
  projectId?: number
  contractId?: number
  /** The delivered product or service, also for its costs. */
  serviceId?: number
  /** The company's own bank account. */
  accountId?: number
  /** The document that booked this entry. */
  documentId?: number
  /** The document that this payment settles. */
  settles?: number
}

interface Span {
  from?: string
  to?: string
}

/** Types of cost for missing and surplus goods of a stock count. */
export const [LOST, FOUND] = ['盘亏', '盘盈']

const ledger = table<Entry, 'entryId'>('entryId')

/** `date` is the date of the document, from which `bookingDate` derives the booking date. */
export type NewEntry = Omit<Entry, 'entryId' | 'enteredAt' | 'takesBack'>

let isClosed = (_company: Company, _day: string) => false
/** Sets the function that checks whether the accounting period of a day is closed. */
export const setPeriodCheck = (check: typeof isClosed) => void (isClosed = check)

/** Booking date for a document date: the same date, or today if it is in the future or in a closed month. */
export function bookingDate(company: Company, date: string) {
  const day = timeOf(date)
  return !day || day > now() || isClosed(company, day) ? now() : day
}

function enter(company: Company, { date, ...entry }: Omit<Entry, 'entryId' | 'enteredAt'>) {
  return ledger.add(company, { ...entry, date: entry.kind === PLANNED ? date : bookingDate(company, date), enteredAt: now() })
}

/** Books an entry as soon as its document takes effect: on approval, confirmation or payment. */
export function book(company: Company, entry: NewEntry) {
  // A single NaN or infinite amount would make all totals useless.
  if (!Number.isFinite(Number(entry.amount))) refuse('金额不正确')
  return enter(company, { ...entry, amount: cents(entry.amount) })
}

/** Entries of a document that were not reversed. */
export function bookedBy(company: Company, documentId: number) {
  const own = ledger.of(company).filter((entry) => entry.documentId === documentId)
  const reversed = new Set(own.map(({ takesBack }) => takesBack))
  return own.filter(({ entryId, takesBack }) => !takesBack && !reversed.has(entryId))
}

/** Reverses all or some entries of a document, on their original date or, if that month is closed, today. */
export function unbook(company: Company, documentId: number, part = bookedBy(company, documentId)) {
  for (const { entryId: takesBack, ...entry } of part) {
    enter(company, { ...entry, takesBack, amount: -entry.amount, tax: entry.tax && -entry.tax })
  }
}

/** Adds the first project of a contract to the entries that were booked before. */
export function assignProject(company: Company, contractId: number, projectId: number) {
  for (const { entryId } of ledger.of(company).filter((entry) => entry.contractId === contractId && !entry.projectId)) {
    ledger.get(company, entryId).projectId = projectId
  }
}

const sources: ((company: Company) => NewEntry[])[] = []

/** Registers a source of expected entries, which documents will book on approval or confirmation. */
export const registerExpectedEntries = (source: (company: Company) => NewEntry[]) => void sources.push(source)
export const expectedEntries = (company: Company) => sources.flatMap((source) => source(company))

/** Entries of one or several kinds within a time span, optionally with the given field values. */
export function entries(company: Company, kind: Kind | Kind[], { from, to }: Span = {}, fields: Partial<Entry> = {}) {
  const wanted = [kind].flat()
  const given = Object.entries(fields) as [keyof Entry, unknown][]
  return ledger.of(company).filter((entry) =>
    wanted.includes(entry.kind) && between(entry.date, from, to) && given.every(([key, value]) => entry[key] === value))
}

/** Total amount of `entries`. */
export function booked(...query: Parameters<typeof entries>) {
  return sum(entries(...query), ({ amount }) => amount)
}

const moving = (direction: number) => (Object.keys(kinds) as Kind[]).filter((kind) => kinds[kind] === direction)
/** Kinds that move money into the company's own accounts, and kinds that move it out. */
export const inflow = moving(1)
export const outflow = moving(-1)
/** Change of the account balance by an entry of these kinds. */
export const moneyInto = ({ kind, amount }: Pick<Entry, 'kind' | 'amount'>) => (outflow.includes(kind) ? -amount : amount)
