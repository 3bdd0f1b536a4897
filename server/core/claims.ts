import dayjs from 'dayjs'
import { dayOf, today } from './clock'
import { entries, type Entry } from './ledger'
import { between, sum } from './lists'
import type { Company } from './people'

/** What customers owe and have paid, and the same between the company and its suppliers. */
const settledBy = { receivable: 'received', payable: 'paid' } as const
export type Side = keyof typeof settledBy

/** A document by which something is owed, with all that has been booked on it. */
export interface Claim {
  about: Entry
  entries: Entry[]
}

/**
 * Everything that belongs to a claim stands with it, whomever the money itself names. What was paid ahead belongs to none until
 * it is written off, and money from before the claim settles it on the day of that.
 */
export function claimsOf(company: Company, side: Side, to?: string): Claim[] {
  const claims = new Map<number, Claim>()
  const all = entries(company, [side, settledBy[side]], { to })
  for (const entry of all.filter(({ kind }) => kind === side)) {
    const id = entry.documentId ?? -entry.entryId
    const claim = claims.get(id) ?? { about: entry, entries: [] }
    claims.set(id, claim)
    claim.entries.push(entry)
    // One that was taken back may have come again, and say something else.
    if (!entry.takesBack) claim.about = entry
  }
  for (const entry of all.filter(({ kind }) => kind !== side)) {
    const claim = claims.get(entry.settles ?? 0)
    const since = claim?.about.date ?? ''
    claim?.entries.push(entry.date < since ? { ...entry, date: since } : entry)
  }
  return [...claims.values()]
}

const signed = ({ kind, amount }: Entry) => (kind in settledBy ? amount : -amount)

interface Open {
  claim: Claim
  amount: number
}

/** What is open of each claim at the end of a day; what is due first stands first. */
export const openAt = (claims: Claim[], to: string): Open[] =>
  claims
    .map((claim) => ({ claim, amount: sum(claim.entries.filter(({ date }) => between(date, '', to)), signed) }))
    .filter(({ amount }) => amount)
    .sort((a, b) => (a.claim.about.dueDate ?? '').localeCompare(b.claim.about.dueDate ?? ''))

/** The whole of it. */
export const owedAt = (company: Company, side: Side, to: string) =>
  sum(openAt(claimsOf(company, side, to), to), ({ amount }) => amount)

/** How many days something is overdue at the end of a day, or today if that is still to come. */
function overdueDays({ claim: { about } }: Open, to: string) {
  if (!about.dueDate) return 0
  const limit = dayOf(to) < today() ? dayOf(to) : today()
  return dayjs(limit).diff(dayOf(about.dueDate), 'day')
}

export const overdueAt = (open: Open[], to: string) => open.filter((one) => one.amount > 0 && overdueDays(one, to) > 0)

const AGES = [0, 30, 60, 90, 180, Infinity]

/** The overdue amount by its age: up to 30 days, 60, 90, 180 and above. */
export function ages(open: Open[], to: string) {
  const overdue = overdueAt(open, to).map((one) => ({ ...one, days: overdueDays(one, to) }))
  return AGES.slice(1).map((last, at) =>
    sum(overdue.filter(({ days }) => days > AGES[at] && days <= last), ({ amount }) => amount))
}
