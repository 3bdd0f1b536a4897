/*
 * Checks that line amounts round decimal halves up to the cent and that an empty discount gives
 * zero.
 */
import { expect, test } from 'vitest'
import { lineAmount } from './lines'

test.each([
  [3, 33.35, 95, '95.05'],
  [10, 12.5, 87.5, '109.38'],
  [1, 1.005, 100, '1.01'],
  [3, 39.4, 87.5, '103.43'],
  [2, 100, '', '0.00'],
])('%d pieces at %d, discounted to %s percent, cost %s', (quantity, price, discount, amount) => {
  expect(lineAmount(quantity, price, discount)).toBe(amount)
})
