/*
 * Checks how quantity, price and amount stay consistent when one of them is changed. `retype` and
 * `divide` write to the line they are given, while `withoutLots` returns copies of the lines it
 * empties, so the tests compare either the line itself or the result.
 */
import { expect, test } from 'vitest'
import type { AttributeRecord } from '../attributes/records'
import { divide, retype, withoutLots, type Figure } from './lines'
import type { GoodsLine, GoodsSettings } from './settings'

/**
 * The amount is passed in, not calculated, so a case can start from one that differs from the
 * product, such as 3 × 33.33 with 100.
 */
const line = (quantity: number, price: number | string, amount: number): GoodsLine =>
  ({ serviceId: 1, serviceName: '输送带', openAttri: 1, quantity, price, amount })
const rows = (...quantities: number[]) => quantities.map((quantity) => ({ quantity, list: [], code: '' }) as AttributeRecord)
const figures = ({ quantity, price, amount }: GoodsLine) => [quantity, price, amount]

// Without a price, `retype` returns early: otherwise quantity 2 times price 0 would replace the
// typed amount 50 by 0.
test.each<[title: string, before: GoodsLine, figure: Figure, typed: number, amountTyped: boolean, after: unknown[]]>([
  ['the amount follows the quantity, to the cent', line(1, 33.335, 33.34), 'quantity', 3, false, [3, 33.335, 100.01]],
  ['the amount follows the price', line(3, 1, 3), 'price', 0.1, false, [3, 0.1, 0.3]],
  ['the quantity follows a typed amount', line(1, 100, 100), 'amount', 250, true, [2.5, 100, 250]],
  ['the amount of a reduced quantity is rounded to the cent', line(3, 100 / 3, 100), 'quantity', 2, true, [2, 100 / 3, 66.67]],
  ['the amount of the full quantity has no rounding error', line(2, 100 / 3, 66.67), 'quantity', 3, true, [3, 100 / 3, 100]],
  ['without a price a new quantity keeps the typed amount', line(1, 0, 50), 'quantity', 2, true, [2, 0, 50]],
  ['without a price a new amount keeps the quantity', line(1, 0, 50), 'amount', 80, true, [1, 0, 80]],
  ['typing the same value again changes nothing', line(3, 33.33, 100), 'quantity', 3, false, [3, 33.33, 100]],
])('%s', (_title, goods, figure, typed, amountTyped, after) => {
  retype(goods, figure, typed, { amountTyped })
  expect(figures(goods)).toEqual(after)
})

// The second case needs a decimal sum, since 0.1 + 0.2 in floating point is not exactly 0.3.
test.each([
  [[3, 2], [5, 4, 20]],
  [[0.1, 0.2], [0.3, 4, 1.2]],
  [[], [0, 4, 0]],
])('the quantity is the sum of the attribute rows %j', (quantities, after) => {
  const goods = line(7, 4, 28)
  divide(goods, rows(...quantities))
  expect(figures(goods)).toEqual(after)
})

test('withoutLots removes chosen lots, but no attribute rows that the user typed', () => {
  const chosen = { ...line(5, 4, 20), attributeList: rows(5) }
  const plain = { ...line(5, 4, 20), openAttri: 0 }
  // Both calls share the two lines, so the second also shows that `chosen` kept its quantity of 5.
  const after = (attributes: GoodsSettings['attributes']) =>
    withoutLots([chosen, plain], { title: '', quantity: '', attributes }).map(figures)
  expect(after('lots')).toEqual([[0, 4, 0], [5, 4, 20]])
  expect(after('typed')).toEqual([[5, 4, 20], [5, 4, 20]])
})
