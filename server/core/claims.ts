import dayjs from 'dayjs'
import { dayOf, today } from './clock'
import { entries, type Entry } from './ledger'
import { between, sum } from './lists'
import type { Company } from './people'

/** Ledger kinds of claims, with the kind of the payments that settle them. */
const settledBy = { receivable: 'received', payable: 'paid' } as const
export type Side = keyof typeof settledBy

/** A receivable or payable document, with its own ledger entries and those of its payments. */
export interface Claim {
  /** The entry that booked the claim itself. */
  about: Entry
  entries: Entry[]
}

/**
 * Groups ledger entries by claim. A payment belongs to the claim that it settles, even if it names another partner. Advances are
 * left out until they are written off. A payment dated before its claim counts on the date of the claim.
 */
export function claimsOf(company: Company, side: Side, to?: string): Claim[] {
  const claims = new Map<number, Claim>()
  const all = entries(company, [side, settledBy[side]], { to })
  for (const entry of all.filter(({ kind }) => kind === side)) {
    const id = entry.documentId ?? -entry.entryId
    const claim = claims.get(id) ?? { about: entry, entries: [] }
    claims.set(id, claim)
    claim.entries.push(entry)
    // A reversed claim may have been booked again with other data: the latest entry applies.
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

/** Claims with an open amount at the end of a day, the earliest due date first. */
export const openAt = (claims: Claim[], to: string): Open[] =>
  claims
    .map((claim) => ({ claim, amount: sum(claim.entries.filter(({ date }) => between(date, '', to)), signed) }))
    .filter(({ amount }) => amount)
    .sort((a, b) => (a.claim.about.dueDate ?? '').localeCompare(b.claim.about.dueDate ?? ''))

/** Total open amount at the end of a day. */
export const owedAt = (company: Company, side: Side, to: string) =>
  sum(openAt(claimsOf(company, side, to), to), ({ amount }) => amount)

/** Days overdue at the end of a day. A future day counts as today. */
function overdueDays({ claim: { about } }: Open, to: string) {
  if (!about.dueDate) return 0
  const limit = dayOf(to) < today() ? dayOf(to) : today()
  return dayjs(limit).diff(dayOf(about.dueDate), 'day')
}

export const overdueAt = (open: Open[], to: string) => open.filter((one) => one.amount > 0 && overdueDays(one, to) > 0)

const AGES = [0, 30, 60, 90, 180, Infinity]

/** Overdue amounts by age: up to 30, 60, 90 and 180 days, and above. */
export function ages(open: Open[], to: string) {
  const overdue = overdueAt(open, to).map((one) => ({ ...one, days: overdueDays(one, to) }))
  return AGES.slice(1).map((last, at) =>
    sum(overdue.filter(({ days }) => days > AGES[at] && days <= last), ({ amount }) => amount))
}
