import { awaitsApproval } from './approval/documents'
import { takenAmount, takeParts, type Balance } from './balances'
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

/** An amount of a paid advance that is offset against a document, which then needs no payment for it. */
interface WriteOff {
  hxId: number
  advance: Side
  document: Side
  amount: number
  writeOffDate: string
  createTime: string
  /** Ledger entries to book as soon as the document is approved. */
  entries: NewEntry[]
  /** The booked entries; missing while the document awaits approval. */
  booked?: Entry[]
}

const writeOffs = table<WriteOff, 'hxId'>('hxId')

/** Write-offs of an advance, or of the document that they were offset against. */
export const writeOffsOf = (company: Company, documentId: number) =>
  writeOffs.of(company).filter((row) => [row.advance.documentId, row.document.documentId].includes(documentId))

/**
 * A loan offset against the employee's own report is a single `writtenOff` entry. Any other write-off is booked as if the
 * advance had been returned and the document paid.
 */
function entriesOf(advance: Debt, document: Debt, amount: number, date: string): NewEntry[] {
  const { documentId } = document
  if (advance.books.kind === 'repaid' && document.books.employeeId === advance.partyId) {
    return [{ kind: 'writtenOff', amount, employeeId: advance.partyId, documentId, date }]
  }
  return [moneyEntry(advance, -amount, { documentId, date }), moneyEntry(document, amount, { documentId, date })]
}

function updateBoth({ company, user }: Who, { advance, document }: WriteOff) {
  for (const { kind, documentId } of [advance, document]) debtChanged(company, kind, documentId, user)
}

function bookWriteOff(who: Who, row: WriteOff) {
  row.booked = row.entries.map((entry) => book(who.company, entry))
  updateBoth(who, row)
}

/** Called on approval of a document, to book the write-offs that were entered while it awaited approval. */
export function bookPendingWriteOffs(who: Who, documentId: number) {
  for (const { hxId } of writeOffsOf(who.company, documentId).filter(({ booked }) => !booked)) {
    bookWriteOff(who, writeOffs.get(who.company, hxId))
  }
}

/** Offsets an amount of an advance (a debt of kind `lent`) against a document. This reduces the open amount of both. */
export function writeOff(who: Who, advance: Debt, document: Debt, amount: number, date: string) {
  if (amount <= 0) refuse('核销金额应大于0')
  const { company } = who
  const side = ({ kind, documentId, documentNo, category }: Debt): Side => ({ kind, documentId, documentNo, category })
  const row = writeOffs.add(company, {
    advance: side(advance), document: side(document), amount: cents(amount), writeOffDate: date, createTime: now(),
    entries: entriesOf(advance, document, cents(amount), date),
  })
  const part = ({ documentId: fromId, documentNo: name, amount: open }: Debt, balance: Balance) => {
    const whole = Math.abs(open) + takenAmount(company, fromId, balance)
    takeParts(company, row.hxId, balance, [{ fromId, name, amount, whole }], document.documentId)
  }
  part(advance, 'writeOff')
  part(document, 'pay')
  if (!awaitsApproval(document.documentId)) bookWriteOff(who, row)
  return row
}

/**
 * Reserves an amount for a document from several advances, in their order, until it is written off. Returns the part of the
 * amount that the advances do not cover.
 */
export function reserveAdvances(company: Company, documentId: number, advances: Debt[], amount: number) {
  let left = amount
  takeParts(company, documentId, 'writeOff', advances.map(({ documentId: fromId, documentNo: name, amount: open }) => {
    const part = Math.min(left, -open)
    left = cents(left - part)
    return { fromId, name, amount: part, whole: takenAmount(company, fromId, 'writeOff') - open }
  }))
  return left
}

/** Offsets an amount of several advances against a document, using the oldest advance first. */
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

/** Cancels a write-off. Its amount is open again on both sides. */
export function cancelWriteOff(who: Who, hxId: unknown) {
  const row = writeOffs.get(who.company, hxId)
  writeOffs.remove(who.company, row)
  if (!row.booked) return
  unbook(who.company, row.document.documentId, row.booked)
  updateBoth(who, row)
}
