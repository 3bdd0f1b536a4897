/*
 * Checks the decimal helpers with values where plain floating-point arithmetic drifts, such as 0.1
 * + 0.2, and with empty, broken and negative input.
 */
import { expect, test } from 'vitest'
import { difference, fixed, product, quotient, round, share, sum, taxSplit, toFraction, toPercent } from './decimal'

test.each([
  ['a sum without drift', sum([0.1, '0.2']), 0.3],
  ['a sum over empty and broken fields', sum([100.1, '', null, undefined, 'abc', '200.25']), 300.35],
  ['a difference', difference(1, 0.9, '0.05'), 0.05],
  ['quantity, price and discount', round(product(3, 33.35, 0.95)), 95.05],
  ['half a cent rounds up', round(1.005), 1.01],
  ['half a negative cent rounds away from zero', round(-1.005), -1.01],
  ['rounding to four places', round('2.34565', 4), 2.3457],
  ['0 divided by 0', quotient(0, 0), 0],
  ['a text with all decimal places', fixed(300.3), '300.30'],
  ['per cent for the server', toFraction(33.33), '0.3333'],
  ['per cent from the server', toPercent('0.3333'), 33.33],
])('%s', (_what, actual, expected) => {
  // Compares exactly, without a tolerance, so even the smallest drift fails.
  expect(actual).toBe(expected)
})

test.each([
  [1000, [1, 1, 1], [333.33, 333.33, 333.34]],
  [1000, [1, 1, 1, 1, 1, 1, 1], [142.86, 142.86, 142.86, 142.86, 142.86, 142.86, 142.84]],
  [-10, [30, 70], [-3, -7]],
  [5, [], []],
])('splits %d by %j without losing a cent', (amount, ratios, parts) => {
  expect(share(amount, ratios)).toEqual(parts)
})

// 100 / 1.13 is about 88.496, rounded to 88.5; the tax is the remaining 11.5, so both add up to
// the gross amount.
test.each([
  [113, 0.13, 13, 100],
  [100, 0.13, 11.5, 88.5],
  [30, 0.06, 1.7, 28.3],
  [100, 0, 0, 100],
])('splits the gross amount %d at the tax rate %d', (gross, rate, tax, untaxed) => {
  expect(taxSplit(gross, rate)).toEqual({ tax, untaxed })
})
