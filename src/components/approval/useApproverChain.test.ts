/*
 * Drives the approver chain with fake timers and requests that stay pending until a test answers
 * them by index. This lets the tests choose the order of answers, repeat a failed request and
 * close the form midway, then check what `ready` returns and which people remain.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive, type EffectScope } from 'vue'
import { call, type Envelope } from '@/shell/http'
import { toast } from '@/shell/notice'
import { useApproverChain } from './useApproverChain'

vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), call: vi.fn() }))
vi.mock('@/shell/notice', () => ({ toast: vi.fn() }))

let scope: EffectScope
/** Functions that answer the pending requests, in the order of sending. */
let answers: ((answer: Partial<Envelope>) => void)[]

beforeEach(() => {
  vi.useFakeTimers()
  answers = []
  vi.mocked(call).mockImplementation(() => new Promise((answer) => answers.push(answer as never)) as never)
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

/**
 * Spreading the form inside the getter reads `amount` there, so changing a reactive form triggers
 * a new request.
 */
const open = (form: { amount: number }) =>
  scope.run(() => useApproverChain({ kind: 'expense' }, () => ({ tabType: 6, ...form })))!
const flow = (flowId: number) => ({ status: 200, data: { flowId, verifierTabs: [{ verifierId: flowId, type: 1 }] } })

test('a late answer for an older amount is ignored, and sending waits for the newest one', async () => {
  const form = reactive({ amount: 100 })
  const chain = open(form)
  form.amount = 5000
  // Lets the watcher start its 300 ms delay. The clock never reaches its end: `ready` sends the
  // waiting request at once.
  await Promise.resolve()
  const ready = chain.ready()
  expect(vi.mocked(call).mock.lastCall?.[1]).toEqual({ category: 2, tabType: 6, amount: 5000 })
  answers[1]!(flow(2))
  expect(await ready).toBe(true)
  answers[0]!(flow(1))
  await vi.advanceTimersByTimeAsync(0)
  expect(chain.workflowInfo().flowId).toBe(2)
})

test('without an answer the document is not sent; after an error, the added people remain and the message is shown', async () => {
  const chain = open({ amount: 1 })
  chain.addApprovers([{ userId: 9, realName: '何舟' }])
  answers[0]!({ status: 0, message: '网络连接失败' })
  await vi.advanceTimersByTimeAsync(0)
  const ready = chain.ready()
  // `ready` repeats a request that got no answer; this lets it get that far, so that `answers[1]`
  // exists.
  await vi.advanceTimersByTimeAsync(0)
  answers[1]!({ status: 0, message: '网络连接失败' })
  expect(await ready).toBe(false)
  expect(toast).toHaveBeenCalledWith('网络连接失败')

  const again = chain.ready()
  await vi.advanceTimersByTimeAsync(0)
  // Status 500 counts as an answer, unlike 0, so the chain is no longer stale and sending is
  // allowed without a flow.
  answers[2]!({ status: 500, message: '没有审批流程' })
  expect(await again).toBe(true)
  expect(chain.message).toBe('没有审批流程')
  expect(chain.workflowInfo()).toMatchObject({ flowId: '', verifierTabs: [{ userId: 9 }] })
})

test('a form that is closed during a request does not block the page, and is not sent', async () => {
  const chain = open({ amount: 1 })
  const ready = chain.ready()
  scope.stop()
  // The answer only ends the wait; the closed scope then makes `ready` return false.
  answers[0]!(flow(1))
  expect(await ready).toBe(false)
})
