/*
 * Fills in the form for a new payee and submits it twice: the first save is rejected, the second
 * succeeds. `onDone` may be called only after the second, with the partner and its sub-account in
 * one object.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import NewPayee from './NewPayee.vue'

/**
 * The status is in the body; the HTTP response itself is a success in both cases.
 */
const answer = (status: number, data?: unknown) => new Response(JSON.stringify({ status, message: '编号已被使用', data }))

function type(host: HTMLElement, placeholder: string, text: string) {
  const field = host.querySelector<HTMLInputElement>(`[placeholder="${placeholder}"]`)!
  field.value = text
  field.dispatchEvent(new Event('input'))
}

test('a new payee is returned with its sub-account, but only once it is saved', async () => {
  const saved = { relatedId: 12, relatedName: '新客户', rc: 1, rcSub: [{ subId: 3, subName: '缺省' }] }
  const saves = [answer(500), answer(200, saved)]
  // Only saves take an answer from the queue. Other requests get an empty list, so they cannot use
  // up an answer meant for a save.
  vi.stubGlobal('fetch', async (address: string) => (address.includes('addrc') ? saves.shift()! : answer(200, [])))
  const done = vi.fn()
  const { host } = await mount(NewPayee, { onDone: done })

  type(host, '请输入', 'WL0099')
  type(host, '请填写名称', '新客户')
  ;[...host.querySelectorAll<HTMLElement>('.van-cell')].find(({ textContent }) => textContent?.startsWith('类型'))!.click()
  // The picker is searched for in the whole document, since a popup can be rendered outside
  // `host`.
  const confirm = () => document.querySelector<HTMLElement>('.van-picker__confirm')
  await expect.poll(() => confirm()).toBeTruthy()
  confirm()!.click()
  await nextTick()
  const submit = [...host.querySelectorAll('button')].find(({ textContent }) => textContent === '提交')!
  submit.click()
  await expect.poll(() => document.body.textContent).toContain('编号已被使用')
  // A click while the button is still disabled or loading would be lost.
  await expect.poll(() => submit.disabled || submit.matches('.van-button--loading')).toBe(false)
  expect(done).not.toHaveBeenCalled()

  submit.click()
  await expect.poll(() => done).toHaveBeenCalledOnce()
  expect(done).toHaveBeenCalledWith(expect.objectContaining({ relatedId: 12, relatedName: '新客户', subId: 3, subName: '缺省' }))
})
