/*
 * Mounts TotalsDrawer to check when it loads its totals, which of two answers it shows, and when
 * scrolling hides it. The first test holds back the answers, so that it can choose their order.
 */
import { expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { mount } from '@/shell/testing'
import { saves } from '../document/send'
import TotalsDrawer from './TotalsDrawer.vue'

vi.mock('../document/period', () => ({ lastPeriod: async () => ({ month: '2025-07' }) }))

test('an open drawer reloads its totals after a new query or a rejected change, and ignores late answers', async () => {
  const answers: ((amount: string) => void)[] = []
  const load = () => new Promise((resolve) => answers.push((amount) => resolve([['新签', amount]])))
  const { host, props } = await mount(TotalsDrawer, { query: { status: '' }, load })
  host.querySelector('button')!.click()
  await expect.poll(() => answers.length).toBe(1)
  props.query = { status: '2' }
  await expect.poll(() => answers.length).toBe(2)
  // The newer request is answered first. The older answer of 100.00 then arrives late and must not
  // replace 200.00.
  answers[1]!('200.00')
  answers[0]!('100.00')
  await nextTick()
  await expect.poll(() => host.querySelector('dd')).toBeTruthy()
  expect(host.querySelector('dd')!.textContent).toBe('200.00')
  // A rejected change must cause a third load, though the query is the same.
  saves.refusals++
  await expect.poll(() => answers.length).toBe(3)
})

test('the drawer hides while the user scrolls down, but not when a scroll position is restored', async () => {
  const { host } = await mount({ render: () => h('div', { class: 'app-main' }, h(TotalsDrawer)) }, {})
  const area = host.querySelector('.app-main')!
  // Moving down to 500 hides the drawer and going back to 300 shows it. The last event reports the
  // same position again, which must not count as scrolling down.
  for (const [top, hidden] of [[500, true], [300, false], [300, false]] as const) {
    area.scrollTop = top
    area.dispatchEvent(new Event('scroll'))
    // Scroll events are throttled to 200 ms.
    await new Promise((rest) => setTimeout(rest, 250))
    expect(!!host.querySelector('.away')).toBe(hidden)
  }
})
