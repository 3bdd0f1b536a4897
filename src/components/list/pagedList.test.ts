import { expect, test, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { mount } from '@/shell/testing'
import { saves } from '../document/send'
import { usePagedList, type PagedList, type Query } from './pagedList'

vi.mock('@/shell/notice', () => ({ toast: vi.fn(), alert: vi.fn() }))

interface Row {
  id: number
}

/** Behind whatever has been put off until then. */
async function settled() {
  await nextTick()
  await new Promise((resolve) => setTimeout(resolve, 5))
}

/** A list whose requests are answered by hand, in any order. */
async function listWith(settings = {}) {
  const asked: { query: Query; answer: (ids: number[], more?: object) => Promise<void> }[] = []
  let list!: PagedList<Row>
  const source = (query: Query) =>
    new Promise<never>((resolve) => {
      asked.push({
        query,
        async answer(ids, more) {
          const data = { list: ids.map((id) => ({ id })), isLastPage: false }
          resolve({ status: 200, message: '', data, ...more } as never)
          await settled()
        },
      })
    })
  await mount(
    defineComponent(() => {
      list = usePagedList<Row>(source, { status: null }, settings)
      return () => null
    }),
    {},
  )
  return { list, asked, ids: () => list.shown.map(({ id }) => id) }
}

test('the newest query wins, however late the others are answered', async () => {
  const { list, asked, ids } = await listWith()
  list.search({ status: '2' })
  list.search({ keyword: '阀门' })
  await asked[2]!.answer([5])
  await asked[0]!.answer([1])
  await asked[1]!.answer([2], { status: 500, message: '服务器繁忙' })
  expect(ids()).toEqual([5])
  expect(list).toMatchObject({ loading: false, failure: '' })
  expect(asked[2]!.query).toEqual({ status: '2', keyword: '阀门', page: 1, rows: 15 })
})

test('a page counts once it is there: a failed one is asked for again and takes no row away', async () => {
  const { list, asked, ids } = await listWith()
  await asked[0]!.answer([1, 2])
  list.more()
  list.more()
  expect(asked).toHaveLength(2)
  await asked[1]!.answer([], { status: 0, message: '网络连接失败' })
  expect(list).toMatchObject({ loading: false, failure: '网络连接失败' })
  expect(ids()).toEqual([1, 2])
  list.more()
  expect(asked.map(({ query }) => query.page)).toEqual([1, 2, 2])
  await asked[2]!.answer([3], { data: { pageInfo: { list: [{ id: 3 }], isLastPage: true } } })
  list.more()
  expect(asked).toHaveLength(3)
  expect(ids()).toEqual([1, 2, 3])
})

test('rows stay while the same query is asked anew, and when that fails', async () => {
  const { list, asked, ids } = await listWith()
  await asked[0]!.answer([1, 2])
  void list.reload()
  expect(ids()).toEqual([1, 2])
  await asked[1]!.answer([], { status: 500 })
  expect(ids()).toEqual([1, 2])
  list.retry()
  await asked[2]!.answer([7])
  expect(ids()).toEqual([7])
})

test('what is read anew reaches as far down as before, and the next page follows it', async () => {
  const { list, asked, ids } = await listWith({ size: 2 })
  await asked[0]!.answer([1, 2])
  list.more()
  await asked[1]!.answer([3, 4])
  saves.refusals++
  await settled()
  await asked[2]!.answer([], { status: 500 })
  // Nor does its end bring the next page before that.
  list.more()
  await asked[3]!.answer([1, 3, 4, 5])
  expect(ids()).toEqual([1, 3, 4, 5])
  list.more()
  list.search()
  void list.reload()
  expect(asked.map(({ query: { page, rows } }) => [page, rows])).toEqual([[1, 2], [2, 2], [1, 4], [1, 4], [3, 2], [1, 2], [1, 2]])
})

test('a list that is there as a whole is searched without the server', async () => {
  const { list, asked, ids } = await listWith({ match: ({ id }: Row, keyword: string) => String(id).includes(keyword) })
  await asked[0]!.answer([], { data: [{ id: 12 }, { id: 23 }, { id: 31 }] })
  list.search({ keyword: '1' })
  expect(ids()).toEqual([12, 31])
  expect(asked.map(({ query }) => query)).toEqual([{ status: null, keyword: '' }])
})

test('nonsense in place of a page is an empty list', async () => {
  for (const data of [null, 'x', {}, { list: null }, []]) {
    const { list, asked, ids } = await listWith()
    await asked[0]!.answer([], { data })
    expect(ids()).toEqual([])
    expect(list.last).toBe(true)
  }
})

test('what is saved while a list is shown has it read its first page again, once for several changes', async () => {
  const { list, asked, ids } = await listWith()
  await asked[0]!.answer([1, 2])
  saves.count++
  saves.count++
  await settled()
  expect(asked).toHaveLength(2)
  expect(ids()).toEqual([1, 2])
  await asked[1]!.answer([2])
  expect(ids()).toEqual([2])

  saves.count++
  list.search({ status: '2' })
  await settled()
  expect(asked).toHaveLength(3)
})

test('rows that a screen changes itself are not replaced by what is saved meanwhile', async () => {
  const { asked } = await listWith({ own: true })
  saves.count++
  await settled()
  expect(asked).toHaveLength(1)
})
