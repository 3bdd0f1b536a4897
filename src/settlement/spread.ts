import { difference } from '@/components/decimal'

/** Shares an amount out over what is open: in order, each up to its own amount. What gets nothing is left out. */
export function spread<Row extends { amount: number }>(rows: Row[], amount: number) {
  let left = amount
  return rows.flatMap((row) => {
    const part = Math.min(row.amount, left)
    left = difference(left, part)
    return part > 0 ? [{ row, part }] : []
  })
}
