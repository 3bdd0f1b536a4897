/*
 * Mounts two pickers and calls `useCaller` with navigation mocked, to check which choice reaches
 * the caller. The staff picker gets its rows from a function in the test, the account sheet from a
 * mocked `payeeAccounts`, and both hand over the choice through `onDone`. The route tests instead
 * share one `params` object, in which each sets the fields it depends on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { back, returnTo } from '@/shell/nav'
import { mount, tapRow } from '@/shell/testing'
import type { Query } from '../list/pagedList'
import { payeeAccounts } from './api'
import { useCaller } from './caller'
import PayeeAccountSheet from './PayeeAccountSheet.vue'
import type { Employee } from './records'
import StaffPicker from './StaffPicker.vue'

/**
 * Hoisted because the mock factory below is moved above the imports and refers to this object.
 * Tests change its fields in place, so that `useParams` returns them.
 */
const params = vi.hoisted((): Record<string, unknown> => ({}))
vi.mock('@/shell/nav', () => ({ useParams: () => params, returnTo: vi.fn(), back: vi.fn(), replace: vi.fn() }))

vi.mock('./api', async (original) => ({ ...(await original<object>()), payeeAccounts: vi.fn() }))

beforeEach(() => vi.clearAllMocks())

const person = (userId: number, realName: string) => ({ id: userId, userId, realName }) as Employee
const [lin, gu, zhou, wu] = [person(1, '林子墨'), person(2, '顾敏仪'), person(3, '周雨桐'), person(4, '吴承安')] as const

test('ticked people survive a search and are all returned, even from pages that were never loaded', async () => {
  vi.useFakeTimers()
  const staff = async ({ keyword }: Query) => {
    // `lin` and `wu` are never listed, so they can reach the result only through `locked` and
    // `checked`.
    const list = [gu, zhou].filter(({ realName }) => realName.includes(String(keyword)))
    return { status: 200, message: '', data: { list, isLastPage: true } }
  }
  const done = vi.fn()
  const { host } = await mount(StaffPicker, {
    source: staff, query: {}, many: true, locked: [lin], checked: [wu], onDone: done,
  })
  const tick = async (name: string) => {
    await vi.runAllTimersAsync()
    const row = [...host.querySelectorAll('label')].find((one) => one.textContent?.includes(name))
    row!.querySelector('input')!.click()
    await nextTick()
  }
  const search = (keyword: string) => {
    const box = host.querySelector<HTMLInputElement>('input[type=search]')!
    box.value = keyword
    box.dispatchEvent(new Event('input'))
  }
  await tick('周雨桐')
  search('顾')
  await tick('顾敏仪')
  expect(host.textContent).not.toContain('周雨桐')
  const buttons = [...host.querySelectorAll('button')]
  buttons.find((button) => button.textContent?.includes('确定'))!.click()
  // Locked and checked people come first, then the others as ticked: `zhou` before `gu`, although
  // the source lists `gu` first.
  expect(done).toHaveBeenCalledWith([lin, wu, zhou, gu])
  vi.useRealTimers()
})

test('a picker route calls back once and returns to the open form', () => {
  const callback = vi.fn()
  Object.assign(params, { callback, url: 'salesOrderEdit' })
  const caller = useCaller()
  caller.answer(lin)
  // Has no effect, as the first answer has set `answered`.
  caller.answer(gu)
  expect(callback.mock.calls).toEqual([[lin]])
  expect(returnTo).toHaveBeenCalledExactlyOnceWith('salesOrderEdit', {})
})

test('after a reload there is no callback: the picker only goes back', () => {
  // Overwrites both fields, since the values of the previous test are still in the shared object.
  Object.assign(params, { callback: undefined, url: undefined })
  useCaller().answer(lin)
  expect(back).toHaveBeenCalledOnce()
})

test('the accounts of a payee open at the current one, which a tap on 确定 keeps', async () => {
  // The index becomes the id, so 6217 has id 1. Being second, it shows that the sheet does not
  // just start at the first account.
  const accounts = ['6222', '6217'].map((relatedBankAccount, relatedBankId) =>
    ({ relatedBankId, relatedBankName: '工行', relatedBankAccount }))
  vi.mocked(payeeAccounts).mockResolvedValue(accounts)
  const done = vi.fn()
  const { host } = await mount(PayeeAccountSheet, { relatedId: 5, chosen: '6217', onDone: done })
  await expect.poll(() => host.textContent).toContain('6217')
  await tapRow(host.querySelector<HTMLElement>('.van-picker__confirm'))
  expect(done).toHaveBeenCalledWith(accounts[1])
})
