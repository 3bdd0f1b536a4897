/*
 * Checks the quantity to make for different choices of terms, and the quantity proposed for a
 * ticked line.
 */
import { expect, test } from 'vitest'
import { proposed, terms, toMake, usualTerms, type Need } from './needs'

const line = {
  quantity: 100, processInQuantity: 40, inProQuantity: 30, compQuantity: 20, proInvenQuantity: null, totalInvenQuantity: 0.3,
} as Need

test.each([
  [[1, 2, 1], 50],
  [[1, 1, 1], 40],
  [[1, 0, 3], 99.7],
  [[1, 0, 2], 100],
  [[0, 2, 0], -30],
  [[0, 0, 0], 0],
])('the quantity to make depends on the chosen terms %j', (chosen, left) => {
  // `chosen` holds an index into each row of `terms`: [1, 2, 1] gives 100 - 30 - 20 = 50.
  expect(toMake(line, chosen.map((at, term) => terms[term][at]))).toBe(left)
})

test('ticking a line proposes the preset quantity, or else the quantity to make', () => {
  const left = toMake(line, usualTerms)
  // Only a null or undefined preset falls back to 50; an empty one counts as 0.
  expect([proposed(line, left), proposed({ ...line, setQuantity: '' }, left), proposed({ ...line, setQuantity: 7 }, left)])
    .toEqual([50, 0, 7])
  expect(proposed(line, -30)).toBe(0)
})
