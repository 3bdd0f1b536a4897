/*
 * Runs the write-off offer with a faked balance request, confirmation and navigation, and checks
 * for each balance whether the user is asked and the form replaced.
 */
import { expect, test, vi } from 'vitest'
import { ask } from '@/shell/http'
import { replace } from '@/shell/nav'
import { confirm } from '@/shell/notice'
import { offerWriteOff } from './offerWriteOff'

// Only `ask` is faked. The real `lockWhile` has to stay, because `offerWriteOff` awaits the
// balance through it.
vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), ask: vi.fn() }))
vi.mock('@/shell/notice', () => ({ confirm: vi.fn() }))
vi.mock('@/shell/nav', () => ({ replace: vi.fn() }))

test.each([
  ['an open advance is offered and accepted', 1234.5, true, true],
  ['an open advance is offered and declined', 1234.5, false, false],
  ['nothing is offered without an open advance', 0, true, false],
  ['nothing is offered if the balance cannot be loaded', undefined, true, false],
])('after a submission, %s', async (_case, balance, accepts, redirected) => {
  vi.mocked(ask).mockResolvedValue(balance)
  vi.mocked(confirm).mockClear().mockResolvedValue(accepts)
  // The cases share the fakes, so calls of the previous case must be forgotten before
  // `not.toHaveBeenCalled` and the empty call list mean anything.
  vi.mocked(replace).mockClear()
  expect(await offerWriteOff({ erId: 7, erType: 6, amount: 300.35, payee: { id: 8, kind: 1, subId: '' } })).toBe(redirected)
  if (balance) expect(confirm).toHaveBeenCalledWith(expect.stringContaining('未核销借款1,234.50元'))
  else expect(confirm).not.toHaveBeenCalled()
  expect(vi.mocked(replace).mock.calls).toEqual(
    redirected ? [['expenseChargeOff', expect.objectContaining({ erId: 7, expectAmount: 300.35, skrId: 8 })]] : [],
  )
})
