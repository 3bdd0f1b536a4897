import { afterEach, expect, test, vi } from 'vitest'
import { call } from '@/shell/http'
import { alert, confirm, toast } from '@/shell/notice'
import { sendDocument } from './send'

vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), call: vi.fn() }))
vi.mock('@/shell/notice', () => ({ alert: vi.fn(), confirm: vi.fn(), toast: vi.fn() }))
afterEach(() => void vi.resetAllMocks())

/** What the server answers one after another, and what the user says to its questions. */
async function send(answers: [status: number, message?: string, data?: unknown][], ...says: boolean[]) {
  for (const [status, message = '', data = null] of answers) vi.mocked(call).mockResolvedValueOnce({ status, message, data })
  for (const said of says) vi.mocked(confirm).mockResolvedValueOnce(said)
  const result = await sendDocument('/save', { amount: '1.00' }, (statement) => `${statement}，确定吗？`)
  return { result, sent: vi.mocked(call).mock.calls.map(([, body]) => body) }
}

test.each([[500, '期间已关闭'], [308, '期间已关闭']])('over budget: a second refusal (%i) is only told', async (status, message) => {
  const { result, sent } = await send([[308, '超预算', { excessSubmit: 0 }], [status, message, { excessSubmit: 0 }]], true)
  expect(sent).toEqual([{ amount: '1.00' }, { amount: '1.00', excessSubmit: true }])
  expect(result).toBeUndefined()
  expect(toast).toHaveBeenCalledWith('期间已关闭')
})

test('over a budget that binds, nothing is sent again', async () => {
  const { sent } = await send([[308, '超预算', { excessSubmit: 1 }]])
  expect(sent).toHaveLength(1)
  expect(alert).toHaveBeenCalledWith('超预算')
})

test('each doubt of the server is a question of its own', async () => {
  const { result, sent } = await send([[2012, '', '有未结算金额'], [2017, '有未交付产品'], [200, '', 7]], true, true)
  expect(vi.mocked(confirm).mock.calls.map(([text]) => text)).toEqual(['有未结算金额，确定吗？', '有未交付产品'])
  expect(sent.slice(1)).toEqual([{ amount: '1.00', force: 1 }, { amount: '1.00', force: 2 }])
  expect(result).toMatchObject({ data: 7, asked: 2012 })
})

test('a no ends it', async () => {
  expect(await send([[2012, '', '有未结算金额']], false)).toMatchObject({ result: undefined, sent: [{}] })
})
