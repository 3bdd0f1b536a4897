import { expect, test, vi } from 'vitest'
import { h, nextTick, shallowReactive } from 'vue'
import { mount } from '@/shell/testing'
import PagedRows from './PagedRows.vue'

test('a foot that came in sight while the phone was busy brings the next page', async () => {
  let tell = (_: { isIntersecting: boolean }[]) => {}
  vi.stubGlobal('IntersectionObserver', class {
    constructor(callback: typeof tell) {
      tell = callback
    }
    observe() {}
    disconnect() {}
  })
  document.body.className = 'app-main'
  const more = vi.fn()
  await mount(PagedRows, { list: { rows: [{}], shown: [{}], more } })
  await expect.poll(() => {
    tell([{ isIntersecting: false }, { isIntersecting: true }])
    return more
  }).toHaveBeenCalled()
})

test('a tap that began on other rows chooses none of those that have taken their place', async () => {
  const list = shallowReactive({ rows: [{ id: 1 }], answer: 'first', get shown() { return this.rows }, last: true })
  const chosen = vi.fn()
  const card = ({ row }: { row: { id: number } }) => h('button', { onClick: () => chosen(row.id) })
  const { host } = await mount(PagedRows, { list }, card as () => unknown)
  const tap = async (meanwhile: () => unknown) => {
    const button = host.querySelector('button')!
    button.dispatchEvent(new Event('pointerdown', { bubbles: true }))
    meanwhile()
    await nextTick()
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  }
  await tap(() => Object.assign(list, { rows: [{ id: 2 }], answer: 'again' }))
  expect(chosen).not.toHaveBeenCalled()
  await tap(() => Object.assign(list, { rows: [...list.rows, { id: 3 }], answer: 'next page' }))
  await tap(() => Object.assign(list, { rows: [{ id: 2 }] }))
  expect(chosen.mock.calls).toEqual([[2], [2]])
})
