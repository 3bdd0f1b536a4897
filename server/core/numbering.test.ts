/*
 * Requests numbers as three signed-in users and expects the first two to share one counter while
 * the third starts a separate one.
 */
import { expect, test } from 'vitest'
import { signIn } from '../testing'

test('numbers are unique within a company, and each company has its own series', async () => {
  const [here, alsoHere, there] = await Promise.all(['13800000003', '13800000004', '13800000031'].map(signIn))
  const next = async (ask: typeof here) => (await ask('/api/public/getAutoCode', { autoCode: 'XX' })).data
  const first = await next(here)
  expect(first).toMatch(/^XX\d{8}0001$/)
  // `first` ends in 0001, so this expects 0002.
  expect(await next(alsoHere)).toBe(first.replace(/1$/, '2'))
  expect(await next(there)).toBe(first)
})
