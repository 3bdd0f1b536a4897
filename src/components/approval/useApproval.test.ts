/*
 * Runs the approval logic in an effect scope with requests, navigation and the opinion box
 * replaced, then checks whether a decision reloads the document or leaves it, and who may decide.
 * The session user is 8, the named approver, while the creator is 3.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import { call } from '@/shell/http'
import { returnTo } from '@/shell/nav'
import { useSession } from '@/shell/session'
import { useApproval } from './useApproval'

vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), call: vi.fn() }))
vi.mock('@/shell/nav', () => ({ useParams: () => ({}), returnTo: vi.fn() }))
vi.mock('@/shell/notice', () => ({ toast: vi.fn() }))
vi.mock('./opinion', () => ({ newOpinion: () => ({}), askDecision: async () => ({ opinion: '同意' }) }))

test.each([
  ['that succeeds returns to the list', 200, 0, 1],
  ['that the server rejects reloads the document once', 500, 1, 0],
  ['without an answer reloads the document once', 0, 1, 0],
])('a decision %s', async (_what, status, reads, leaves) => {
  // The mock is shared by all rows, so the return counted in the first row would otherwise show up
  // in the next.
  vi.mocked(returnTo).mockClear()
  vi.mocked(call).mockResolvedValue({ status, message: '', data: [] })
  useSession().userId = 8
  const reload = vi.fn()
  const doc = shallowRef({ id: 1, userId: 3, verifierUser: { userId: 8, wfvtId: 5 } })
  const scope = effectScope()
  await scope.run(() => useApproval('expense', doc, { id: 'id', creator: 'userId', reload }))!.agree()
  // The watcher that reloads after a refusal runs in Vue's next flush, so the count is complete
  // only after this tick.
  await nextTick()
  scope.stop()
  expect([reload.mock.calls.length, vi.mocked(returnTo).mock.calls.length]).toEqual([reads, leaves])
})

// The string '5' passes because the status is converted to a number before it is compared with
// `waiting`.
test.each([
  [{}, 1, true],
  [{ waiting: 5 }, 1, false],
  [{ waiting: 5 }, '5', true],
])('with the settings %j, the named approver of a document in status %j can decide: %s', (settings, status, decides) => {
  useSession().userId = 8
  vi.mocked(call).mockResolvedValue({ status: 200, message: '', data: [] })
  const doc = shallowRef({ id: 1, userId: 3, status, verifierUser: { userId: 8, wfvtId: 5 } })
  const scope = effectScope()
  const approval = scope.run(() => useApproval('delivery', doc, { id: 'id', creator: 'userId', reload: vi.fn(), ...settings }))!
  scope.stop()
  expect(approval.isVerifierUser).toBe(decides)
})
