/*
 * Drives `useRanking` through a mounted component, with `call` mocked for the accounting periods
 * and `ask` standing in for the report request. The tests follow how the date range is found, how
 * failures are retried and how filters combine.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { mount } from '@/shell/testing'
import type { PagedList } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import { noPeriod, useRanking, type Chosen } from './ranking'

// Just `call` is replaced; the other exports of the module stay real.
vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), call: vi.fn() }))

const answer = (data: unknown, status = 200, message = '') => ({ status, message, data })
const periods = vi.mocked(call)
const ask = vi.fn(async (_: Chosen) => answer([{ rowId: 1 }]))

/**
 * Creates the list in the setup of a component that renders nothing, then waits until the first
 * load has ended.
 */
async function report(first = {}, settings = {}) {
  let list!: PagedList<object>
  await mount(defineComponent(() => {
    list = useRanking(ask, first, settings)
    return () => null
  }), {})
  await expect.poll(() => !list.loading).toBeTruthy()
  return list
}

// Clears the recorded calls but keeps the implementation of `ask`.
beforeEach(() => void vi.clearAllMocks())

test('a report starts with the last accounting period, or with the date range that it is given', async () => {
  periods.mockResolvedValue(answer([{ period: '2024年01月' }, { period: '2024年02月' }]))
  await report({ tab: 1 })
  // The last of the two periods is taken, and February 2024 ends on the 29th.
  expect(ask).toHaveBeenLastCalledWith(
    expect.objectContaining({ tab: 1, from: '2024-02-01 00:00:00', to: '2024-02-29 23:59:59', keyword: '' }))
  await report({ from: '2023-05-01 00:00:00', to: '2023-05-31 23:59:59' })
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ from: '2023-05-01 00:00:00' }))
  // The second report has both `from` and `to`, so it goes straight to `ask` without looking up a
  // period.
  expect(periods).toHaveBeenCalledTimes(1)
})

test('without an accounting period the rows are requested once the user chooses something; failures can be retried', async () => {
  periods.mockResolvedValueOnce(answer(null, 500, '服务器繁忙'))
  const list = await report()
  expect(list.failure).toBe('服务器繁忙')
  // A failed lookup is not remembered, so the retry asks again and now gets an empty list of
  // periods.
  periods.mockResolvedValueOnce(answer([]))
  list.retry()
  await expect.poll(() => !list.loading).toBeTruthy()
  expect([list.failure, ask.mock.calls]).toEqual([noPeriod.message, []])
  // The attempt without a period has already put today's range into the query, so this search
  // finds both dates set and reaches `ask`.
  list.search({ type: '2' })
  await expect.poll(() => !list.loading).toBeTruthy()
  expect(ask).toHaveBeenCalledWith(expect.objectContaining({ type: '2', from: expect.stringMatching(/ 00:00:00$/) }))
})

test('a change of the tab also applies the filters that `along` returns for it', async () => {
  periods.mockResolvedValue(answer([{ period: '2024年02月' }]))
  // Returns nothing extra for a change without a tab, so the keyword search leaves `type` alone.
  const along = ({ tab }: { tab?: number }) => (tab === undefined ? {} : { type: '1' })
  const list = await report({ tab: 0, type: '5' }, { along })
  list.search({ keyword: '阀门' })
  list.search({ tab: 1 })
  await expect.poll(() => !list.loading).toBeTruthy()
  // Switching the tab replaces type 5 with 1 but keeps the keyword searched before.
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ tab: 1, type: '1', keyword: '阀门' }))
})
