/*
 * Exercises the request functions of `http.ts` against a fake `fetch`, with the real session code
 * behind them. The notices are mocks, so a test can count how often the user is told something and
 * compare the texts. Each test starts signed in with token `one` and company 9, and leaves the
 * storage and the mocks reset for the next. The pending-request counter in `http.ts` is not reset,
 * so requests that a test leaves open carry over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ask, askRows, call, exits, showError, whenRequestsSettled } from './http'
import { alert, toast } from './notice'
import { applySession, signOut, type LoginUser } from './session'

// Vitest hoists this above the imports, so `http.ts` gets the same mocks as the tests.
vi.mock('./notice', () => ({ alert: vi.fn(), toast: vi.fn() }))

const user = (token: string) =>
  ({ id: 5, token, orgId: 9, realName: '甲', roleName: 'xsry', permissions: [], customOptions: [] }) as LoginUser

/** Mocks the answer to the next request. */
function answer(body: unknown, status = 200) {
  const text = typeof body === 'string' ? body : JSON.stringify(body)
  return vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(text, { status }))
}

beforeEach(() => {
  // `login` really signs out, as the checks for a single alert depend on it: once the session is
  // gone, `isCurrentSession` rejects the second answer.
  exits.home = vi.fn()
  exits.login = vi.fn(signOut)
  applySession(user('one'))
})
afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

test('requests contain token, company and time stamp', async () => {
  const fetch = answer({ status: 200, message: '', data: 1 })
  await call('/api/om/x', { token: 'other', a: 1 })
  // The session's token is spread after the body, so it replaces `other`. The company travels as a
  // header, which has to be a text.
  const [address, init] = fetch.mock.calls[0] as [string, RequestInit]
  expect(address).toMatch(/\/api\/om\/x\?t=\d+$/)
  expect(JSON.parse(init.body as string)).toEqual({ a: 1, token: 'one' })
  expect(init.headers).toMatchObject({ orgId: '9' })
})

test('a prefetched answer is used only for the same request, and only while it is fresh', async () => {
  const period = (name: string) => call('/api/x', { period: name }, { ahead: true })
  window.ahead = {}
  const fetch = answer({ status: 200, message: '', data: 'late' })
  await period('一月')
  // Stored for the next start, which prefetches the request.
  expect(localStorage.ahead).not.toContain('token')
  // Stored requests are keyed by address and lack the token. `early` adds it as the last field,
  // where `call` puts it too, and builds new entries for each use.
  const sent = JSON.parse(localStorage.ahead as string) as Record<string, RequestInit>
  const early = () => Object.fromEntries(Object.entries(sent).map(([address, request]) => [address, {
    request: JSON.stringify({ ...request, body: JSON.stringify({ ...JSON.parse(request.body as string), token: 'one' }) }),
    answer: Promise.resolve({ status: 200, text: '{"status":200,"message":"","data":"early"}' }),
    controller: new AbortController(),
  }]))

  // 900 ms after the page start the prefetched answer still counts as fresh, so `fetch` stays at
  // the one call made before. At 90,000 ms the same entry is passed over.
  const age = vi.spyOn(performance, 'now').mockReturnValue(900)
  window.ahead = early()
  expect([(await period('一月')).data, fetch.mock.calls.length]).toEqual(['early', 1])
  window.ahead = early()
  // A response body can be read only once, so each request that reaches the network needs a new
  // response.
  answer({ status: 200, message: '', data: 'late' })
  expect((await period('二月')).data).toBe('late')
  age.mockReturnValue(90_000)
  window.ahead = early()
  answer({ status: 200, message: '', data: 'late' })
  expect((await period('一月')).data).toBe('late')
  delete window.ahead
})

// Columns: body, HTTP status, returned status, number of alerts. Status 500 under HTTP 202 is not
// in `RETURNED_STATUSES`, so `handleAnswer` throws, and `send` turns that into an alert and status
// 0; 308 is in the list and passes.
test.each([
  ['a rejection is returned', { status: 500, message: '不行' }, 200, 500, 0],
  ['a rejection under another HTTP status is alerted', { status: 500, message: '不行' }, 202, 0, 1],
  ['a question is returned under any successful HTTP status', { status: 308, message: '超预算' }, 202, 308, 0],
  ['HTML in place of JSON is alerted', '<html>', 200, 0, 1],
  ['null is alerted', 'null', 200, 0, 1],
  ['an HTTP error is alerted', '', 500, 0, 1],
])('%s', async (_name, body, http, status, alerts) => {
  answer(body, http)
  expect((await call('/api/x')).status).toBe(status)
  expect(alert).toHaveBeenCalledTimes(alerts)
})

test.each([
  ['a switched company', { status: 218 }, 200, '当前操作公司已切换,请重新登录'],
  ['an expired token', { status: 500 }, 401, '登录已失效，请重新登录'],
])('%s ends the session with one alert', async (_name, body, http, text) => {
  answer(body, http)
  // Both requests start in the same session. Whichever ends it first shows the alert; the other
  // then belongs to a previous session and stays silent.
  await Promise.all([call('/api/a'), call('/api/b')])
  expect(exits.login).toHaveBeenCalledTimes(1)
  expect(localStorage).toHaveLength(0)
  expect(vi.mocked(alert).mock.calls).toEqual([[text]])
})

test('after a switch of the company in another tab, this tab follows and tells the user', async () => {
  // Plays the other tab by writing its session straight to the storage: same token, company 10 in
  // place of 9.
  localStorage.setItem('currentUser', JSON.stringify({ ...user('one'), orgId: 10 }))
  answer({ status: 218 })
  await Promise.all([call('/api/a'), call('/api/b')])
  expect(exits.home).toHaveBeenCalledTimes(1)
  expect(toast).toHaveBeenCalledTimes(1)
  expect(exits.login).not.toHaveBeenCalled()
})

// Without a token, HTTP 401 does not mean an expired session. An envelope goes back to the caller;
// an empty body falls through to the check of the HTTP status, which throws.
test.each([
  ['a rejected sign-in is returned', { status: 500, message: '密码错误' }, 500, 0],
  ['a rejection without a message is alerted', '', 0, 1],
])('without a session, %s', async (_what, body, status, alerts) => {
  signOut()
  answer(body, 401)
  expect((await call('/api/x')).status).toBe(status)
  expect(alert).toHaveBeenCalledTimes(alerts)
  expect(exits.login).not.toHaveBeenCalled()
})

// The second row keeps the token, so only the comparison of `orgId` can tell the two sessions
// apart.
test.each([
  ['sign-in', user('two')],
  ['company', { ...user('one'), orgId: 10 }],
])('a late answer from before a new %s is ignored', async (_what, next) => {
  let arrive = (_response: Response) => {}
  vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  // Not awaited: `send` notes its session before it first waits, so this request belongs to the
  // old one. If status 218 were handled, it would sign the new session out.
  const late = call('/api/a')
  applySession(next)
  arrive(new Response('{"status":218}'))
  expect((await late).status).toBe(0)
  expect(exits.login).not.toHaveBeenCalled()
  expect(localStorage.getItem('token')).toBe(next.token)
})

test('`ask` shows the message of a rejected request and returns undefined', async () => {
  answer({ status: 500, message: '不行', data: 3 })
  expect(await ask('/api/x')).toBeUndefined()
  expect(toast).toHaveBeenCalledWith('不行')
})

test('a connection error is reported once: by the request or, if that is quiet, by the caller', async () => {
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError())
  // A loud request has already shown its alert and leaves `unreported` unset, so `showError` does
  // nothing. The quiet one sets it and gets a toast.
  showError(await call('/api/x'))
  expect(toast).not.toHaveBeenCalled()
  showError(await call('/api/x', {}, { quiet: true }))
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('网络连接失败'))
  expect(alert).toHaveBeenCalledTimes(1)
})

test('the message of an answer defaults to an empty text', async () => {
  answer({ status: 500, message: null })
  expect((await call('/api/x')).message).toBe('')
})

test('a missing list is an empty list, not a failure', async () => {
  // `reviveField` drops the null, and `pageOf` finds no rows in undefined.
  answer({ status: 200, message: '', data: null })
  expect(await askRows('/api/x')).toEqual([])
})

test('amounts and codes are converted from texts to numbers; all other digits stay texts', async () => {
  // All but the last row of fields stay texts because of their names: `warranty_amount` has an
  // underscore, `selectCount` no listed ending. The last row has numeric names, but values that
  // `DECIMAL` refuses, such as `007` with its leading zeros or a price of 20 digits.
  const texts = {
    id: '7', userId: '7', mobile: '13800000003', bankAccount: '1001', inAccountAccount: '1001', postcode: '310000', taxCode: '91',
    orderNo: '12', invoiceNumber: '12', sellsOrderAbstract: '12', note: '12', note1: '1.50', code: '12', value: '12',
    valueName: '12', defaultValue: '12', warranty_amount: '12', selectCount: '0', avgPriceToken: '12',
    amount: '', taxRate: '13%', status: '已确认', whQuantity: '007', price: '12345678901234567890',
  }
  const numbers = { amount: '-5.00', taxRate: '0.09', ysk: '0', status: '3', erType: '6', isDefault: '1' }
  answer({ status: 200, message: '', data: [texts, numbers] })
  expect(await ask('/api/x')).toEqual([
    texts, { amount: -5, taxRate: 0.09, ysk: 0, status: 3, erType: 6, isDefault: 1 },
  ])
})

test('the message about a lost answer suggests a retry only if the request changes no data', async () => {
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError())
  await call('/api/x', {}, { changes: true })
  await call('/api/x')
  expect(vi.mocked(alert).mock.calls).toEqual([[expect.stringContaining('避免重复操作')], [expect.stringContaining('重试')]])
})

test('`whenRequestsSettled` waits for all pending requests and their follow-up requests', async () => {
  // Holds one function per request, which delivers its answer.
  const answers: (() => void)[] = []
  vi.spyOn(globalThis, 'fetch').mockImplementation(() =>
    new Promise((done) => answers.push(() => done(new Response('{"status":200}')))))
  const settled = vi.fn()
  void call('/api/month').then(() => call('/api/figures'))
  void whenRequestsSettled().then(settled)
  answers[0]!()
  await expect.poll(() => answers).toHaveLength(2)
  // Lets the idle check that the first answer scheduled run. It must find the follow-up request
  // pending.
  await new Promise((done) => setTimeout(done))
  expect(settled).not.toHaveBeenCalled()
  answers[1]!()
  await expect.poll(() => settled).toHaveBeenCalled()
})

test('`whenRequestsSettled` has a timeout', async () => {
  vi.useFakeTimers()
  vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => {}))
  const settled = vi.fn()
  // Never answered, so only the timeout of 3000 ms can resolve the wait: not yet at 1000, but by
  // 5000. The request still counts as pending afterwards, so tests that need an idle state belong
  // above this one.
  void call('/api/figures')
  void whenRequestsSettled().then(settled)
  await vi.advanceTimersByTimeAsync(1000)
  expect(settled).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(4000)
  expect(settled).toHaveBeenCalled()
  vi.useRealTimers()
})
