import { difference } from '@/components/decimal'

/** Distributes an amount over open rows in order, each up to its own amount. Rows that get nothing are left out. */
export function spread<Row extends { amount: number }>(rows: Row[], amount: number) {
  let left = amount
  return rows.flatMap((row) => {
    const part = Math.min(row.amount, left)
    left = difference(left, part)
    return part > 0 ? [{ row, part }] : []
  })
}
