/*
 * Drives the app in a browser and checks what steps through the history, reloads, sign-outs and
 * failed loads do to its screens, panels and typed input. A test asks openApp for a page signed in
 * under a role at a start path, moves through the hash routes with the returned helpers, and then
 * reads back the URL, the texts or the field values. State that may settle late is polled. A test
 * that provokes browser errors on purpose empties the shared faults list in place at its end, so
 * that the expected entries do not remain there.
 */
import { enter, expect, test } from './app'

test('a step back restores a list and its scroll position, except after a visit to Home', async ({ openApp }) => {
  const { page, open, see } = await openApp({ as: 'admin', at: '/Order' })
  await page.getByRole('tab', { name: '执行中' }).click()
  const cards = page.locator('.app-main .doc-card')
  await cards.nth(8).scrollIntoViewIfNeeded()
  const name = await cards.nth(8).getByRole('heading').innerText()
  const offset = () => page.evaluate(() => document.querySelector('.app-main')!.scrollTop)
  const before = await offset()
  // Guards the comparison below: with a list too short to scroll, both offsets would be 0 and the
  // test would pass without any restoring.
  expect(before).toBeGreaterThan(500)
  await cards.nth(8).getByRole('heading').click()
  await page.waitForURL(/#\/orderInfo\//)
  await see('执行情况')
  await open('/help')
  await see('帮助')
  await page.goBack()
  await see('执行情况')
  await page.goBack()
  await see(name)
  // Polled, because the name can be visible before the scroll position is set again.
  await expect.poll(offset).toBe(before)

  // Replacing just the hash keeps the page loaded, so the offset of 0 expected below cannot come
  // from a reload.
  await page.goto(page.url().replace(/#.*/, '#/home'))
  await page.goBack()
  await cards.first().waitFor()
  expect(await offset()).toBe(0)
})

test('a step back closes only the panel on top, and not the form below it', async ({ openApp }) => {
  const { page, open, tap, type } = await openApp({ as: 'sales', at: '/setCompany' })
  await open('/setCompanyAdd')
  await type('请填写名称', '未写完的单位')
  await page.getByText('负责人', { exact: true }).click()
  // Waits until the picker is open, or the step back could leave the form instead. The match has
  // to be exact, since 请填写名称 of the form below contains the same characters.
  await page.getByPlaceholder('名称', { exact: true }).waitFor()
  await page.goBack()
  await expect.poll(() => page.getByPlaceholder('请填写名称').inputValue()).toBe('未写完的单位')
  await tap('返回')
  await tap('确定')
  await page.waitForURL(/#\/setCompany$/)
})

test('a step back does not close a panel while its request is pending', async ({ openApp }) => {
  const { page, hold, see, tap, type } = await openApp({ as: 'sales', at: '/salesOrderEdit' })
  const answer = await hold('/api/sys/addrc')
  await tap('请选择客户')
  await page.getByLabel('新建').click()
  await type('请填写名称', '溧阳天目湖泵阀有限公司')
  // Starts to listen before the tap, since a request sent earlier would be missed and the wait
  // would time out.
  const sent = page.waitForRequest('**/api/sys/addrc**')
  await tap('提交')
  await sent
  await page.evaluate(() => history.back())
  // The right outcome is that nothing happens, so there is no event to wait for. The pause gives a
  // wrong close the time to show before the answer is released.
  await page.waitForTimeout(100)
  answer()
  await see('新建销售合同')
  await see('溧阳天目湖泵阀有限公司')
})

test('a step back also closes a panel on the first screen of a browser tab', async ({ openApp }) => {
  const { page, open, see, tap } = await openApp({ as: 'sales', at: '/setCompanyAdd' })
  await tap('负责人')
  await see('部门：')
  await page.evaluate(() => history.back())
  await expect(page.getByText('部门：')).toHaveCount(0)
  await page.getByPlaceholder('请填写名称').fill('还在这里')
  await tap('负责人')
  await see('部门：')
  await page.evaluate(() => history.back())
  // A locator is looked up anew at each use, so this one still works after the page was left for
  // another and loaded again.
  const name = page.getByPlaceholder('请填写名称')
  await expect.poll(() => name.inputValue()).toBe('还在这里')

  // Several steps back at once, from a later screen and from another page.
  await open('/setCompany')
  await see('往来单位列表')
  await page.evaluate(() => history.go(-2))
  await expect.poll(() => name.inputValue()).toBe('还在这里')
  await page.goto('/host')
  // Use a timeout, since the step unloads the page that runs this code.
  await page.evaluate(() => void setTimeout(() => history.go(-2)))
  await tap('负责人')
  await see('部门：')
  await page.evaluate(() => history.back())
  await name.fill('又回到这里')
})

test('a step back leads to Home from the first screen, and where a route does not allow the return', async ({ openApp }) => {
  const { page, open, see, tap } = await openApp({ as: 'admin', at: '/help' })
  await tap('返回')
  await page.waitForURL(/#\/home/)
  await open('/setting')
  await open('/Order')
  await page.locator('.doc-card').first().getByRole('heading').click()
  await see('执行情况')
  // The last entries are /setting, /Order and the document, so two steps back aim at /setting, yet
  // Home has to appear.
  await page.evaluate(() => history.go(-2))
  await see('公司简报')
})

// A row holds the test name, the start path, the placeholder of the field to fill, the label that
// opens the picker, and a text that proves the picker has loaded.
for (const [way, at, field, picker, shown] of [
  ['a picker that is a route', '/orderAdd', '合同情况说明', '客户', '联系人：'],
  ['a picker in a panel', '/setCompanyAdd', '请填写名称', '负责人', '部门：'],
] as const) {
  test(`${way} has a retry button if its code fails to load, and the form keeps its input`, async ({ openApp, faults }) => {
    const { page, see, tap, type } = await openApp({ as: 'sales', at })
    await type(field, '未写完')
    // Set up after the form has loaded, so that the abort hits the code of the picker and not that
    // of the form. It has to be lifted before the retry, or that would fail as well.
    await page.route('**/assets/**', (route) => route.abort())
    await tap(picker)
    await see('页面加载失败，请重试')
    await page.unroute('**/assets/**')
    await tap('重试')
    await see(shown)
    await tap('返回')
    await expect.poll(() => page.getByPlaceholder(field).inputValue()).toBe('未写完')
    // The browser logs each file that failed to load.
    faults.length = 0
  })
}

test('the focused field scrolls into view above the keyboard and the buttons', async ({ openApp }) => {
  const { page } = await openApp({ as: 'sales', at: '/setCompanyAdd' })
  const field = page.getByPlaceholder('请填写识别号')
  await page.setViewportSize({ width: 375, height: 420 })
  // With preventScroll the browser does not bring the field into view itself, so a scroll has to
  // come from the app. The click supplies the event that a real tap would cause.
  await field.evaluate((box: HTMLElement) => {
    box.focus({ preventScroll: true })
    box.click()
  })
  const place = async (what: typeof field) => (await what.boundingBox())!
  // Distance from the top of the field down to the top of the submit button. A field at 300 and a
  // button at 370 give 70, while a field behind or below the button gives 0 or less.
  const room = async () => (await place(page.getByRole('button', { name: '提交' }))).y - (await place(field)).y
  await expect.poll(room).toBeGreaterThan(24)

  // On slow phones the keyboard opens some time after the tap.
  await page.setViewportSize({ width: 375, height: 812 })
  await page.waitForTimeout(300)
  // Undoes the first scroll. The field keeps its focus and gets no new tap, so the smaller
  // viewport alone has to trigger the second scroll.
  await page.locator('.app-main').last().evaluate((screen) => screen.scrollTo(0, 0))
  await page.setViewportSize({ width: 375, height: 420 })
  await expect.poll(room).toBeGreaterThan(24)
})

test('a switch of the company elsewhere leads to the login screen, with only one alert', async ({ openApp, faults }) => {
  const { page, see } = await openApp({ as: 'sales', at: '/Order' })
  await see('执行中')
  // The HTTP status stays 200 and the code 218 is in the body. Several requests may get this
  // answer after the reload, which is why the dialogs are counted below.
  await page.route('**/api/**', (route) => route.fulfill({ json: { status: 218, message: '', data: null } }))
  await page.reload()
  await see('当前操作公司已切换,请重新登录')
  await see('密码登录')
  expect(await page.evaluate(() => localStorage.length)).toBe(0)
  expect(await page.getByRole('dialog').count()).toBe(1)
  faults.length = 0
})

test('a session that the server has ended leads to the login screen, with only one alert', async ({ openApp, faults }) => {
  // Tests share the session of each user, so use one that no other test in this file uses.
  const { page, see, tap } = await openApp({ as: 'staff' })
  // Otherwise pending requests of Home would fail before the reload.
  await page.waitForLoadState('networkidle')
  const token = await page.evaluate(() => localStorage.getItem('token'))
  // Ends the session past the app: the page is not told and still holds its token when it reloads.
  await page.request.get('/api/my/quit', { params: { token: token! } })
  await page.reload()
  await see('登录已失效，请重新登录')
  await tap('确定')
  await see('密码登录')
  await page.getByRole('dialog').filter({ visible: true }).waitFor({ state: 'hidden' })
  // Closed before the check, so that no late entry can arrive once splice has emptied the list.
  // Entries without 401 still fail the test.
  await page.close()
  // The browser logs each request with status 401.
  expect(faults.splice(0).filter((fault) => !fault.includes('401'))).toEqual([])
})

test('after another user has signed in, the history leads to no screen of the previous user', async ({ openApp, faults }) => {
  const user = await openApp({ as: 'finance', at: '/Order' })
  const { page, see } = user
  await page.locator('.doc-card').first().getByRole('heading').click()
  await see('执行情况')
  // The previous user was signed out by another tab.
  await page.evaluate(() => localStorage.removeItem('token'))
  await page.reload()
  await enter(user, 'sales')
  await see('待审批')
  // Walks the history to its start and forward again. The blank page from before the app has to
  // come directly before the new session, with no list or document of the first user in between.
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
  await page.goForward()
  await see('待审批')
  await page.goForward()
  await expect(page).toHaveURL(/#\/home$/)
  await see('待审批')
  // The browser logs a request that was rejected during the sign-out.
  faults.length = 0
})

test('a reload restores the open document even if its id is not part of the address', async ({ openApp }) => {
  const { page, tap } = await openApp({ as: 'approver', at: '/Order' })
  await page.locator('.doc-card').first().getByRole('heading').click()
  await tap('更多')
  await tap('变更')
  const name = page.getByPlaceholder('请输入合同名称')
  const before = await name.inputValue()
  await page.reload()
  await expect.poll(() => name.inputValue()).toBe(before)
})

test('leaving a form needs a confirmation only if it has unsaved changes', async ({ openApp }) => {
  const { page, open, see, tap, type } = await openApp({ as: 'sales', at: '/setCompany' })
  await open('/setProductServerAdd')
  // Touches the form without changing a value, which must not count as an unsaved change.
  await page.getByText('编号', { exact: true }).click()
  await tap('返回')
  await page.waitForURL(/#\/setCompany$/)
  await open('/setProductServerAdd')
  await type('请输入名称', '未存的产品')
  // Leaves by the browser this time. After the refusal both the form and its input have to be
  // there, and the button of the screen has to ask again.
  await page.goBack()
  await see('内容尚未保存，确定离开吗？')
  await tap('取消')
  await expect.poll(() => page.getByPlaceholder('请输入名称').inputValue()).toBe('未存的产品')
  await tap('返回')
  await tap('确定')
  await page.waitForURL(/#\/setCompany$/)
})

test('a wheel picker can be used with the keyboard, and returns the focus to its field', async ({ openApp }) => {
  const { page } = await openApp({ as: 'sales', at: '/setCompanyAdd' })
  const kind = page.locator('.van-field', { hasText: '类型' })
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  await kind.focus()
  await press('Enter')
  // Keys pressed before the dialog has the focus would still go to the field behind it.
  await expect(page.getByRole('dialog')).toBeFocused()
  await press('Escape')
  await expect(kind).toBeFocused()
  await press('Enter')
  await expect(page.getByRole('dialog')).toBeFocused()
  // The sequence relies on the number and order of the focusable elements in the dialog, so
  // another button there changes which one Enter hits.
  await press('Tab', 'Tab', 'Tab', 'Tab', 'Enter', 'Shift+Tab', 'Shift+Tab', 'Enter')
  await expect(kind).toBeFocused()
  await expect(kind).toHaveText(/客户$/)
})

for (const [list, own, twin] of [
  ['/procurementOrder', 'procurementInfo', 'orderInfo'], ['/inInventory', 'inventoryDetails', 'outInventoryDetails'],
]) {
  test(`${twin} redirects to ${own} if the document is of the other kind`, async ({ openApp }) => {
    const { page, visit } = await openApp({ as: 'admin', at: list })
    await page.locator('.doc-card').first().getByRole('heading').click()
    // The slashes around the name matter: without them inventoryDetails could also match a longer
    // route name that contains it.
    await page.waitForURL(new RegExp(`#/${own}/`))
    const id = page.url().split('/').pop()
    // Opens the same id under the twin route. With id 12, /orderInfo/12 has to end at
    // /procurementInfo/12.
    await visit(`/${twin}/${id}`)
    await page.waitForURL(new RegExp(`#/${own}/${id}`))
    await page.getByRole('heading').first().waitFor()
  })
}
