import { expect, test, vi } from 'vitest'
import { confirm } from './notice'
import { topLayer } from './visits'

const tap = async (text: string) => {
  const button = () => [...document.querySelectorAll('button')].find(({ textContent }) => textContent === text)
  await vi.waitUntil(button)
  button()!.click()
}

test('every way out of a question answers it', async () => {
  const yes = confirm('一')
  await tap('确定')
  expect(await yes).toBe(true)

  const steppedBack = confirm('二')
  await new Promise((shown) => setTimeout(shown, 50))
  topLayer()!.close()
  expect(await steppedBack).toBe(false)
  expect(topLayer()).toBeUndefined()

  const pushedAside = confirm('三')
  const last = confirm('四')
  expect(await pushedAside).toBe(false)
  await tap('确定')
  expect(await last).toBe(true)
})
