/*
 * Checks that checkRules stops at the first failure and reports only that one, and compares the
 * patterns of tester with sample texts. Validators may answer directly or with a promise, since
 * each result is awaited.
 */
import { expect, test, vi } from 'vitest'
import { tester } from './tester'
import { checkRules } from './verify'

test('rules are checked in their order up to the first that fails', async () => {
  const later = vi.fn(() => true)
  const tell = vi.fn()
  const rules = {
    title: [{ required: true, message: '请输入摘要' }],
    amount: [
      { validator: (amount: number) => Promise.resolve(amount > 0), message: '请输入金额' },
      { validator: later, message: '' },
    ],
    lines: [{ required: true, message: '请添加明细' }],
  }
  // The title passes and amount 0 fails, so neither `later` nor the empty lines are looked at.
  expect(await checkRules(rules, { title: '装修', amount: 0, lines: [] }, tell)).toBe(false)
  expect(tell.mock.calls).toEqual([['请输入金额']])
  expect(later).not.toHaveBeenCalled()

  expect(await checkRules(rules, { title: '装修', amount: 1, lines: [] }, tell)).toBe(false)
  expect(tell).toHaveBeenLastCalledWith('请添加明细')
  // One empty object is enough for `required`, since only the list itself must have an entry.
  expect(await checkRules(rules, { title: '装修', amount: 1, lines: [{}] as never[] }, tell)).toBe(true)
})

test.each([
  ['int', '10 1', '0 012 1.5 -1'],
  ['number', '007 12', '1.0 a'],
  ['price', '007 0.5 0.25 12.5 3.141592', '0.125 .5 5. 3.1415926 -1'],
  ['mobile', '13812345678 19912345678 16212345678', '14212345678 19412345678 1381234567 138123456789'],
] as const)('%s takes %s and refuses %s', (name, good, bad) => {
  for (const text of good.split(' ')) expect(tester[name].test(text), text).toBe(true)
  // For mobile numbers, 142 and 194 are prefixes outside the pattern, and the last two samples
  // have 10 and 12 digits instead of 11.
  for (const text of bad.split(' ')) expect(tester[name].test(text), text).toBe(false)
})

test('nothing typed is no digit too many, and blanks are empty', () => {
  expect([tester.number.test(''), tester.empty.test('   '), tester.empty.test('   '), tester.empty.test(' a')]).toEqual([
    true, true, true, false,
  ])
})
