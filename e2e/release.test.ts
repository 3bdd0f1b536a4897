import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test, type User } from './app'

const read = (file: string) => readFile(join(process.env.SITE!, file), 'utf8')

/** Puts another release in the place of the one that is open: its files have other names, and the former ones are gone. */
async function release({ page }: User) {
  await page.route('**/assets/**', (route) => {
    const [, file] = route.request().url().split('/assets/next/')
    return file ? route.fulfill({ path: join(process.env.SITE!, 'assets', file) }) : route.fulfill({ status: 404 })
  })
  const html = (await read('index.html')).replaceAll('assets/', 'assets/next/')
  await page.route((url) => url.pathname === '/', (route) => route.fulfill({ contentType: 'text/html', body: html }))
}

// The browser notes each file that is gone.
test.afterEach(({ faults }) => void (faults.length = 0))

test('a screen of a former release offers the new one, and opens there', async ({ openApp }) => {
  const user = await openApp({ as: 'approver', at: '/Order' })
  const heading = user.page.locator('.doc-card').first().getByRole('heading')
  await heading.waitFor()
  await release(user)
  await heading.click()
  await user.see('应用已更新')
  await user.tap('重新加载')
  await user.see('执行情况')
})

test('whoever has typed something is asked before the new release takes the place of a form', async ({ openApp }) => {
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

  await page.locator('.van-cell', { hasText: /^地址\s*请选择/ }).click()
  await see('应用已更新')
  await tap('重新加载')
  await tap('确定')
  await expect(name).toHaveValue('')
  await tap('负责人')
  await see('部门：')
})

test('a page from before the last release loads itself afresh, and says so where that does not help', async ({ openApp }) => {
  const user = await openApp({ as: 'staff', at: '/mineInfo' })
  const { page, see } = user
  await see('个人信息')
  await release(user)
  const former = await read('index.html')
  let kept = 1
  await page.route((url) => url.pathname === '/', (route) =>
    kept-- > 0 ? route.fulfill({ contentType: 'text/html', body: former }) : route.fallback())
  await page.reload()
  await see('个人信息')
  expect(kept).toBeLessThan(0)

  kept = Infinity
  await page.evaluate(() => sessionStorage.clear())
  await page.reload()
  await see('应用的启动文件加载失败')
  kept = 0
  await page.getByText('重试').click()
  await see('个人信息')
})
