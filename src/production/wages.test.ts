/*
 * Tests how wages are loaded page by page, grouped and limited to a period. The request function
 * is replaced by a mock that hands out prepared pages, so the tests can count the requests as well
 * as the rows.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { allWages, daysOf, groupKeys } from './wages'

/**
 * `vi.mock` is moved above the imports, so the mock it returns has to be created by `vi.hoisted`
 * to exist by then.
 */
const totals = vi.hoisted(() => vi.fn())
vi.mock('./api', () => ({ wageTotals: totals }))

const rows = (from: number, count: number) => Array.from({ length: count }, (_, at) => ({ hsId: from + at, rowsType: 1 }))
const ok = (data: object[]) => ({ status: 200, message: '', data })

beforeEach(() => totals.mockReset())

// In the second case, 12 rows exceed the page size of 10, so a second request follows. It adds no
// new keys, which ends the loop.
test.each([
  ['a page that is not full', [rows(1, 10), rows(11, 4)], 14, 2],
  ['a page that only repeats rows, if the server returns all at once', [rows(1, 12), rows(1, 12)], 12, 2],
  ['an empty first page', [[]], 0, 1],
])('loading all wages stops at %s', async (_, pages, count, requests) => {
  for (const page of pages) totals.mockResolvedValueOnce(ok(page))
  expect([listed(await allWages({ type: 1 })).length, totals.mock.calls.length]).toEqual([count, requests])
})

const listed = ({ data }: { data: unknown }) => data as object[]

test('an employee and a partner with the same id are separate groups, also on the levels below', async () => {
  totals.mockResolvedValueOnce(ok([{ hsId: 7, rowsType: 1 }, { hsId: 7, rowsType: 2 }]))
  expect(listed(await allWages({})).length).toBe(2)
  expect(groupKeys({ type: 1, id: 7, userType: 2 })).toEqual({ principal: 7, principalType: 2 })
  expect(groupKeys({ type: 3, id: 9 })).toEqual({ projectId: 9, principalType: undefined })
})

test('the period is the current month unless both days are given', () => {
  // Month 1 is February, and 2024 is a leap year, hence the 29th.
  vi.useFakeTimers({ now: new Date(2024, 1, 10) })
  const month = { from: '2024-02-01', to: '2024-02-29' }
  expect([daysOf({ startTime: 0, endTime: 0 }), daysOf({ startTime: '2024-01-05', endTime: '0' })]).toEqual([month, month])
  expect(daysOf({ startTime: '2024-01-05', endTime: '2024-01-06' })).toEqual({ from: '2024-01-05', to: '2024-01-06' })
  vi.useRealTimers()
})
