/*
 * Checks Home and the ways into the app: guides, cards, the switch of company, shared links, an
 * expired session and the favourites. Many tests reload the page, because they are about what must
 * survive a reload and what must happen only once. The last test needs no browser: it asks the
 * server for its menu and compares the names with the route table of the client.
 */
import { routes } from '../src/areas'
import type { DmFavoriteGroup } from '../src/home/records'
import { enter, expect, test } from './app'

test('a new user sees the guides on Home and on the first list only once', async ({ openApp }) => {
  const user = await openApp()
  await enter(user, 'approver')
  await user.see('这里是您审批单据的入口')
  await user.tap('关闭提示')
  await user.open('/billDocument')
  await user.see('这是筛选按钮')
  await user.tap('关闭提示')
  await user.page.reload()
  // Waits for the list to load, since a guide that has not appeared yet would also count as
  // absent.
  await user.page.locator('.doc-card').first().waitFor()
  await expect(user.page.getByText('关闭提示')).toHaveCount(0)
})

test('a card that fails to load shows the error and a retry button, and does not block other cards', async ({ openApp }) => {
  const { page, see, tap } = await openApp({ as: 'admin' })
  const chart = page.getByRole('img', { name: '销售看板' }).locator('svg')
  await chart.waitFor()
  // With `times: 1` only the first request fails, so the retry reaches the server.
  await page.route('**/api/index/getSalesBoard**', (route) =>
    route.fulfill({ json: { status: 500, message: '看板维护中', data: null } }), { times: 1 })
  await page.reload()
  await see('看板维护中')
  // A figure on another card shows that the failed one has not stopped it from loading.
  await see(/^\d+\.\d\d万$/)
  await tap('重试')
  await chart.waitFor()
  expect(await page.getByText('看板维护中').count()).toBe(0)
})

test('Home has the same layout after a reload as after navigation', async ({ openApp }) => {
  const { page, open } = await openApp({ as: 'boss', at: '/billDocument' })
  const gauge = page.getByRole('img', { name: '本月留存的流入' })
  await open('/home')
  await gauge.waitFor()
  const { height } = (await gauge.boundingBox())!
  await page.reload()
  await gauge.waitFor()
  // Only the height is compared, because the layout above the gauge may place it elsewhere.
  expect(await gauge.boundingBox()).toMatchObject({ height })
})

test('a switch of the company persists after a reload, and updates the report menu', async ({ openApp }) => {
  const { page, see, tap } = await openApp({ as: 'finance' })
  await tap('晨禾智能')
  await tap('确定')
  await see('晨禾商贸')
  await page.reload()
  await see('晨禾商贸')
  // Both storages must have the new company: the session's copy serves this tab, the other one
  // outlives it.
  expect(await page.evaluate(() => [localStorage.stock, sessionStorage.stock])).toEqual(['1', '1'])
  await tap('报表')
  // The menu must be open before the absence of an entry means anything.
  await see('业绩报表')
  expect(await page.getByText('出入库汇总表').count()).toBe(0)
})

test('a shared link opens its contract once, above Home, but not in another company', async ({ openApp }) => {
  const { page } = await openApp({ as: 'sales', at: '/Order' })
  await page.locator('.doc-card').first().getByRole('heading').click()
  await page.waitForURL(/orderInfo/)
  // The part after `#/` is the route of the contract, which the link carries as a parameter.
  const route = page.url().split('#/')[1]
  const orgId = await page.evaluate(() => JSON.parse(localStorage.currentUser!).orgId as number)

  const reader = await openApp({ as: 'sales', page: `/?corpId=1&link=${route}&orgId=${orgId}` })
  await reader.page.waitForURL(new RegExp(route))
  await reader.see('执行情况')
  // A step back must lead to Home, although the reader has never opened it.
  await reader.page.goBack()
  await reader.page.waitForURL(/#\/home/)
  // The reload must not open the link a second time.
  await reader.page.reload()
  await reader.see('待审批')
  expect(reader.page.url()).toMatch(/#\/home/)

  // The same route with a different `orgId`, so the document counts as one of another company.
  const stranger = await openApp({ as: 'sales', page: `/?link=${route}&orgId=1` })
  await stranger.see('该单据属于其他公司')
  expect(stranger.page.url()).toMatch(/#\/home/)
})

for (const [way, begins] of [['a shared link', '/?link='], ['an address', '/#/']]) {
  test(`after the session has expired, ${way} opens its document once, after the sign-in`, async ({ openApp, faults }) => {
    const { page } = await openApp({ as: 'sales', at: '/Order' })
    await page.locator('.doc-card').first().getByRole('heading').click()
    await page.waitForURL(/orderInfo/)
    const route = page.url().split('#/')[1]

    const reader = await openApp()
    // A token the server does not know makes the next request fail like one of an expired session.
    await reader.page.evaluate(() => localStorage.setItem('token', 'ended'))
    // Going to an address that differs only after the `#` does not load the page again. The blank
    // page in between forces a real start of the app.
    await reader.page.goto('about:blank')
    await reader.page.goto(`${begins}${route}`)
    await reader.see('登录已失效，请重新登录')
    await reader.tap('确定')
    // The link survives a reload of the login screen.
    await reader.page.reload()
    await enter(reader, 'sales')
    await reader.see('执行情况')
    expect(reader.page.url()).toContain(route)
    await reader.page.goBack()
    await reader.see('待审批')
    // Once the document has been opened, the remembered link must be gone.
    await reader.page.reload()
    await reader.see('待审批')
    expect(reader.page.url()).toMatch(/#\/home/)
    // The browser logs each request with status 401.
    expect(faults.splice(0).filter((fault) => !fault.includes('401'))).toEqual([])
  })
}

test('loading Home does not reopen the previous address, even if no response had arrived there', async ({ openApp }) => {
  const { page, openAfresh, see } = await openApp({ as: 'sales', at: '/mine' })
  await see('退出登录')
  await openAfresh('/Home')
  await see('待审批')
  expect(page.url()).toMatch(/#\/home/i)
})

test('Home shows the favourites in the order that the user has dragged them into', async ({ openApp }) => {
  const { page, tap } = await openApp({ as: 'purchase', at: '/myApplication' })
  const tiles = page.locator('section').first().locator('.menu-tile')
  await page.getByLabel('移除采购合同').click()
  // Removing and adding the entry again puts it at the end, so that the drag has a known start.
  await page.getByLabel('添加采购合同').click()
  const names = await tiles.allInnerTexts()
  expect(names[names.length - 1]).toBe('采购合同')

  const [first, last] = [await tiles.first().boundingBox(), await tiles.last().boundingBox()]
  await page.mouse.move(last!.x + 20, last!.y + 30)
  await page.mouse.down()
  // The intermediate steps give the page a series of moves, as a real drag would, instead of one
  // jump.
  await page.mouse.move(first!.x + 24, first!.y + 30, { steps: 8 })
  // During the animation the tiles ignore the pointer, so move it slightly until the new order is accepted.
  await expect(async () => {
    await page.mouse.move(first!.x + 24 + Math.random() * 4, first!.y + 30)
    expect(await tiles.first().innerText()).toBe('采购合同')
  }).toPass()
  await page.mouse.up()
  await tap('保存')
  await page.waitForURL(/#\/home/)
  await page.getByText('更多', { exact: true }).waitFor()
  expect(await page.locator('.favourites').innerText()).toMatch(/^采购合同/)
})

test('every menu entry has a route', async () => {
  const { signIn } = await import('../server/testing')
  const ask = await signIn('13800000001')
  const { data } = await ask<DmFavoriteGroup[]>('/api/index/getAllDmFavorite', { type: 2 })
  const names = data.flatMap(({ dmFavoriteList }) => dmFavoriteList.map((entry) => entry.mobilePathjsonObject?.name))
  expect(names.filter((name) => name && !(name in routes))).toEqual([])
  // Without a minimum, an empty menu would pass the check above.
  expect(names.filter(Boolean).length).toBeGreaterThan(30)
})
