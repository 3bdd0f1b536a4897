/*
 * Checks which route and parameters a message leads to, given either as a link text or as a source
 * number with a target id. Requests and navigation are mocks, so nothing is sent or opened, while
 * the layers of `visits` are real. A link with a `msgId` waits for the answer of `call`, so such
 * tests must prepare one first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { call } from './http'
import { goMessageLink, goMessageSource } from './messageLinks'
import { go, leaveFor } from './nav'
import { openLayer } from './visits'

vi.mock('./http', () => ({ call: vi.fn(), showError: vi.fn() }))
// Every route exists except `nowhere`.
vi.mock('./nav', () => ({ go: vi.fn(), leaveFor: vi.fn(), hasRoute: (name: string) => name !== 'nowhere' }))

// Some tests compare the whole list of `go` calls, so none may remain from the test before.
beforeEach(() => vi.clearAllMocks())

// Of two `link` keys the first counts. Unknown codes fall back to a default: `type=99` opens
// `erType` 6, and `billType=9` opens 1.
test.each([
  ['x?link=orderInfo/123', 'orderInfo', { id: '123' }],
  ['x?link=orderInfo/123&link=Home', 'orderInfo', { id: '123' }],
  ['x?link=regist/55', 'regist', { invoiceId: '55', show: false }],
  ['x?link=myWages/1', 'mySalary', undefined],
  ['x?link=deliver&date=2022-07&index=2', 'deliver', { nowDate: '2022-07', id: undefined }],
  ['x?link=deliver&date=2022-07&status=3', 'deliver', { nowDate: '2022-07', status: '3', id: undefined }],
  ['x?type=7&status=3', 'expense', { erType: '7', title: '采购结算列表', status: '3' }],
  ['x?type=99', 'expense', { erType: '6', title: '费用报销' }],
  ['x?billType=9', 'otherSellOrder', { billType: '1', title: '员工借款列表' }],
])('%s opens %s', async (link, route, params) => {
  await goMessageLink(link)
  expect(go).toHaveBeenCalledWith(route, params)
})

test('a link without a screen opens Home after asking about unsaved changes', async () => {
  await goMessageLink('no keys')
  expect(leaveFor).toHaveBeenCalledWith('Home', { id: undefined })
})

test('a message with an id opens its screen only after it has been marked as read', async () => {
  // A rejected request leaves the screen closed.
  vi.mocked(call).mockResolvedValueOnce({ status: 500, message: '', data: null })
  await goMessageLink('x?link=regist/5&msgId=88')
  expect(go).not.toHaveBeenCalled()
  vi.mocked(call).mockResolvedValueOnce({ status: 200, message: '', data: null })
  // `link` takes precedence over `type`, which alone would open `expense`.
  await goMessageLink('x?link=regist/5&msgId=88&type=7')
  expect(call).toHaveBeenLastCalledWith('/api/sys/readMessage', { delList: ['88'] })
  expect(go).toHaveBeenCalledWith('regist', { invoiceId: '5', show: false })
})

test('a late answer does not cover a layer that the user has opened since', async () => {
  // Opens the layer while `goMessageLink` is still waiting. The answer itself is a success, so
  // only the new layer can hold the screen back.
  vi.mocked(call).mockImplementationOnce(async () => {
    openLayer({ close() {} })
    return { status: 200, message: '', data: null }
  })
  await goMessageLink('x?link=orderInfo/5&msgId=88')
  expect(go).not.toHaveBeenCalled()
})

test('a link to a route that does not exist opens nothing', async () => {
  await goMessageLink('x?link=nowhere/1')
  expect(go).not.toHaveBeenCalled()
})

// The source may be a text or a number, and the target id keeps its type. Source 999 leads
// nowhere, hence two calls for three messages.
test('messages open documents with the parameters of the detail screen', () => {
  goMessageSource({ source: '10', targetId: 4 })
  goMessageSource({ source: 88, targetId: 9 })
  goMessageSource({ source: 999, targetId: 9 })
  expect(vi.mocked(go).mock.calls).toEqual([
    ['orderInfo', { id: 4 }],
    ['reverseDeliverEdit', { deliverId: 9, edit: 1 }],
  ])
})

// Unlike `regist`, `billDocument` is also given the `msgId`: as a text from a link, as the
// original number from a source.
test('the inbox receives the id of the message that opens it', async () => {
  vi.mocked(call).mockResolvedValueOnce({ status: 200, message: '', data: null })
  await goMessageLink('x?link=billDocument/9&msgId=88')
  goMessageSource({ source: 32, targetId: 9, msgId: 88 })
  expect(vi.mocked(go).mock.calls).toEqual([
    ['billDocument', { id: '9', msgId: '88' }],
    ['billDocument', { id: 9, msgId: 88 }],
  ])
})
