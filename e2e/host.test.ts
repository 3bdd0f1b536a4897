/*
 * Runs the app inside a host page that stands for the container around it. Two sets of actions are
 * in use: those from `openApp` work on the host page, while `userActions` on the frame `#app`
 * works on the app itself. Each step has to use the right one.
 */
import { expect, test, userActions } from './app'

test('inside DingTalk the app uses its title bar and its functions', async ({ openApp }) => {
  const { page, see, tap } = await openApp({ as: 'admin', page: '/host', at: '/testdd' })
  const title = (text: string) => page.locator('#title', { hasText: text }).waitFor()
  const app = userActions(page.frameLocator('#app'))

  await title('测试dd')
  await app.tap('钉一下')
  await see('发给 0 人')
  await tap('关闭')
  await page.locator('#icon').click()
  await title('帮助')
  await tap('主页')
  await title('Quorvel')
})

test('in the HTML5+ runtime a tapped push notification opens its screen', async ({ openApp }) => {
  const { page, tap } = await openApp({ as: 'admin', page: '/host' })
  await tap('HTML5+ 独立应用')
  // The frame is looked up again on every action, so this also works after the host has loaded the
  // app anew.
  const app = userActions(page.frameLocator('#app'))
  await app.see('首页')
  await page.locator('#link').fill('?link=billDocument')
  await tap('发送')
  await page.locator('#push').click()
  await app.see('我的单据')
  expect(await page.evaluate(() => localStorage.getItem('cid'))).toBe('demo-phone')
})
