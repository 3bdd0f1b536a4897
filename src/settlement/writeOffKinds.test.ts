import { expect, test, vi } from 'vitest'
import { sources } from './writeOffKinds'

test('a category and an advance with the same id are two things to write off', async () => {
  const row = { categoryId: 5, loanId: 5 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: { list: [row], isLastPage: true } })))
  const [category, advance] = await Promise.all([sources.income({}), sources.lent({})])
  expect(category.data.list[0].objectId).not.toBe(advance.data.list[0].objectId)
})
