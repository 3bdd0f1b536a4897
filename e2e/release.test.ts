/*
 * Checks how an open page copes when the files it was built from disappear from the server. The
 * helper release puts routes in front of the real site, so nothing on disk changes and the effect
 * is limited to one page. The tests call it after the first screen has loaded, then open code that
 * is not loaded yet or reload.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test, type User } from './app'

const read = (file: string) => readFile(join(process.env.SITE!, file), 'utf8')

/** Simulates a new release: its files have new names, and the files of the open release are deleted. */
async function release({ page }: User) {
  await page.route('**/assets/**', (route) => {
    // An address below assets/next/ splits into two parts and yields the file name. An old address
    // such as /assets/a.js has no second part, so file is undefined and the answer is 404.
    const [, file] = route.request().url().split('/assets/next/')
    return file ? route.fulfill({ path: join(process.env.SITE!, 'assets', file) }) : route.fulfill({ status: 404 })
  })
  const html = (await read('index.html')).replaceAll('assets/', 'assets/next/')
  await page.route((url) => url.pathname === '/', (route) => route.fulfill({ contentType: 'text/html', body: html }))
}

// The browser logs each deleted file.
test.afterEach(({ faults }) => void (faults.length = 0))

test('a screen whose code was replaced by a new release offers a reload, and opens after it', async ({ openApp }) => {
  const user = await openApp({ as: 'approver', at: '/Order' })
  const heading = user.page.locator('.doc-card').first().getByRole('heading')
  await heading.waitFor()
  await release(user)
  await heading.click()
  await user.see('应用已更新')
  await user.tap('重新加载')
  await user.see('执行情况')
})

test('reloading for a new release needs a confirmation if a form has unsaved changes', async ({ openApp }) => {
  const user = await openApp({ as: 'sales', at: '/setCompanyAdd' })
  const { page, see, tap, type } = user
  const name = page.getByPlaceholder('请填写名称')
  await type('请填写名称', '未写完')
  await release(user)
  await tap('负责人')
  await see('应用已更新')
  await tap('重新加载')
  await see('内容尚未保存，确定离开吗？')
  await tap('取消')
  await tap('返回')
  await expect(name).toHaveValue('未写完')

  // Opens another picker to get the offer again. This time the loss is confirmed, so the name has
  // to be empty after the reload.
  await page.locator('.van-cell', { hasText: /^地址\s*请选择/ }).click()
  await see('应用已更新')
  await tap('重新加载')
  await tap('确定')
  await expect(name).toHaveValue('')
  await tap('负责人')
  await see('部门：')
})

test('a cached page of the previous release reloads itself, and shows an error if that does not help', async ({ openApp }) => {
  const user = await openApp({ as: 'staff', at: '/mineInfo' })
  const { page, see } = user
  await see('个人信息')
  await release(user)
  const cachedPage = await read('index.html')
  let cacheHits = 1
  // The route added last runs first. The first load takes the old page and lowers cacheHits from 1
  // to 0, and the next one lowers it to -1 and falls back to the new page. A negative count thus
  // proves a second load.
  await page.route((url) => url.pathname === '/', (route) =>
    cacheHits-- > 0 ? route.fulfill({ contentType: 'text/html', body: cachedPage }) : route.fallback())
  await page.reload()
  await see('个人信息')
  expect(cacheHits).toBeLessThan(0)

  // Infinity stays the same when lowered, so every load gets the old page until the count is set
  // to 0.
  cacheHits = Infinity
  await page.evaluate(() => sessionStorage.clear())
  await page.reload()
  await see('应用的启动文件加载失败')
  cacheHits = 0
  await page.getByText('重试').click()
  await see('个人信息')
})
