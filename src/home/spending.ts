/*
 * Turns the spending of a board into chart slices: five by name, the rest as one sum.
 */
import { amountOf } from '@/shell/format'
import type { ErBoard } from './records'

const SHOWN = 5

/** The first types of spending by name, all others together. */
export function spendingSlices({ typeList = [], typeAmountList = [] }: ErBoard) {
  if (!typeAmountList?.length) return []
  // Adds whole cents: 0.1 and 0.2 become 10 + 20, and the slice is 0.3.
  const cents = typeAmountList.slice(SHOWN).reduce<number>((sum, amount) => sum + Math.round(amountOf(amount) * 100), 0)
  return [
    ...typeAmountList.slice(0, SHOWN).map((value, index) => ({ name: typeList[index] ?? '', value })),
    { name: '其他', value: cents / 100 },
  ]
}
