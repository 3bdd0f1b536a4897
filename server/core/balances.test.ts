/*
 * Tests that the parts taken from a balance of 100 cannot exceed it, that a second request of the
 * same document replaces its first, and that balances are kept apart.
 */
import { beforeEach, expect, test } from 'vitest'
import { releaseParts, takenAmount, takeParts } from './balances'
import { companies } from './people'
import { signIn } from '../testing'

const TERM = 7_000_001
const [REPORT, OTHER] = [7_000_002, 7_000_003]
const want = (amount: number) => [{ fromId: TERM, amount, whole: 100, name: '质保金' }]

beforeEach(async () => {
  await signIn('13800000001')
})

test('a document takes at most the remaining amount, can change its own part, and releases it', () => {
  const [company] = companies
  takeParts(company, REPORT, 'settle', want(60))
  expect(() => takeParts(company, OTHER, 'settle', want(40.01))).toThrow('质保金只剩40.00元可用')
  // 99.9 fits because the 60 taken before by `REPORT` is dropped first; otherwise only 40 would be
  // left.
  takeParts(company, REPORT, 'settle', want(99.9))
  expect(takenAmount(company, TERM, 'settle')).toBe(99.9)
  expect(takenAmount(company, TERM, 'invoice')).toBe(0)
  releaseParts(company, REPORT)
  expect(takenAmount(company, TERM, 'settle')).toBe(0)
})
