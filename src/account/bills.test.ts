/*
 * Checks the texts that an inbox row shows for its amount and its status. Both functions work on
 * plain rows, but the amount also depends on the permissions in the session, which is therefore
 * set up anew before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { applySession, signOut, type LoginUser } from '@/shell/session'
import { amountText, billStatus } from './bills'
import type { BillAllRow } from './records'

const bill = (billType: number, amount: unknown, billStatus = 0) => ({ billType, amount, billStatus }) as BillAllRow

beforeEach(() => {
  signOut()
  applySession({ id: 1, token: 'one', permissions: ['data:purchase:money:menu'], customOptions: [] } as unknown as LoginUser)
})

// Permission is checked before the value, so an empty amount of type 7 gives '***' and not '--'.
test.each([
  ['a sales contract without permission is masked, even if it is empty', 7, null, '***'],
  ['a purchase contract with permission is shown', 5, '1234.5', '1,234.50'],
  ['an advance needs no permission', 3, 88, '88.00'],
  ['an advance of 0 is shown as --', 3, 0, '--'],
])('amount: %s', (_name, kind, amount, text) => expect(amountText(bill(kind, amount))).toBe(text))

// Pattern order matters: 已驳回 is caught by 驳回 before 已 could make it done. 已中止 is barred from done
// and does not end in 中, so it has no meaning.
test.each([
  [3, 8, '已驳回', 'refused'],
  [3, 7, '部分核销', 'running'],
  [1, 1, '未收款', 'waiting'],
  [1, 3, '全部收款', 'done'],
  [7, 3, '执行中', 'running'],
  [7, 7, '已中止', undefined],
  [2, 9, '其他', undefined],
  [14, 1, '', undefined],
])('document type %i with status %i has the status text "%s"', (kind, status, text, meaning) =>
  expect(billStatus(bill(kind, 0, status))).toEqual({ text, meaning }))
