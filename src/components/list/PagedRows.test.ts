/*
 * Mounts PagedRows with hand-made lists to check two matters of timing: when it asks for the next
 * page, and whether a tap still counts after the rows have changed under the finger.
 */
import { expect, test, vi } from 'vitest'
import { h, nextTick, shallowReactive } from 'vue'
import { mount } from '@/shell/testing'
import PagedRows from './PagedRows.vue'

test('the next page loads if the observer reports several changes at once', async () => {
  let notify = (_: { isIntersecting: boolean }[]) => {}
  vi.stubGlobal('IntersectionObserver', class {
    constructor(callback: typeof notify) {
      notify = callback
    }
    observe() {}
    disconnect() {}
  })
  document.body.className = 'app-main'
  const more = vi.fn()
  await mount(PagedRows, { list: { rows: [{}], shown: [{}], more } })
  // Until the component creates its observer, `notify` does nothing, so the call is repeated. The
  // visible entry comes second, so reading just the first would miss it.
  await expect.poll(() => {
    notify([{ isIntersecting: false }, { isIntersecting: true }])
    return more
  }).toHaveBeenCalled()
})

test('a tap is ignored if a reload has replaced the rows since the finger went down', async () => {
  const list = shallowReactive({ rows: [{ id: 1 }], answer: 'first', get shown() { return this.rows }, last: true })
  const chosen = vi.fn()
  const card = ({ row }: { row: { id: number } }) => h('button', { onClick: () => chosen(row.id) })
  const { host } = await mount(PagedRows, { list }, card as () => unknown)
  const tap = async (change: () => unknown) => {
    const button = host.querySelector('button')!
    button.dispatchEvent(new Event('pointerdown', { bubbles: true }))
    change()
    await nextTick()
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  }
  // Rows and answer are both new, so the finger may be on a different row.
  await tap(() => Object.assign(list, { rows: [{ id: 2 }], answer: 'again' }))
  expect(chosen).not.toHaveBeenCalled()
  // An appended page also changes the answer but keeps the existing row object, so the tap counts.
  await tap(() => Object.assign(list, { rows: [...list.rows, { id: 3 }], answer: 'next page' }))
  // Here the row object is new but the answer is the same, as when a screen changes a row itself.
  await tap(() => Object.assign(list, { rows: [{ id: 2 }] }))
  expect(chosen.mock.calls).toEqual([[2], [2]])
})
