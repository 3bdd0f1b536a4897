import { expect, test, vi } from 'vitest'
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
