import { shallowReactive } from 'vue'
import { difference, sum, type Num } from '@/components/decimal'
import { keyOf, type Tickable } from '@/components/list/ticks'

interface Settings<Row> {
  id: (row: Row) => number | string
  /** What is shared out. Without it each row takes what the user types. */
  amount?: () => Num
  /** What is open on a row, with what the document holds of it already: it takes no more. Undefined where nothing limits it. */
  open: (row: Row) => Num
  /**
   * Every tick shares the amount out anew, in the order of ticking. Otherwise a row keeps its share, a newly ticked one
   * is offered the rest, and once there is none no more can be ticked.
   */
  anew?: boolean
  /** Rows for which the user types the amount; nothing is proposed. */
  typed?: (row: Row) => boolean
}

export interface Shares<Row> extends Tickable<Row> {
  /** The most that a row can take. */
  most(row: Row): number
  /** The share of a row: 0 unless it is ticked. */
  of(row: Row): Num
  /** Gives a row a share, and ticks it. */
  give(row: Row, amount: Num): void
  clear(): void
  /** The ticked rows with their shares, in the order of ticking. */
  readonly list: { row: Row; amount: Num }[]
  readonly total: number
  /** What of the amount is not shared out. */
  readonly rest: number
}

/** Shares an amount out over ticked rows: the terms of a plan, receipts, advances. */
export function useShares<Row extends object>({ id: idOf, amount, open, anew, typed }: Settings<Row>): Shares<Row> {
  const id = (row: Row) => keyOf(row, idOf(row))
  const given = shallowReactive(new Map<unknown, { row: Row; amount: Num }>())

  const fitting = (row: Row, left: number) => Math.max(Math.min(left, shares.most(row)), 0)

  function shareAnew() {
    let left = Number(amount?.())
    for (const [key, { row }] of given) {
      const share = fitting(row, left)
      given.set(key, { row, amount: share })
      left = difference(left, share)
    }
  }

  const shares: Shares<Row> = {
    most: (row) => {
      const limit = open(row)
      return limit === undefined ? Infinity : Number(limit) || 0
    },
    has: (row) => given.has(id(row)),
    locked: (row) => !anew && shares.rest <= 0 && !shares.has(row),
    of: (row) => given.get(id(row))?.amount ?? 0,
    give: (row, share) => void given.set(id(row), { row, amount: share }),
    clear: () => given.clear(),

    toggle(row) {
      if (shares.locked(row)) return
      if (!given.delete(id(row))) shares.give(row, anew || typed?.(row) ? 0 : fitting(row, shares.rest))
      if (anew) shareAnew()
    },

    get list() {
      return [...given.values()]
    },
    get total() {
      return sum(shares.list.map((one) => one.amount))
    },
    get rest() {
      return amount ? difference(amount(), shares.total) : Infinity
    },
  }
  return shares
}
