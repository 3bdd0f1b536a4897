/*
 * Mounts TickBar over real ticks and follows the displayed sum and the 全选 box through a series of
 * changes.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import type { PagedList } from './pagedList'
import TickBar from './TickBar.vue'
import { useTicks } from './ticks'

test('全选 toggles the unlocked rows that are shown, keeps those ticked in another search, and the sum is exact', async () => {
  const rows = [{ id: 1, amount: 0.1 }, { id: 2, amount: '0.2' }, { id: 3, amount: 5 }]
  const ticks = useTicks<(typeof rows)[number]>('id', { locked: ({ id }) => id === 3 })
  const list = { shown: rows } as PagedList<(typeof rows)[number]>
  const { host } = await mount(TickBar, { ticks, list, amount: (row: (typeof rows)[number]) => row.amount })
  const box = host.querySelector('input')!
  const state = async () => {
    await nextTick()
    return [host.querySelector('b')!.textContent, box.checked]
  }

  // Row 4 is not among the shown rows, so it stands for one ticked in another search.
  ticks.toggle({ id: 4, amount: 1 })
  ticks.toggle(rows[1]!)
  expect(await state()).toEqual(['1.20', false])
  box.click()
  // 1 + 0.2 + 0.1 must give 1.30 without a rounding error. The box is checked although row 3 is
  // not ticked, since that row is locked.
  expect(await state()).toEqual(['1.30', true])
  box.click()
  expect(await state()).toEqual(['1.00', false])
})
