/*
 * Pins down the edge cases of paging and range checks: missing, zero and text parameters, pages
 * past the end, and limits with or without a time.
 */
import { expect, test } from 'vitest'
import { between, page } from './lists'

const rows = [1, 2, 3, 4, 5]

// Page '3' of size 2 starts at index 4, leaving [5]; page 4 is past the 3 pages, so it is empty
// but still last.
test.each([
  [{ page: 0, rows: 0 }, rows, true],
  [{}, rows, true],
  [{ page: 0, rows: 2 }, [1, 2], false],
  [{ page: 1, rows: 2 }, [1, 2], false],
  [{ page: '3', rows: '2' }, [5], true],
  [{ page: 4, rows: 2 }, [], true],
])('query %j returns rows %j', (query, list, isLastPage) => {
  expect(page(rows, query)).toMatchObject({ list, isLastPage })
})

test('the first page of an empty list is the last one', () => {
  expect(page([], { page: 1, rows: 15 })).toMatchObject({ list: [], isLastPage: true })
})

// The upper limit cuts the value to its own length, so 18:00 passes '2024-08-31' but not
// '2024-08-31 00:00:00'.
test.each([
  ['2024-08-31 18:00:00', '', '2024-08-31', true],
  ['2024-08-31 18:00:00', '', '2024-08-31 00:00:00', false],
  ['2024-08-31 18:00:00', '2024-09-01', '', false],
  [200, '', '100', false],
  [200, 100, null, true],
])('%s between "%s" and "%s" is %s', (value, from, to, inside) => {
  expect(between(value, from, to)).toBe(inside)
})
