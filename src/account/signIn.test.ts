/*
 * Runs the real sign-in code against queued server answers and looks at what the user would
 * notice: the message shown and the screen opened. Navigation and messages are replaced by mocks,
 * while the session and the storage are real. Each test therefore has to start signed out and with
 * empty mock records.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { beginAtHome, go } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { signOut } from '@/shell/session'
import { enter } from './signIn'

// Vitest moves these calls above the imports, so `signIn` already receives the mocks when it
// loads.
vi.mock('@/shell/nav', () => ({ go: vi.fn(), beginAtHome: vi.fn() }))
vi.mock('@/shell/notice', () => ({ toast: vi.fn(), alert: vi.fn() }))

const user = { id: 5, token: 'one', orgId: 9, realName: '甲', permissions: [], customOptions: [] }
const ok = (data: object) => ({ status: 200, message: '', data })
/**
 * Answer to the first of the two requests: 1 lets `enter` go on to open a session, so it has to be
 * queued before the session's answer.
 */
const may = ok({ selectLogin: 1 })

/**
 * Queues one response per request, in the order of the arguments. A request beyond the queue would
 * reach the real `fetch`.
 */
function answer(...bodies: object[]) {
  const fetch = vi.spyOn(globalThis, 'fetch')
  for (const body of bodies) fetch.mockResolvedValueOnce(new Response(JSON.stringify(body)))
  return fetch
}

beforeEach(signOut)
// Restoring gives `fetch` back; clearing empties the calls recorded by `toast` and `go`, which
// would otherwise count in the next test.
afterEach(() => {
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

const mobile = '13800000003'
const firstCompany = ['createAccount', { mobile, pwd: 'secret' }]
const register = ['appRegister', { mobile }]

// Each row has the server's answers in order, the message, and the arguments of the navigation
// call. An empty array stands for `beginAtHome`, which takes none; undefined means that no screen
// opens.
test.each([
  ['a user with a company gets to Home', [may, ok(user)], '', []],
  ['selectLogin 3 also leads to Home', [ok({ selectLogin: 3 }), ok(user)], '', []],
  ['a user without a company has to create one', [ok({ selectLogin: 2 })], '当前用户无账套，需要先创建账套', firstCompany],
  ['a session without a company leads to its creation', [may, ok({ ...user, orgId: null })], '', firstCompany],
  ['an unknown number has to register', [{ status: 204, message: '' }], '尚未注册，请先注册', register],
  ['a number deleted since the first request has to register', [may, { status: 213, message: '' }], '尚未注册，请先注册', register],
  ['a wrong password is reported', [{ status: 205, message: '不对' }], '手机号或者密码错误', undefined],
  ['a wrong SMS code is reported', [{ status: 211, message: '不对' }], '验证码不正确', undefined],
  ['any other rejection shows the message of the server', [{ status: 500, message: '系统维护中' }], '系统维护中', undefined],
  ['an unknown value of selectLogin opens nothing', [ok({ selectLogin: 4 })], '', undefined],
  ['a success without a token counts as a failure', [may, ok([])], '登录失败，请稍后再试', undefined],
])('sign-in: %s', async (_name, bodies, text, target) => {
  answer(...bodies)
  await enter({ mobile, pwd: 'secret' })
  expect(vi.mocked(toast).mock.calls).toEqual(text ? [[text]] : [])
  expect([...vi.mocked(go).mock.calls, ...vi.mocked(beginAtHome).mock.calls]).toEqual(target ? [target] : [])
})

test('a password is never stored, and an SMS code uses a sign-in request of its own', async () => {
  answer(may, ok(user))
  await enter({ mobile, pwd: 'secret' })
  expect(JSON.stringify({ ...localStorage, ...sessionStorage })).not.toContain('secret')

  // With the first session still open, the second sign-in would also request its end, and
  // `lastCall` might no longer be the sign-in.
  signOut()
  const fetch = answer(may, ok(user))
  await enter({ mobile, smsCaptcha: '1234' })
  const [address, request] = fetch.mock.lastCall as [string, RequestInit]
  expect(address).toContain('/api/login/loginByCode')
  expect(JSON.parse(request.body as string)).toEqual({ appCid: null, mobile, smsCaptcha: '1234' })
})
