/*
 * Ends a signed-in session by calling the quit endpoint with the page's own token, outside the
 * app's code, so that localStorage still holds this token when the page reloads and the server
 * refuses it.
 */
import { expect } from 'vitest'
import { origin, test } from './app'

test('a session that ended on the server leads to the login screen, with one alert', async ({ openApp, faults }) => {
  const { page, see, tap } = await openApp({ as: 'sales' })
  await see('首页')
  const token = await page.evaluate(() => localStorage.getItem('token'))
  await page.request.get(`${origin}/api/my/quit`, { params: { token: token! } })
  await page.reload()
  await see('登录已失效，请重新登录')
  await tap('确定')
  await see('密码登录')
  await page.getByRole('dialog').filter({ visible: true }).waitFor({ state: 'hidden' })
  // The browser itself notes each refused request.
  expect(faults.splice(0).filter((fault) => !fault.includes('401'))).toEqual([])
})
