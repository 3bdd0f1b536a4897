import { expect, test, vi } from 'vitest'
import { alert } from '@/shell/notice'
import { tellSplit } from './split'

vi.mock('@/shell/notice', () => ({ alert: vi.fn() }))

test.each([
  [['XS1-1', 'XS1-2'], true], [[], false], [12, false],
])('an answer with %j tells of a split contract: %s', async (data, told) => {
  vi.mocked(alert).mockClear()
  expect(await tellSplit(data)).toBe(told)
  expect(vi.mocked(alert).mock.calls).toEqual(told ? [[expect.stringMatching(/XS1-1\nXS1-2$/)]] : [])
})
