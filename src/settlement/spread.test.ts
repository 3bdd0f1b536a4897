/*
 * Checks `spread`, including that 0.3 less 0.1 leaves exactly 0.2, which plain floating-point
 * subtraction misses.
 */
import { expect, test } from 'vitest'
import { spread } from './spread'

test.each([
  [[60, 40], 70, [60, 10]],
  [[60, 40], 60, [60]],
  [[0.1, 0.2], 0.3, [0.1, 0.2]],
])('with open amounts of %j, %d is distributed as %j', (open, amount, parts) => {
  expect(spread(open.map((one) => ({ amount: one })), amount).map(({ part }) => part)).toEqual(parts)
})
