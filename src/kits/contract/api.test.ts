/*
 * Checks that `readContract` turns null or missing lists into empty ones and takes terms and files
 * from whichever field has rows.
 */
import { expect, test, vi } from 'vitest'
import { readContract } from './api'

test('a loaded contract has all lists, even if the server omits one or returns it in another field', async () => {
  const [term, file] = [{ termName: '首付' }, { url: '/a.png' }]
  // `sevo` is present but empty, so the terms must be chosen by rows, not by presence.
  const stored = { sellsOrderId: 12, definedList: null, sevo: [], ses: [term], attachs: null, fjList: [file] }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, message: '', data: stored })))
  const { data } = await readContract(12, { docType: 2 })
  expect(data).toMatchObject({ sellsOrderId: 12, definedList: [], devo: [], sevo: [term], attachs: [file], fjList: [file] })
})
