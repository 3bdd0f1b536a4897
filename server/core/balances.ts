import { awaitsApproval } from './approval/documents'
import { now } from './clock'
import { cents, sum } from './lists'
import { moneyText } from './money'
import type { Company } from './people'
import { refuse } from './refusal'
import { onRemove, table } from './store'

/**
 * Balances of a record from which other documents take parts. The remaining amount is never stored, but calculated from these
 * parts.
 * - `settle`: plan terms that are settled
 * - `refund`: settled amounts that are refunded
 * - `pay`: documents that are paid or received
 * - `writeOff`: advances and receipts that are written off
 * - `invoice`: amounts that are invoiced
 * - `surcharge`: spending on a contract until an expense report claims it
 */
export type Balance = 'settle' | 'refund' | 'pay' | 'writeOff' | 'invoice' | 'surcharge'

interface Part {
  partId: number
  balance: Balance
  /** The record whose balance is reduced. */
  fromId: number
  /** The document that takes the part, until it is rejected, cancelled, withdrawn or deleted. */
  taker: number
  /** The document whose approval the part depends on. */
  decidedBy: number
  amount: number
  time: string
}

const parts = table<Part, 'partId'>('partId')

/** Parts taken from a balance, the oldest first. */
export const partsOf = (company: Company, fromId: number, balance: Balance) =>
  parts.of(company).filter((part) => part.fromId === fromId && part.balance === balance)

export const takenAmount = (company: Company, fromId: number, balance: Balance) =>
  sum(partsOf(company, fromId, balance), ({ amount }) => amount)

/** False while the part depends on a pending approval. */
export const counts = ({ decidedBy }: Pick<Part, 'decidedBy'>) => !awaitsApproval(decidedBy)

/** Like `takenAmount`, but without parts that depend on a pending approval. */
export const settled = (company: Company, fromId: number, balance: Balance) =>
  sum(partsOf(company, fromId, balance).filter(counts), ({ amount }) => amount)

/** Parts taken by a document, from one balance or all. */
export const takenBy = (company: Company, taker: number, balance?: Balance) =>
  parts.of(company).filter((part) => part.taker === taker && (!balance || part.balance === balance))

interface Wanted {
  fromId: number
  amount: number
  /** The full balance, before any parts are taken. */
  whole: number
  /** Name of the record in the error message. */
  name?: string
}

/** Takes parts for a document, replacing its previous parts of this balance. Refuses if the remaining amount is too low. */
export function takeParts(company: Company, taker: number, balance: Balance, wanted: Wanted[], decidedBy = taker) {
  drop(company, taker, balance)
  for (const { fromId, amount, whole, name = '该款项' } of wanted) {
    const left = cents(whole - takenAmount(company, fromId, balance))
    if (cents(amount) > left) refuse(`${name}只剩${moneyText(Math.max(left, 0))}元可用`)
    if (amount) parts.add(company, { balance, fromId, taker, decidedBy, amount: cents(amount), time: now() })
  }
}

function drop(company: Company, taker: number, balance?: Balance) {
  const dropped = takenBy(company, taker, balance)
  for (const part of dropped) parts.remove(company, part)
  return dropped
}

/** Releases the parts taken by a document, from one balance or all. Refuses if they have been refunded since. */
export function releaseParts(company: Company, taker: number, balance?: Balance) {
  for (const part of drop(company, taker, balance)) {
    if (part.balance !== 'settle' && part.balance !== 'pay') continue
    const left = settled(company, part.fromId, part.balance)
    if (left < takenAmount(company, part.fromId, 'refund')) refuse('其中的款项已退款，请先取消退款单')
  }
}

onRemove((company, id) => releaseParts(company, id))
