/*
 * Mounts the editor for a spending line, types and taps in it like a user, and checks the line
 * that `onDone` receives. Requests are answered from a queue that each test fills before it opens
 * the editor, so the order of the answers has to match the order of the requests.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import LineEditor from './LineEditor.vue'
import type { LineSettings } from './lines'
import type { SpendingLine } from './records'

const stored: SpendingLine = {
  recordId: 5, invoiceId: 9, amount: 113, price: '12.50', expensesType: 3, typeName: '住宿费', expensesDate: '2026-12-30 10:14:00',
}
const invoice = { invoiceType: 12, invoceNumber: '7788', invoiceMoney: 113, rate: 0.13, tax: '13.00' }

let answers: object[] = []
const request = vi.fn(async () => new Response(JSON.stringify(answers.shift())))
// The mock is shared by the tests; clearing it lets each one count only its own requests.
afterEach(() => request.mockClear())

async function open(line: SpendingLine, settings: LineSettings = { payee: { id: 8, kind: 2, subId: '4' } }) {
  vi.stubGlobal('fetch', request)
  const done = vi.fn<(line: SpendingLine) => void>()
  const { host } = await mount(LineEditor, { line, settings, onDone: done })
  const tap = (text: string) => [...host.querySelectorAll('button')].find((one) => one.textContent?.trim() === text)!.click()
  const type = async (label: string, text: string) => {
    const box = host.querySelector<HTMLInputElement>(`[aria-label=${label}]`)!
    box.dispatchEvent(new Event('focus'))
    box.value = text
    box.dispatchEvent(new Event('input'))
    // Vue gets a tick to process the typed text before the box loses focus.
    await nextTick()
    box.dispatchEvent(new Event('blur'))
  }
  return { host, done, tap, type, see: (text: string) => expect.poll(() => host.textContent).toContain(text) }
}

test('a line can be saved once its stored invoice is loaded, and a removed invoice is not loaded again', async () => {
  answers = [{ status: 500, message: '发票服务繁忙' }, { status: 200, data: invoice }]
  const first = await open(stored)
  await first.see('发票服务繁忙')
  first.tap('保存')
  // The first answer was the failure, so the invoice is not loaded yet and saving has to be
  // refused.
  expect(first.done).not.toHaveBeenCalled()
  first.tap('重试')
  await first.see('7788')
  first.host.querySelector<HTMLElement>('.remove')!.click()
  first.tap('保存')
  const [line] = first.done.mock.calls[0]!
  expect(line).toMatchObject({ recordId: 5, amount: 113, price: '12.50', skrId: 8, skrType: 2, subId: '4' })
  // The key still exists with the value undefined. Converting to JSON drops it, as happens in a
  // request body.
  expect(JSON.parse(JSON.stringify(line))).not.toHaveProperty('invoiceId')

  const again = await open(line)
  await again.see('单价')
  // Both requests came from the first editor: the failed one and the retry.
  expect(request).toHaveBeenCalledTimes(2)
})

test('the amount is price times quantity, which is 1 if empty, and a line without amount cannot be saved', async () => {
  const { host, done, tap, type } = await open({ expensesType: 3 })
  tap('保存')
  expect(done).not.toHaveBeenCalled()
  await type('单价', '12.5')
  await type('数量', '0.333')
  // 12.5 × 0.333 = 4.1625, rounded to 4.16.
  await expect.poll(() => host.textContent).toContain('4.16')
  await type('数量', '')
  await expect.poll(() => host.textContent?.match(/12\.50/g)).toHaveLength(2)
})

test('the amount of a contract line can only be reduced', async () => {
  const { done, tap, type } = await open({ ...stored, invoiceId: undefined, expensesDate: '2026-12-30' }, { ofContract: true })
  // The settings have no `most`, so the limit is the current amount of 113, and the typed 200 is
  // cut down to it.
  await type('金额', '200')
  tap('保存')
  expect(done.mock.calls[0]![0]).toMatchObject({ amount: 113, expensesDate: '2026-12-30' })
  // For a contract line `finishedLine` returns before it formats the date or adds the payee.
  expect(done.mock.calls[0]![0]).not.toHaveProperty('skrId')
})
