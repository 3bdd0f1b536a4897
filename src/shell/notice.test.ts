/*
 * Opens real message boxes and toasts in the document, then checks how the questions resolve and
 * how long a toast stays visible.
 */
import { expect, test, vi } from 'vitest'
import { confirm, toast } from './notice'
import { topLayer } from './visits'

const tap = async (text: string) => {
  const button = () => [...document.querySelectorAll('button')].find(({ textContent }) => textContent === text)
  await expect.poll(button).toBeTruthy()
  button()!.click()
}

test('every way of closing a question settles it', async () => {
  const yes = confirm('一')
  await tap('确定')
  expect(await yes).toBe(true)

  const steppedBack = confirm('二')
  await expect.poll(() => document.body.textContent).toContain('二')
  // No button is tapped here, so the answer false comes from the box's `onClosed`.
  topLayer()!.close()
  expect(await steppedBack).toBe(false)
  expect(topLayer()).toBeUndefined()

  const replaced = confirm('三')
  // Opening this box cancels the previous one, which settles without a tap.
  const last = confirm('四')
  expect(await replaced).toBe(false)
  await tap('确定')
  expect(await last).toBe(true)
})

test('repeating a toast that is still visible restarts its timer', async () => {
  vi.useFakeTimers()
  const shows = () => document.querySelector<HTMLElement>('.van-toast')?.style.display !== 'none'
  toast('请填写金额')
  await vi.advanceTimersByTimeAsync(1500)
  toast('请填写金额')
  await vi.advanceTimersByTimeAsync(1500)
  // 3000 ms after the first toast but only 1500 after the second: without a restart, the roughly
  // 2000 ms would be over.
  expect(shows()).toBe(true)
  await vi.advanceTimersByTimeAsync(1500)
  expect(shows()).toBe(false)
  vi.useRealTimers()
})
