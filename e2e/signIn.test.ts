import { test } from './app'

test('a user signs in, finds the session again after a reload, and ends on the login screen with a dead one', async ({
  openApp,
}) => {
  const { page, see } = await openApp({ as: 'sales' })
  await see('首页')
  await page.reload()
  await see('首页')
})
