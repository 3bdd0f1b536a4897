/*
 * Drives usePagedList inside a mounted component against a source whose requests stay open until
 * the test answers them. This makes it possible to answer out of order, to fail single requests
 * and to look at the list while it is loading. Changing the counters in `saves` plays a saved or
 * rejected change elsewhere in the app.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { mount } from '@/shell/testing'
import { saves } from '../document/send'
import { usePagedList, type PagedList, type Query } from './pagedList'

vi.mock('@/shell/notice', () => ({ toast: vi.fn(), alert: vi.fn() }))

interface Row {
  id: number
}

/** Waits until deferred work is done. */
async function settled() {
  // The list's watcher runs in this tick and starts a timer without delay, which fires before the
  // one of 5 ms below.
  await nextTick()
  await new Promise((resolve) => setTimeout(resolve, 5))
}

/** A list whose requests the test answers, in any order. */
async function listWith(settings = {}) {
  // Requests are kept in the order they were sent, and index 0 is the load on mounting.
  const requests: { query: Query; answer: (ids: number[], more?: object) => Promise<void> }[] = []
  let list!: PagedList<Row>
  const source = (query: Query) =>
    new Promise<never>((resolve) => {
      requests.push({
        query,
        async answer(ids, more) {
          const data = { list: ids.map((id) => ({ id })), isLastPage: false }
          // `more` comes last, so it can replace the status, the message or the whole data.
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
  return { list, requests, ids: () => list.shown.map(({ id }) => id) }
}

test('late answers to older queries are ignored', async () => {
  const { list, requests, ids } = await listWith()
  list.search({ status: '2' })
  list.search({ keyword: '阀门' })
  await requests[2]!.answer([5])
  await requests[0]!.answer([1])
  // Even a late failure must leave no trace, neither in the rows nor as an error message.
  await requests[1]!.answer([2], { status: 500, message: '服务器繁忙' })
  expect(ids()).toEqual([5])
  expect(list).toMatchObject({ loading: false, failure: '' })
  // The second search keeps the status of the first, since each change is merged into the current
  // query.
  expect(requests[2]!.query).toEqual({ status: '2', keyword: '阀门', page: 1, rows: 15 })
})

test('a failed page is requested again and removes no rows', async () => {
  const { list, requests, ids } = await listWith()
  await requests[0]!.answer([1, 2])
  list.more()
  // The first call sets `loading` at once, so this one sends nothing.
  list.more()
  expect(requests).toHaveLength(2)
  await requests[1]!.answer([], { status: 0, message: '网络连接失败' })
  expect(list).toMatchObject({ loading: false, failure: '网络连接失败' })
  expect(ids()).toEqual([1, 2])
  // After a failure, `more` repeats the last request, so page 2 is asked for again and page 3 is
  // not.
  list.more()
  expect(requests.map(({ query }) => query.page)).toEqual([1, 2, 2])
  // This answer nests the rows in `pageInfo`. Its `isLastPage` makes the next `more` do nothing.
  await requests[2]!.answer([3], { data: { pageInfo: { list: [{ id: 3 }], isLastPage: true } } })
  list.more()
  expect(requests).toHaveLength(3)
  expect(ids()).toEqual([1, 2, 3])
})

test('rows stay during a reload, and after it has failed', async () => {
  const { list, requests, ids } = await listWith()
  await requests[0]!.answer([1, 2])
  void list.reload()
  expect(ids()).toEqual([1, 2])
  await requests[1]!.answer([], { status: 500 })
  expect(ids()).toEqual([1, 2])
  list.retry()
  await requests[2]!.answer([7])
  expect(ids()).toEqual([7])
})

test('a reload covers all loaded pages, and the next page follows', async () => {
  const { list, requests, ids } = await listWith({ size: 2 })
  await requests[0]!.answer([1, 2])
  list.more()
  await requests[1]!.answer([3, 4])
  // Two pages of 2 rows are loaded, so the reload asks for page 1 with 4 rows.
  saves.refusals++
  await settled()
  await requests[2]!.answer([], { status: 500 })
  // At the end of the list, the failed reload is repeated before the next page loads.
  list.more()
  await requests[3]!.answer([1, 3, 4, 5])
  expect(ids()).toEqual([1, 3, 4, 5])
  // The repeated reload covered pages 1 and 2, so page 3 follows with the normal size. The search
  // then resets the page count, and the reload after it asks for a single page.
  list.more()
  list.search()
  void list.reload()
  expect(requests.map(({ query: { page, rows } }) => [page, rows]))
    .toEqual([[1, 2], [2, 2], [1, 4], [1, 4], [3, 2], [1, 2], [1, 2]])
})

test('a list that is loaded as a whole is searched locally', async () => {
  // With `match`, neither page nor size is sent, and the keyword goes out empty, so that the
  // answer holds all rows.
  const { list, requests, ids } = await listWith({ match: ({ id }: Row, keyword: string) => String(id).includes(keyword) })
  await requests[0]!.answer([], { data: [{ id: 12 }, { id: 23 }, { id: 31 }] })
  list.search({ keyword: '1' })
  expect(ids()).toEqual([12, 31])
  expect(requests.map(({ query }) => query)).toEqual([{ status: null, keyword: '' }])
})

test('an invalid answer results in an empty list', async () => {
  // Without rows, the list counts as complete. Otherwise it would keep asking for further pages.
  for (const data of [null, 'x', {}, { list: null }, []]) {
    const { list, requests, ids } = await listWith()
    await requests[0]!.answer([], { data })
    expect(ids()).toEqual([])
    expect(list.last).toBe(true)
  }
})

test('a list reloads after a save, and only once after several', async () => {
  const { list, requests, ids } = await listWith()
  await requests[0]!.answer([1, 2])
  saves.count++
  // Both changes fall into one tick, so the watcher runs once and one reload follows.
  saves.count++
  await settled()
  expect(requests).toHaveLength(2)
  expect(ids()).toEqual([1, 2])
  await requests[1]!.answer([2])
  expect(ids()).toEqual([2])

  saves.count++
  // The search already loads with the new data version, so the deferred check finds nothing stale
  // and adds no request.
  list.search({ status: '2' })
  await settled()
  expect(requests).toHaveLength(3)
})

test('rows that the screen changes itself are not reloaded after a save', async () => {
  const { requests } = await listWith({ own: true })
  saves.count++
  await settled()
  // Just the load on mounting is sent, since `own` returns the list before the watcher is set up.
  expect(requests).toHaveLength(1)
})
