/*
 * Mounts the approver chain and checks how it reacts to a rejected submission and to the company's
 * setting for adding people. The server's answers come from a mocked `call`, while `sendDocument`
 * is the real one.
 */
import { expect, test, vi } from 'vitest'
import { call } from '@/shell/http'
import { mount } from '@/shell/testing'
import { sendDocument } from '../document/send'
import ApproverChain from './ApproverChain.vue'

// Replaces `call` alone; the module's other exports stay real for the code that imports them.
vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), call: vi.fn() }))
vi.mock('@/shell/notice', () => ({ toast: vi.fn() }))

test('the form scrolls to the approvers if the server reports a missing approver, and after no other error', async () => {
  const { host } = await mount(ApproverChain, { chain: { people: { approvers: [{ type: 8, verifierId: 3 }], copies: [] } } })
  // One mock counts over both rounds: still 0 after the first error, 1 after the second.
  const scroll = vi.fn()
  host.querySelector('section')!.scrollIntoView = scroll
  for (const [message, times] of [['合同编号已存在', 0], ['请先选择审批人', 1]] as const) {
    vi.mocked(call).mockResolvedValueOnce({ status: 500, message, data: null })
    await sendDocument('/submit')
    expect(scroll).toHaveBeenCalledTimes(times)
  }
})

test.each([
  [false, 0], [true, 2],
])('if the company has turned off adding people, `alwaysAdds` %s leads to %i add buttons', async (alwaysAdds, buttons) => {
  // Stored before mounting, so that the component finds it from its first render.
  sessionStorage.setItem('isAddsp', '0')
  const { host } = await mount(ApproverChain, { chain: { people: { approvers: [], copies: [] }, alwaysAdds } })
  expect(host.querySelectorAll('[aria-label^=添加]')).toHaveLength(buttons)
})
