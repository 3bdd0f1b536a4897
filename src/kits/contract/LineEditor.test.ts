/*
 * Mounts the line editor with a reduced contract kind, drives it through DOM events and checks the
 * line that it passes to `onDone` on saving. The cases cover the price proposed for a chosen
 * product, the discount, and attributes that could not be loaded. Product choice and price request
 * are replaced, so that a test decides what comes back and when. Buttons, cells and boxes are
 * found by their Chinese texts or labels, so renaming these breaks the tests.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import type { ContractKind } from './kind'
import LineEditor from './LineEditor.vue'
import { blankLine } from './lines'
import type { FormField, SellsOrderDetail } from './records'

/**
 * Hoisted because `vi.mock` is moved above the other statements and its factory returns this
 * object. Price and cost differ, so that the result shows which one was proposed.
 */
const product = vi.hoisted(() => ({
  serviceId: 4, serviceName: '输送带', serviceNo: 'BJ-3003', specification: '', serviceUnit: '套', price: 100, cost: 70,
  taxRatio: 0.13, openAttri: 0,
}))
vi.mock('@/masterdata/pick', () => ({ pickProduct: async () => product }))
const names = ['service_id', 'service_no', 'quantity', 'price', 'sumAll', 'tupian', 'taxRate', 'create_time', 'unit', 'note1']
const defined = names.map((name) => ({ name, displayName: name, system: 1 }) as FormField)
const kind = { docType: 1, lineFields: names, lineTypes: [{ text: '新签', value: 1 }] }

// The columns are document type, last price in the response, typed text and expected price. A last
// price of null falls back to 100, the product's price, for type 1 and to 70, its cost, for type
// 2.
test.each([
  ['the last price for this customer', 1, 88, undefined, 88],
  ['the list price for a new customer', 1, null, undefined, 100],
  ['the purchase price for a new supplier', 2, null, undefined, 70],
  ['the price that the user typed while the request was pending', 1, 88, '95', 95],
])('choosing a product proposes a price: %s', async (_title, docType, last, typed, price) => {
  let respond = () => {}
  // Holds the price response back until `respond` is called, so that a case can type a price
  // first.
  const responded = new Promise<void>((resolve) => (respond = resolve))
  vi.stubGlobal('fetch', async () => {
    await responded
    return new Response(JSON.stringify({ status: 200, data: { price: last } }))
  })
  const done = vi.fn<(line: SellsOrderDetail) => void>()
  const { host } = await mount(LineEditor, {
    kind: { ...kind, docType } as unknown as ContractKind, mode: 'new', defined, relatedId: 5, signDate: '2027-01-01',
    line: blankLine, onDone: done,
  })

  host.querySelector<HTMLElement>('.van-cell')!.click()
  // The product name must appear while the price is still pending.
  await expect.poll(() => host.textContent).toContain('输送带')
  if (typed) {
    const box = host.querySelector<HTMLInputElement>('[aria-label=price]')!
    box.dispatchEvent(new Event('focus'))
    box.value = typed
    box.dispatchEvent(new Event('input'))
  }
  respond()
  // A timer runs after the pending promise callbacks, which gives the response time to reach the
  // form before saving.
  await new Promise((resolve) => setTimeout(resolve))
  ;[...host.querySelectorAll('button')].find(({ textContent }) => textContent === '保存')!.click()
  // The product's empty specification is saved as 无规格.
  expect(done).toHaveBeenCalledWith(expect.objectContaining({ price, specification: '无规格', taxRate: 0.13 }))
})

// A missing rate counts as 1, but a stored 0 must stay 0: treating it as missing would charge the
// full 100.00. The rate is sent as text with four decimals.
test.each([
  ['no discount', undefined, '100.00', '1.0000'],
  ['100% off', 0, '0.00', '0.0000'],
  ['5% off', '0.95', '95.00', '0.9500'],
])('a stored line keeps its discount: %s', async (_title, discountRate, amount, sent) => {
  const onDone = vi.fn()
  const line = { ...blankLine, serviceId: 4, price: 100, discountRate, createTime: '2027-01-01', moreList: [] }
  const { host } = await mount(LineEditor, {
    kind: { ...kind, lineFields: [...names, 'discountRate'] } as unknown as ContractKind, mode: 'edit',
    defined: [...defined, { name: 'discountRate', displayName: '折扣率', system: 1 } as FormField], relatedId: 5,
    signDate: '2027-01-01', line, onDone,
  })
  ;[...host.querySelectorAll('button')].find(({ textContent }) => textContent === '保存')!.click()
  expect(onDone).toHaveBeenCalledWith(expect.objectContaining({ amount, discountRate: sent }))
})

// The typed 33.33333 becomes 33.33%, so the rate is 0.3333 and the amount 1,000,000 × 0.3333 =
// 333300.00. With the unrounded percentage it would be 333333.30, which the sent rate cannot
// reproduce.
test('a discount is rounded to two decimals, so that reopening the line does not change its amount', async () => {
  const onDone = vi.fn()
  const { host } = await mount(LineEditor, {
    kind: { ...kind, lineFields: [...names, 'discountRate'] } as unknown as ContractKind, mode: 'new',
    defined: [...defined, { name: 'discountRate', displayName: '折扣率', system: 1 } as FormField], relatedId: 5,
    signDate: '2027-01-01', line: { ...blankLine, serviceId: 4, price: 1_000_000, createTime: '2027-01-01' }, onDone,
  })
  const tap = (text: string) => [...host.querySelectorAll('button')].find((one) => one.textContent?.trim() === text)!.click()
  tap('更多')
  // The discount box can be queried only after the tap on 更多 has been rendered.
  await nextTick()
  const box = host.querySelector<HTMLInputElement>('[aria-label=折扣率]')!
  box.dispatchEvent(new Event('focus'))
  box.value = '33.33333'
  box.dispatchEvent(new Event('input'))
  await nextTick()
  box.dispatchEvent(new Event('blur'))
  tap('保存')
  expect(onDone).toHaveBeenCalledWith(expect.objectContaining({ amount: '333300.00', discountRate: '0.3333' }))
})

test('attributes that failed to load are not sent until a retry succeeds', async () => {
  const onDone = vi.fn()
  const rows = [{ quantity: 2, list: [], code: '红' }]
  const readAgain = vi.fn(async (line: SellsOrderDetail) => ({ ...line, attributeList: rows }))
  // `openAttri` 1 and a `detailId` without an `attributeList` mark a stored line whose attributes
  // are not loaded.
  const line = { ...blankLine, serviceId: 4, price: 100, quantity: 2, detailId: 31, openAttri: 1, createTime: '2027-01-01' }
  const { host } = await mount(LineEditor, {
    kind: kind as unknown as ContractKind, mode: 'edit', defined, relatedId: 5, signDate: '2027-01-01', line, readAgain, onDone,
  })
  const save = () => [...host.querySelectorAll('button')].find(({ textContent }) => textContent === '保存')!.click()
  save()
  expect(onDone.mock.lastCall![0]).toMatchObject({ quantity: 2 })
  // The list must be undefined, not empty, since an empty list would say that the line has no
  // attribute rows.
  expect(onDone.mock.lastCall![0].attributeList).toBeUndefined()
  const failed = [...host.querySelectorAll<HTMLElement>('.van-cell')].find(({ textContent }) => textContent?.includes('加载失败'))
  failed!.click()
  await expect.poll(() => host.textContent).toContain('红')
  save()
  expect(onDone.mock.lastCall![0]).toMatchObject({ quantity: 2, attributeList: rows })
})
