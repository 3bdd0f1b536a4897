/*
 * Checks that `termsOfReport` adds the field names of contract terms and keeps the original
 * fields.
 */
import { expect, test, vi } from 'vitest'
import { termsOfReport } from './terms'

test('settled terms of a report get the field names of contract terms', async () => {
  const settled = { settlementId: 1, settlementName: '到货款', ratio: 0.6, shouldAmount: 500, alreadyAmount: 100, amount: 300 }
  // Every request gets this answer, so the id 7 is arbitrary.
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: { settlements: [settled] } })))
  const { data } = await termsOfReport(7)()
  expect(data).toEqual([{ ...settled, termName: '到货款', ration: 0.6, wjamount: 500, yjamount: 100 }])
})
