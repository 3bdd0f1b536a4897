/*
 * Plays through the dialogue between server and user when a document is sent. Answers and
 * decisions are queued in advance, and the tests then compare the bodies sent, the questions asked
 * and the final result.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { call } from '@/shell/http'
import { alert, confirm, toast } from '@/shell/notice'
import { sendDocument } from './send'

// Only `call` is replaced: `recordOf` and `showError` stay real, so an error still reaches the
// mocked `toast`.
vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), call: vi.fn() }))
vi.mock('@/shell/notice', () => ({ alert: vi.fn(), confirm: vi.fn(), toast: vi.fn() }))
afterEach(() => void vi.resetAllMocks())

/** Sends a document with these successive answers of the server and decisions of the user. */
async function send(answers: [status: number, message?: string, data?: unknown][], ...decisions: boolean[]) {
  // Each resend takes the next answer. Once the queue is empty `call` gives undefined, so an
  // unexpected further request makes the test fail.
  for (const [status, message = '', data = null] of answers) vi.mocked(call).mockResolvedValueOnce({ status, message, data })
  for (const decision of decisions) vi.mocked(confirm).mockResolvedValueOnce(decision)
  const result = await sendDocument('/save', { amount: '1.00' }, (statement) => `${statement}，确定吗？`)
  return { result, sent: vi.mocked(call).mock.calls.map(([, body]) => body) }
}

test.each([
  [500, '期间已关闭'], [308, '期间已关闭'],
])('over budget: after the user has confirmed, a further error (%i) is only shown', async (status, message) => {
  // The second 308 finds `excessSubmit` already in the body, so it is handled like any other error
  // instead of asking again.
  const { result, sent } = await send([[308, '超预算', { excessSubmit: 0 }], [status, message, { excessSubmit: 0 }]], true)
  expect(sent).toEqual([{ amount: '1.00' }, { amount: '1.00', excessSubmit: true }])
  expect(result).toBeUndefined()
  expect(toast).toHaveBeenCalledWith('期间已关闭')
})

test('a document over a binding budget is not sent again', async () => {
  const { sent } = await send([[308, '超预算', { excessSubmit: 1 }]])
  expect(sent).toHaveLength(1)
  expect(alert).toHaveBeenCalledWith('超预算')
})

test('each warning of the server asks for a confirmation', async () => {
  const { result, sent } = await send([[2012, '', '有未结算金额'], [2017, '有未交付产品'], [200, '', 7]], true, true)
  expect(vi.mocked(confirm).mock.calls.map(([text]) => text)).toEqual(['有未结算金额，确定吗？', '有未交付产品'])
  // The second `force` replaces the first in the body, whereas `asked` keeps 2012 because the
  // outermost call sets it last.
  expect(sent.slice(1)).toEqual([{ amount: '1.00', force: 1 }, { amount: '1.00', force: 2 }])
  expect(result).toMatchObject({ data: 7, asked: 2012 })
})

test('a declined confirmation ends the submission', async () => {
  // `[{}]` matches any body but fixes the length: exactly one request was sent.
  expect(await send([[2012, '', '有未结算金额']], false)).toMatchObject({ result: undefined, sent: [{}] })
})
