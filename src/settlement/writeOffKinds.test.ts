/*
 * Checks that ids of write-off objects differ between kinds, and that merging respects changes
 * made by others.
 */
import { expect, test, vi } from 'vitest'
import type { WriteOff } from '@/kits/money/records'
import { mergeWriteOffs, sources } from './writeOffKinds'

test('an income category and an advance with the same id are different objects', async () => {
  // Carries both id fields, so one stubbed response serves both sources.
  const row = { categoryId: 5, loanId: 5 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: { list: [row], isLastPage: true } })))
  const [category, advance] = await Promise.all([sources.income({}), sources.lent({})])
  expect(category.data.list[0].objectId).not.toBe(advance.data.list[0].objectId)
})

test('merging keeps write-offs that others have added and drops those that they have removed', () => {
  const [kept, removed, gone, others] = [1, 2, 3, 4].map((id) => ({ detailId: id, receivableId: id }) as WriteOff)
  const added = { receivableId: 5 } as WriteOff
  const read = [kept, removed, gone]
  const list = [kept, gone, added]
  expect(mergeWriteOffs(list, read, read)).toEqual({ list, changed: false })
  // Write-off 3 is missing from the new state and leaves the list. 2 was read before, so its
  // removal in the form stands. 4 is new and is added.
  expect(mergeWriteOffs(list, read, [kept, removed, others])).toEqual({ list: [kept, added, others], changed: true })
  // The response to the first attempt was lost.
  const stored = { ...added, detailId: 6 }
  expect(mergeWriteOffs(list, read, [kept, gone, stored])).toEqual({ list: [kept, gone, stored], changed: false })
})
