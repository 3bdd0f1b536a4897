/*
 * Concerns lists and the pickers and forms opened from them, with a focus on paging, the browser
 * history and late or refused requests. Several tests record the requests of the page, because the
 * screen alone cannot show that a request was repeated or left out. The last test has two cashiers
 * choose overlapping documents.
 */
import { expect, test } from './app'

test('scrolling to the end loads the next page, or offers a retry; another tab starts at the top', async ({ openApp }) => {
  const { page, see, tap } = await openApp({ as: 'admin', at: '/Order' })
  const cards = page.locator('.doc-card')
  await cards.first().waitFor()
  // Far more than any list is high, so the browser stops at the end.
  const toEnd = () => page.evaluate(() => document.querySelector('.app-main')!.scrollTo(0, 1e6))
  const requestedPages: number[] = []
  await page.route('**/api/om/sellsorder*', async (route) => {
    requestedPages.push(route.request().postDataJSON().page)
    // Only the first request for a further page is refused, the retry goes through.
    if (requestedPages.length > 1) return route.continue()
    return route.fulfill({ json: { status: 500, message: '服务器繁忙', data: null } })
  })
  await toEnd()
  await see('服务器繁忙')
  await tap('服务器繁忙，点击重试')
  // Scrolls on each poll, since the end moves down when a page has been added.
  const pages = async () => {
    await toEnd()
    return requestedPages.slice(0, 3)
  }
  // Page 2 fails, is requested again, and only then comes page 3. A skipped page would give 2, 3.
  await expect.poll(pages).toEqual([2, 2, 3])
  await page.getByRole('tab', { name: '执行中' }).click()
  await expect(cards.first().getByRole('heading')).toBeInViewport()
})

test('a picker that is a route returns to the form that opened it, and the form keeps its input', async ({ openApp }) => {
  const { page, open, see, tap } = await openApp({ as: 'sales', at: '/setCompany' })
  await page.locator('.doc-card').first().waitFor()
  await open('/orderAdd')
  await page.getByPlaceholder(/合同情况说明/).fill('未写完的合同')
  await tap('客户')
  await see('联系人')
  const row = page.locator('.pick-row').first()
  const name = await row.getByRole('heading').innerText()
  await row.click()
  await page.waitForURL(/#\/orderAdd$/)
  await see(name)
  expect(await page.getByPlaceholder(/合同情况说明/).inputValue()).toBe('未写完的合同')
  await page.goBack()
  // Leaving the form with unsaved input asks first, so the step back needs a confirmation.
  await tap('确定')
  await page.waitForURL(/#\/setCompany$/)
})

test('a step back closes a picker, the next one the filter panel below it, and the list stays open', async ({ openApp }) => {
  const { page, open, see } = await openApp({ as: 'admin', at: '/help' })
  await open('/setCompany')
  await see('编号')
  await page.getByLabel('筛选').click()
  await page.getByRole('button', { name: '请选择' }).click()
  const picker = page.getByPlaceholder('名称', { exact: true })
  await picker.waitFor()
  await page.goBack()
  await picker.waitFor({ state: 'detached' })
  const apply = page.getByRole('button', { name: '确定' })
  await apply.waitFor()
  await page.goBack()
  // The panel may stay in the document when closed, so being hidden is enough here, unlike for the
  // picker.
  await apply.waitFor({ state: 'hidden' })
  expect(page.url()).toMatch(/#\/setCompany$/)
})

test('another tab includes a keyword that is still debounced, unless this tab clears the search', async ({ openApp }) => {
  const { page, visit } = await openApp({ as: 'admin' })
  const text = '没有这样的单据'
  // The last entry is the keyword expected after the change of tab: the first list clears its
  // search, the second keeps it.
  const lists = [
    ['/deliver', '/api/rs/getDeliverByAnyField', '已确认', ''], ['/Order', '/api/om/sellsorder', '执行中', text],
  ] as const
  for (const [list, path, tab, kept] of lists) {
    await visit(list)
    await page.locator('.doc-card').first().waitFor()
    const keywords: string[] = []
    // Each round has its own array and path, so listeners left from an earlier round do not
    // disturb this one.
    page.on('request', (request) => request.url().includes(path) && keywords.push(request.postDataJSON().keyword))
    await page.clock.install()
    const box = page.getByRole('searchbox')
    await box.fill(text)
    await page.getByRole('tab', { name: tab }).click()
    await expect(box).toHaveValue(kept)
    // Moves the clock on so that a search still waiting for its delay would be sent now.
    await page.clock.runFor(5000)
    // Exactly one request: the tab sends the right keyword at once, and the delayed search does
    // not follow it.
    expect(keywords).toEqual([kept])
  }
})

test('after switching between two lists several times, one step back leaves them', async ({ openApp }) => {
  const { page, see, tap, visit } = await openApp({ as: 'admin' })
  await visit('/deliver')
  await page.getByRole('tab', { name: '已确认' }).click()
  for (let turn = 0; turn < 2; turn++) {
    await tap('待交付列表')
    await page.waitForURL(/#\/unDeliver$/)
    // The reload checks that switching still replaces the entry in the history when the app has
    // lost its memory of the earlier steps.
    await page.reload()
    await tap('已交付列表')
    await page.waitForURL(/#\/deliver$/)
  }
  await tap('返回')
  await page.waitForURL(/#\/home$/i)
  await see('公司简报')
})

test('after a rejected payment the list no longer shows the document that a colleague has paid', async ({ openApp }) => {
  async function choose(...places: number[]) {
    const user = await openApp({ as: 'cashier', at: '/pendingPayList' })
    const cards = user.page.locator('.doc-card')
    const numbers = []
    for (const at of places) {
      numbers.push(await cards.nth(at).getByRole('button').innerText())
      // Tap near the corner: buttons in the middle of the card may open something else.
      await cards.nth(at).click({ position: { x: 40, y: 24 } })
    }
    await user.tap('付款')
    await user.tap('付款账户')
    await user.tap('确定')
    return { ...user, numbers }
  }
  // Both choose the first card, and each a second one of their own. After the payment by `quick`,
  // the choice of `slow` is half outdated.
  const [slow, quick] = [await choose(0, 1), await choose(0, 2)]
  await quick.tap('确认')
  await quick.see('提交成功！')
  const refused = slow.page.waitForResponse('**/createPaymentByObligations*')
  await slow.tap('确认')
  // The payment is refused as a whole, although the other document could still be paid.
  expect(await (await refused).json()).not.toMatchObject({ status: 200 })
  await slow.tap('返回')
  await slow.tap('确定')
  const [paid, open] = slow.numbers
  await expect(slow.page.getByText(paid!)).toHaveCount(0)
  // Documents that can still be paid stay ticked.
  await expect(slow.page.getByRole('checkbox', { checked: true })).toHaveCount(1)
  // The count above and this name together show that the remaining tick is on the unpaid document.
  await expect(slow.page.getByRole('checkbox', { name: open, checked: true })).toHaveCount(1)
})
