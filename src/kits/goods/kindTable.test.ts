/*
 * Checks that editor numbers are unique, since kindInAddress returns the first match.
 */
import { expect, test } from 'vitest'
import { stockKinds } from './kindTable'

test('each editor has a different number in its address', () => {
  const editors = Object.values(stockKinds).flatMap(({ editor }) => editor || [])
  expect(editors).toEqual([...new Set(editors)])
})
