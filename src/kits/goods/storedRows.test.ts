/*
 * Checks the cache of attribute rows against a stubbed server. A line's query is its cache key, so
 * loading, opening and checking the same line share one result, and only a successful answer is
 * stored. The lines themselves stay unchanged until `whole` adds the rows.
 */
import { expect, test, vi } from 'vitest'
import { newLines } from './lines'
import type { GoodsLine } from './settings'
import { useStoredRows } from './storedRows'

const stored: GoodsLine = { id: 7, serviceId: 1, serviceName: '输送带', openAttri: 1, quantity: 3, attributeList: [] }
const taken = { ...stored, id: 8, attributeList: [{ quantity: 3, list: [], code: 'B02' }] }
const fresh = { ...stored, id: undefined }

/**
 * Each request takes the next status from the list, so the order of the arguments is the order of
 * the answers.
 */
const answers = (...statuses: number[]) => {
  const request = vi.fn(async () => {
    const status = statuses.shift()!
    const listForm = [
      { id: 55, fieldId: 1, fieldType: 10, valueName: 'B01' },
      { id: 56, fieldId: 2, fieldType: 12, validTime: '2027-05-01' },
    ]
    return new Response(JSON.stringify({ status, message: '读取失败', data: { pageInfo: [{ quantity: 3, listForm }] } }))
  })
  vi.stubGlobal('fetch', request)
  return request
}
/**
 * A line without an id gives false, so nothing is requested for it.
 */
const useRows = () =>
  useStoredRows<GoodsLine>(({ id, serviceId }) => !!id && { serviceId, detailId: id, direction: 2 })

test('the rows of a stored line are loaded once, and kept even if the user never opens the line', async () => {
  const request = answers(200)
  const rows = useRows()
  // `taken` already has rows and needs no request; both reads of `stored` must share one.
  await Promise.all([rows.readAll([stored, taken]), rows.open(stored)])
  expect(await rows.check([stored, taken], true)).toBeUndefined()
  expect(rows.whole([stored, taken]).map(({ attributeList }) => attributeList?.[0].code)).toEqual(['B01,2027-05-01', 'B02'])
  expect(request).toHaveBeenCalledOnce()
})

test('the document cannot be sent until the rows of all stored lines are loaded', async () => {
  // `readAll` uses up the first 500 and the first `check` the second; the next `check` tries again
  // and gets the 200.
  answers(500, 500, 200)
  const rows = useRows()
  await rows.readAll([stored])
  expect(await rows.check([stored], false)).toBe('读取失败')
  expect(await rows.check([stored], false)).toBeUndefined()
  const [copy] = newLines(rows.whole([stored]))
  expect(copy).not.toHaveProperty('id')
  expect(copy.attributeList?.[0]).toMatchObject({ quantity: 3, list: [{ value: 'B01' }, { value: '2027-05-01' }] })
  expect(copy.attributeList?.[0].list[0]).not.toHaveProperty('id')
  // `stored` has its rows in the cache by now, so the message can only come from `fresh`.
  expect(await rows.check([stored, fresh], true)).toBe('请选择输送带的属性')
})
