/*
 * Mounts the panel with two open terms, taps its labels and buttons by their text, and checks
 * which shares `onDone` receives. The terms come from a stubbed `read`, so no request is made.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import TermPanel from './TermPanel.vue'

const terms = [
  { settlementId: 1, termName: '预付款', ration: 0.3, wjamount: 200, yjamount: 0 },
  { settlementId: 2, termName: '到货款', ration: 0.7, wjamount: 500, yjamount: 100 },
]

async function open(amount: number, held: object[]) {
  const done = vi.fn()
  const read = async () => ({ status: 200, message: '', data: terms })
  const { host } = await mount(TermPanel, { read, amount, held, onDone: done })
  // The terms arrive asynchronously; a tap before the first label exists would find nothing to
  // click.
  await expect.poll(() => host.querySelector('label')).toBeTruthy()
  const tap = async (text: string) => {
    ;[...host.querySelectorAll<HTMLElement>('label, button')].find((one) => one.textContent!.includes(text))!.click()
    await nextTick()
  }
  return { done, tap }
}

test('the shares of the form are ticked at the start, and saving needs the whole amount to be allocated', async () => {
  // The held id is the text '2' while the term has the number 2, so ids have to match across
  // types.
  const { done, tap } = await open(300, [{ settlementId: '2', inputAmount: 300 }])
  await tap('保存')
  expect(done).toHaveBeenLastCalledWith([{ ...terms[1], inputAmount: 300 }])

  await tap('到货款')
  await tap('预付款')
  await tap('保存')
  // Only the first term is ticked now, and it covers 200 of 300, so this save adds no call.
  expect(done).toHaveBeenCalledOnce()
  await tap('到货款')
  await tap('保存')
  expect(done).toHaveBeenLastCalledWith([{ ...terms[0], inputAmount: 200 }, { ...terms[1], inputAmount: 100 }])
})

test('ticked terms with a share of 0 are not returned', async () => {
  const { done, tap } = await open(200, [])
  await tap('预付款')
  await tap('到货款')
  await tap('保存')
  expect(done).toHaveBeenLastCalledWith([{ ...terms[0], inputAmount: 200 }])
})
