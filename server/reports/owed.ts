import dayjs from 'dayjs'
import { between, cents, entries, sum, today, type Company, type Entry } from '../core'

/** What customers owe and have paid, and the same between the company and its suppliers. */
const settledBy = { receivable: 'received', payable: 'paid' } as const
export type Side = keyof typeof settledBy

/** A document by which something is owed, or money that was paid ahead, with all that has been booked on it. */
export interface Claim {
  about: Entry
  entries: Entry[]
}

/** Everything that belongs to a claim stands with it, whomever the money itself names. */
export function claimsOf(company: Company, side: Side, to?: string): Claim[] {
  const claims = new Map<number, Claim>()
  const all = entries(company, [side, settledBy[side]], { to })
  const add = (id: number, entry: Entry) => {
    const claim = claims.get(id)
    if (claim) claim.entries.push(entry)
    else claims.set(id, { about: entry, entries: [entry] })
  }
  for (const entry of all) if (entry.kind === side) add(entry.documentId ?? -entry.entryId, entry)
  for (const entry of all) if (entry.kind !== side) add(entry.settles ?? -entry.entryId, entry)
  return [...claims.values()]
}

const signed = ({ kind, amount }: Entry) => (kind in settledBy ? amount : -amount)

export interface Open {
  claim: Claim
  amount: number
}

/** What is open of each claim at the end of a day. What was paid ahead settles the oldest of its contract, or its partner's. */
export function openAt(claims: Claim[], to: string): Open[] {
  const open = claims
    .map((claim) => ({ claim, amount: sum(claim.entries.filter(({ date }) => between(date, '', to)), signed) }))
    .filter(({ amount }) => amount)
    .sort((a, b) => (a.claim.about.dueDate ?? '').localeCompare(b.claim.about.dueDate ?? ''))
  const same = (a: Entry, b: Entry) => a.contractId === b.contractId && (!!a.contractId || a.partnerId === b.partnerId)
  for (const ahead of open.filter(({ amount }) => amount < 0)) {
    for (const due of open) {
      if (due.amount <= 0 || !ahead.amount || !same(due.claim.about, ahead.claim.about)) continue
      const part = Math.min(due.amount, -ahead.amount)
      due.amount = cents(due.amount - part)
      ahead.amount = cents(ahead.amount + part)
    }
  }
  return open.filter(({ amount }) => amount)
}

/** How many days something is overdue at the end of a day, or today if that is still to come. */
function overdueDays({ claim: { about } }: Open, to: string) {
  if (!about.dueDate) return 0
  const limit = to.slice(0, 10) < today() ? to.slice(0, 10) : today()
  return dayjs(limit).diff(about.dueDate.slice(0, 10), 'day')
}

export const overdueAt = (open: Open[], to: string) => open.filter((one) => one.amount > 0 && overdueDays(one, to) > 0)

const AGES = [0, 30, 60, 90, 180, Infinity]

/** The overdue amount by its age: up to 30 days, 60, 90, 180 and above. */
export function ages(open: Open[], to: string) {
  const overdue = overdueAt(open, to).map((one) => ({ ...one, days: overdueDays(one, to) }))
  return AGES.slice(1).map((last, at) =>
    sum(overdue.filter(({ days }) => days > AGES[at] && days <= last), ({ amount }) => amount))
}
