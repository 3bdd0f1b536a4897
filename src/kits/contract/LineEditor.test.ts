import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import type { ContractKind } from './kind'
import LineEditor from './LineEditor.vue'
import { blankLine } from './lines'
import type { FormField, SellsOrderDetail } from './records'

const product = vi.hoisted(() => ({
  serviceId: 4, serviceName: '输送带', serviceNo: 'BJ-3003', specification: '', serviceUnit: '套', price: 100, taxRatio: 0.13,
  openAttri: 0,
}))
vi.mock('@/masterdata/pick', () => ({ pickProduct: async () => product }))
const names = ['service_id', 'service_no', 'quantity', 'price', 'sumAll', 'tupian', 'taxRate', 'create_time', 'unit', 'note1']
const defined = names.map((name) => ({ name, displayName: name, system: 1 }) as FormField)
const kind = { docType: 1, lineFields: names, lineTypes: [{ text: '新签', value: 1 }] }

test.each([
  ['what the customer paid last time', 88, undefined, 88],
  ['the list price for a new customer', null, undefined, 100],
  ['what somebody has typed meanwhile', 88, '95', 95],
])('the price of a chosen product: %s', async (_what, last, typed, price) => {
  let answer = () => {}
  const asked = new Promise<void>((resolve) => (answer = resolve))
  vi.stubGlobal('fetch', async () => {
    await asked
    return new Response(JSON.stringify({ status: 200, data: { price: last } }))
  })
  const done = vi.fn<(line: SellsOrderDetail) => void>()
  const { host } = await mount(LineEditor, {
    kind: kind as unknown as ContractKind, mode: 'new', defined, relatedId: 5, signDate: '2027-01-01', line: blankLine,
    onDone: done,
  })

  host.querySelector<HTMLElement>('.van-cell')!.click()
  await vi.waitFor(() => expect(host.textContent).toContain('输送带'))
  if (typed) {
    const box = host.querySelector<HTMLInputElement>('[aria-label=price]')!
    box.dispatchEvent(new Event('focus'))
    box.value = typed
    box.dispatchEvent(new Event('input'))
  }
  answer()
  await new Promise((resolve) => setTimeout(resolve))
  ;[...host.querySelectorAll('button')].find(({ textContent }) => textContent === '保存')!.click()
  expect(done).toHaveBeenCalledWith(expect.objectContaining({ price, specification: '无规格', taxRate: 0.13 }))
})
