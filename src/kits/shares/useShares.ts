import { shallowReactive } from 'vue'
import { difference, sum, type Num } from '@/components/decimal'
import { keyOf, type Tickable } from '@/components/list/ticks'

interface Settings<Row> {
  id: (row: Row) => number | string
  /** The amount to allocate. Without it there is no total to keep to: each row takes the amount that the user types. */
  amount?: () => Num
  /** The limit of a row: its open amount, including the document's current share of it. Undefined: no limit. */
  open: (row: Row) => Num
  /**
   * Allocates the whole amount again on every tick, in the order of ticking. Otherwise ticked rows keep their share, a newly
   * ticked row gets the rest, and no row can be ticked once the rest is 0.
   */
  reallocate?: boolean
  /** True for rows whose amount the user types: they start at 0. */
  typed?: (row: Row) => boolean
}

export interface Shares<Row> extends Tickable<Row> {
  /** The limit of a row; Infinity without one. */
  most(row: Row): number
  /** The share of a row: 0 unless it is ticked. */
  of(row: Row): Num
  /** Sets the share of a row, and ticks it. */
  give(row: Row, amount: Num): void
  clear(): void
  /** The ticked rows with their shares, in the order of ticking. */
  readonly list: { row: Row; amount: Num }[]
  readonly total: number
  /** The part of the amount that is not allocated; negative if the shares exceed it, Infinity without `amount`. */
  readonly rest: number
}

/** Allocates an amount to ticked rows, such as plan terms, receipts or advances. A row's part of the amount is its share. */
export function useShares<Row extends object>({ id: idOf, amount, open, reallocate, typed }: Settings<Row>): Shares<Row> {
  const id = (row: Row) => keyOf(row, idOf(row))
  const given = shallowReactive(new Map<unknown, { row: Row; amount: Num }>())

  const fitting = (row: Row, left: number) => Math.max(Math.min(left, shares.most(row)), 0)

  function allocateAgain() {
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
    locked: (row) => !reallocate && shares.rest <= 0 && !shares.has(row),
    of: (row) => given.get(id(row))?.amount ?? 0,
    give: (row, share) => void given.set(id(row), { row, amount: share }),
    clear: () => given.clear(),

    toggle(row) {
      if (shares.locked(row)) return
      if (!given.delete(id(row))) shares.give(row, reallocate || typed?.(row) ? 0 : fitting(row, shares.rest))
      if (reallocate) allocateAgain()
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
