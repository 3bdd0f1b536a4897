import { expect, test, vi } from 'vitest'
import type { WriteOff } from '@/kits/money/records'
import { sources, withOthers } from './writeOffKinds'

test('a category and an advance with the same id are two things to write off', async () => {
  const row = { categoryId: 5, loanId: 5 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: { list: [row], isLastPage: true } })))
  const [category, advance] = await Promise.all([sources.income({}), sources.lent({})])
  expect(category.data.list[0].objectId).not.toBe(advance.data.list[0].objectId)
})

test('what others have written off since a receipt was read stays, and what they took back does not return', () => {
  const [kept, removed, gone, others] = [1, 2, 3, 4].map((id) => ({ detailId: id, receivableId: id }) as WriteOff)
  const added = { receivableId: 5 } as WriteOff
  const read = [kept, removed, gone]
  const list = [kept, gone, added]
  expect(withOthers(list, read, read)).toEqual({ list, changed: false })
  expect(withOthers(list, read, [kept, removed, others])).toEqual({ list: [kept, added, others], changed: true })
  // The answer to the first try was lost.
  const stored = { ...added, detailId: 6 }
  expect(withOthers(list, read, [kept, gone, stored])).toEqual({ list: [kept, gone, stored], changed: false })
})
