/*
 * Feeds the reload of chosen rows with made-up list answers and compares the result with the term
 * chosen at an amount of 100.
 */
import { expect, test } from 'vitest'
import { checkUnchanged, refreshOpenAmounts } from './openAmounts'

const term = (settlementId: number, amount: number) => ({ settlementId, sellsOrderNo: 'CG1', amount })
const chosen = [term(1, 100)]

// A settled term is missing from the answer, so its amount is undefined instead of 100 and counts
// as changed. With status 500 the chosen rows come back as they are, so nothing differs.
test.each([
  ['unchanged', 200, [term(1, 100), term(2, 50)], false],
  ['settled in part', 200, [term(1, 40), term(2, 50)], true],
  ['settled completely and no longer in the list', 200, [term(2, 50)], true],
  ['not readable for the user', 500, [], false],
])('checkUnchanged returns a message only for terms with a changed amount: %s', async (_case, status, list, changed) => {
  const source = async () => ({ status, message: '', data: { list, isLastPage: true } })
  expect(!!(await checkUnchanged(source, chosen))).toBe(changed)
})

test('a reloaded row keeps the fields that the screen has added to it', async () => {
  const marked = { ...term(1, 100), isKhx: true }
  // The reloaded row lacks `isKhx`; the cast just satisfies the shared row type.
  const list = [term(1, 40)] as (typeof marked)[]
  const source = async () => ({ status: 200, message: '', data: { list, isLastPage: true } })
  expect(await refreshOpenAmounts(source, [marked], 'settlementId', 'sellsOrderNo')).toEqual([{ ...marked, amount: 40 }])
})
