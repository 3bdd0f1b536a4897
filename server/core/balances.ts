import { awaitsApproval } from './approval/documents'
import { now } from './clock'
import { cents, sum } from './lists'
import { moneyText } from './money'
import type { Company } from './people'
import { refuse } from './refusal'
import { onRemove, table } from './store'

/**
 * What can be left of a record: a plan term is settled and what was settled refunded, a document is paid or received, an
 * advance or a receipt is written off, an amount is invoiced; records of spending take surcharges from a contract until they
 * are claimed. Nothing counts these up: what is left follows from the documents that take a part of it.
 */
export type Balance = 'settle' | 'refund' | 'pay' | 'writeOff' | 'invoice' | 'surcharge'

interface Part {
  partId: number
  balance: Balance
  /** The record that it is taken from. */
  fromId: number
  /** The document that takes it. It gives it back when it is refused, cancelled, withdrawn or deleted. */
  taker: number
  /** The document by whose approval it counts. */
  decidedBy: number
  amount: number
  time: string
}

const parts = table<Part, 'partId'>('partId')

/** The parts that documents have taken, the oldest first. */
export const partsOf = (company: Company, fromId: number, balance: Balance) =>
  parts.of(company).filter((part) => part.fromId === fromId && part.balance === balance)

export const taken = (company: Company, fromId: number, balance: Balance) =>
  sum(partsOf(company, fromId, balance), ({ amount }) => amount)

/** Whether a part counts: its document is through its approval. */
export const counts = ({ decidedBy }: Pick<Part, 'decidedBy'>) => !awaitsApproval(decidedBy)

/** As much of it as counts. */
export const settled = (company: Company, fromId: number, balance: Balance) =>
  sum(partsOf(company, fromId, balance).filter(counts), ({ amount }) => amount)

/** What a document has taken, by balance. */
export const takenBy = (company: Company, taker: number, balance?: Balance) =>
  parts.of(company).filter((part) => part.taker === taker && (!balance || part.balance === balance))

interface Wanted {
  fromId: number
  amount: number
  /** The whole of which it is a part. */
  whole: number
  /** How the refusal calls the record. */
  name?: string
}

/** Lets a document take parts, in place of those that it had of this balance. Refuses where less is left. */
export function take(company: Company, taker: number, balance: Balance, wanted: Wanted[], decidedBy = taker) {
  drop(company, taker, balance)
  for (const { fromId, amount, whole, name = '该款项' } of wanted) {
    const left = cents(whole - taken(company, fromId, balance))
    if (cents(amount) > left) refuse(`${name}只剩${moneyText(Math.max(left, 0))}元可用`)
    if (amount) parts.add(company, { balance, fromId, taker, decidedBy, amount: cents(amount), time: now() })
  }
}

function drop(company: Company, taker: number, balance?: Balance) {
  const dropped = takenBy(company, taker, balance)
  for (const part of dropped) parts.remove(company, part)
  return dropped
}

/** Returns what a document has taken: all of it, or its parts of one balance. What was refunded since has to stay. */
export function giveBack(company: Company, taker: number, balance?: Balance) {
  for (const part of drop(company, taker, balance)) {
    if (part.balance !== 'settle' && part.balance !== 'pay') continue
    const left = settled(company, part.fromId, part.balance)
    if (left < taken(company, part.fromId, 'refund')) refuse('其中的款项已退款，请先取消退款单')
  }
}

onRemove((company, id) => giveBack(company, id))
