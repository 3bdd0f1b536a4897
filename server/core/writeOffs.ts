import { awaitsApproval } from './approval/documents'
import { take, taken, type Balance } from './balances'
import { now } from './clock'
import { debtChanged, moneyEntry, type Debt, type DebtKind } from './debts'
import { book, unbook, type Entry, type NewEntry } from './ledger'
import { cents } from './lists'
import { moneyText } from './money'
import type { Who } from './operations'
import type { Company } from './people'
import { refuse } from './refusal'
import { table } from './store'

interface Side {
  kind: DebtKind
  documentId: number
  documentNo: string
  category: string
}

/** An advance that was paid, set against a document that would have to be paid otherwise. */
interface WriteOff {
  hxId: number
  advance: Side
  document: Side
  amount: number
  writeOffDate: string
  createTime: string
  /** What the ledger will say of it, and what it says once it counts: not before the document is approved. */
  entries: NewEntry[]
  booked?: Entry[]
}

const writeOffs = table<WriteOff, 'hxId'>('hxId')

/** The write-offs that an advance or a document is a side of. */
export const writeOffsOf = (company: Company, documentId: number) =>
  writeOffs.of(company).filter((row) => [row.advance.documentId, row.document.documentId].includes(documentId))

/** The loan of an employee is set against the own report. Any other advance has paid for the document instead. */
function entriesOf(advance: Debt, document: Debt, amount: number, date: string): NewEntry[] {
  const { documentId } = document
  if (advance.books.kind === 'repaid' && document.books.employeeId === advance.partyId) {
    return [{ kind: 'writtenOff', amount, employeeId: advance.partyId, documentId, date }]
  }
  return [moneyEntry(advance, -amount, { documentId, date }), moneyEntry(document, amount, { documentId, date })]
}

function tellBoth({ company, user }: Who, { advance, document }: WriteOff) {
  for (const { kind, documentId } of [advance, document]) debtChanged(company, kind, documentId, user)
}

function count(who: Who, row: WriteOff) {
  row.booked = row.entries.map((entry) => book(who.company, entry))
  tellBoth(who, row)
}

/** What was written off against a document while it waited counts from its approval on. */
export function countWriteOffs(who: Who, documentId: number) {
  for (const { hxId } of writeOffsOf(who.company, documentId).filter(({ booked }) => !booked)) {
    count(who, writeOffs.get(who.company, hxId))
  }
}

/** Sets a part of an advance, as `debts` answers those of the kind `lent`, against a document: both have so much less open. */
export function writeOff(who: Who, advance: Debt, document: Debt, amount: number, date: string) {
  if (amount <= 0) refuse('核销金额应大于0')
  const { company } = who
  const side = ({ kind, documentId, documentNo, category }: Debt): Side => ({ kind, documentId, documentNo, category })
  const row = writeOffs.add(company, {
    advance: side(advance), document: side(document), amount: cents(amount), writeOffDate: date, createTime: now(),
    entries: entriesOf(advance, document, cents(amount), date),
  })
  const part = ({ documentId: fromId, documentNo: name, amount: open }: Debt, balance: Balance) => {
    const whole = Math.abs(open) + taken(company, fromId, balance)
    take(company, row.hxId, balance, [{ fromId, name, amount, whole }], document.documentId)
  }
  part(advance, 'writeOff')
  part(document, 'pay')
  if (!awaitsApproval(document.documentId)) count(who, row)
  return row
}

/** Keeps parts of advances for a document until they are written off, one after another. Answers what they lack of the amount. */
export function holdAdvances(company: Company, documentId: number, advances: Debt[], amount: number) {
  let left = amount
  take(company, documentId, 'writeOff', advances.map(({ documentId: fromId, documentNo: name, amount: open }) => {
    const part = Math.min(left, -open)
    left = cents(left - part)
    return { fromId, name, amount: part, whole: taken(company, fromId, 'writeOff') - open }
  }))
  return left
}

/** Sets an amount out of several advances against a document, the oldest first. */
export function writeOffOldest(who: Who, advances: Debt[], document: Debt, amount: number, date: string) {
  let left = cents(amount)
  const rows = [...advances].sort((a, b) => a.date.localeCompare(b.date)).flatMap((advance) => {
    const part = Math.min(left, -advance.amount)
    left = cents(left - part)
    return part > 0 ? [writeOff(who, advance, document, part, date)] : []
  })
  if (left > 0) refuse(`可核销金额只有${moneyText(cents(amount - left))}元`)
  return rows
}

/** Takes a write-off back: both sides are open again. */
export function cancelWriteOff(who: Who, hxId: unknown) {
  const row = writeOffs.get(who.company, hxId)
  writeOffs.remove(who.company, row)
  if (!row.booked) return
  unbook(who.company, row.document.documentId, row.booked)
  tellBoth(who, row)
}
