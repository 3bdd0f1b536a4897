/*
 * Checks that tellSplit alerts and returns true only for a filled array.
 */
import { expect, test, vi } from 'vitest'
import { alert } from '@/shell/notice'
import { tellSplit } from './split'

vi.mock('@/shell/notice', () => ({ alert: vi.fn() }))

test.each([
  [['XS1-1', 'XS1-2'], true], [[], false], [12, false],
])('the response %j means that the contract was split: %s', async (data, isSplit) => {
  // Calls recorded in an earlier case would otherwise fail the cases that expect none.
  vi.mocked(alert).mockClear()
  expect(await tellSplit(data)).toBe(isSplit)
  expect(vi.mocked(alert).mock.calls).toEqual(isSplit ? [[expect.stringMatching(/XS1-1\nXS1-2$/)]] : [])
})
