/*
 * Two browser tests for the finance role: creating and deleting a bank account, and toggling the
 * closed state of a month. The second one replaces a server answer through a page route, and
 * removes that route before the last click so that the request reaches the server again.
 */
import { expect } from 'vitest'
import { test } from './app'

test('an account of the company needs a subject, and can be deleted as long as nothing has moved on it', async ({ openApp }) => {
  const { page, tap, type, see } = await openApp({ as: 'finance', at: '/bankAccount' })
  await page.getByLabel('新建').last().click()
  await type('输入账户名', '工资专户')
  await tap('提交')
  // Only the name is filled in so far, so the first submit must stop at the message about missing
  // fields.
  await see('请填写完整！')
  await page.getByPlaceholder('输入账号').first().fill('宁波银行杭州分行')
  await tap('科目编码')
  await tap('银行存款-一般户')
  await tap('提交')
  await tap('工资专户')
  await see('100202')
  await tap('删除')
  await tap('确定')
  await expect.poll(() => page.getByText('工资专户').count()).toBe(0)
})

test('a month is closed and opened again; where the server refuses, its switch goes back', async ({ openApp }) => {
  const { page, see } = await openApp({ as: 'finance', at: '/accountingPeriod' })
  const month = page.getByRole('switch').last()
  const open = () => month.getAttribute('aria-checked')
  await month.click()
  await see('已结账')
  expect(await open()).toBe('false')
  // The refusal is only in the body: the HTTP status stays 200, so the app has to read `status` to
  // notice it.
  await page.route('**/updateAccountingPeriod*', (route) =>
    route.fulfill({ json: { status: 500, message: '上月尚未结账', data: null } }))
  await month.click()
  await see('上月尚未结账')
  await expect.poll(open).toBe('false')
  await page.unroute('**/updateAccountingPeriod*')
  await month.click()
  await expect.poll(open).toBe('true')
})
