/*
 * Covers the lookup of what is still open for chosen terms, and the message that follows when an
 * amount differs. Each source is a stub that ignores its query and returns one fixed page.
 */
import { expect, test } from 'vitest'
import { openByNow, refuseChanged } from './openByNow'

const term = (settlementId: number, amount: number) => ({ settlementId, sellsOrderNo: 'CG1', amount })
const chosen = [term(1, 100)]

test.each([
  ['as they were chosen', 200, [term(1, 100), term(2, 50)], false],
  ['settled in part', 200, [term(1, 40), term(2, 50)], true],
  ['settled as a whole, so that the next one is offered', 200, [term(2, 50)], true],
  ['unreadable, which is for the server to refuse', 500, [], false],
])('terms that are %s', async (_case, status, list, changed) => {
  const source = async () => ({ status, message: '', data: { list, isLastPage: true } })
  // `refuseChanged` returns a text or undefined, which `!!` turns into the expected flag.
  expect(!!(await refuseChanged(source, chosen))).toBe(changed)
})

test('a row that is read again keeps what its screen has marked it with', async () => {
  const marked = { ...term(1, 100), isKhx: true }
  const list = [term(1, 40)] as (typeof marked)[]
  const source = async () => ({ status: 200, message: '', data: { list, isLastPage: true } })
  // Fields of the new row win over the old ones: 40 replaces 100, while `isKhx` survives because
  // the answer has no such key.
  expect(await openByNow(source, [marked], 'settlementId', 'sellsOrderNo')).toEqual([{ ...marked, amount: 40 }])
})
