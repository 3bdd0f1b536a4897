/*
 * Checks the contract list and its detail screen from three sides: masked amounts, approval and
 * completion, and the way back from a settlement. The tests choose their contracts by what the
 * cards show, such as a button or a piece of text, rather than by an id. Permissions are changed
 * in the browser's storage, not on the server, so the first test covers only what the screen
 * displays.
 */
import { expect, test } from './app'

test('a user who may only see the total of a contract sees no other amounts', async ({ openApp }) => {
  const { page, see, tap } = await openApp({ as: 'sales', at: '/Order' })
  // The permission list is a JSON array of strings kept in both storages. It is removed from both,
  // and the reload makes the app start with the reduced list.
  await page.evaluate(() => {
    const without = (text: string) => JSON.stringify(JSON.parse(text).filter((one: string) => one !== 'data:sale:money:menu'))
    for (const storage of [localStorage, sessionStorage]) {
      storage.setItem('userpermissions', without(storage.getItem('userpermissions')!))
    }
  })
  await page.reload()
  await page.locator('.doc-card').first().click()
  const total = await page.locator('header .amount').first().innerText()
  expect(total).toMatch(/^￥ [\d,]+\.\d\d$/)
  await see(/^已结算/)
  // The set reduces all amounts to their distinct values. An empty section fails too, because an
  // empty set does not equal one with `***`.
  expect(new Set(await page.locator('section dd.amount').allInnerTexts())).toEqual(new Set(['***']))
  await tap('产品详情')
  const cell = (label: string) => page.locator(`dt:text-is("${label}") + dd`).first().innerText()
  await see('单价')
  expect([await cell('单价'), await cell('金额'), await cell('税额')]).toEqual(['***', '***', '***'])
  expect(await cell('数量')).toMatch(/^\d+$/)
  // `slice(2)` drops the currency sign and the space, so `￥ 2,000.00` becomes `2,000.00`.
  await see(`金额合计：${total.slice(2)}`)
})

test('an approval updates the list, and completing a contract with open amounts needs a confirmation', async ({ openApp }) => {
  const { page, see, tap } = await openApp({ as: 'approver', at: '/Order' })
  await page.getByRole('tab', { name: '待审批' }).click()
  // The button is part of the filter, so a card leaves this set as soon as it can no longer be
  // approved.
  const waiting = page.locator('.doc-card', { hasText: '韩雪松' }).filter({ has: page.getByRole('button', { name: '同意' }) })
  // `count` does not wait, so the first card has to be there before the cards are counted.
  await waiting.first().waitFor()
  const before = await waiting.count()
  await waiting.first().getByRole('button', { name: '同意' }).click()
  await tap('确定')
  await see('审批成功！')
  await expect.poll(() => waiting.count()).toBe(before - 1)

  await page.getByRole('tab', { name: '执行中' }).click()
  await page.locator('.doc-card', { hasText: '200项' }).click()
  await tap('更多')
  await tap('完成')
  await see(/该合同还有未结算金额.*确定要完成吗/)
  await tap('确定')
  await see('已完成！')
  await page.getByRole('button', { name: '续费' }).waitFor()
})

test('a step back from a settlement restores the tab of the contract', async ({ openApp }) => {
  const { page, tap } = await openApp({ as: 'sales', at: '/Order' })
  // Without `exact`, a longer button name that contains this text would match as well.
  const settle = page.getByRole('button', { name: '结算', exact: true })
  await page.locator('.doc-card', { has: settle }).first().getByRole('heading').click()
  await tap('产品详情')
  await settle.last().click()
  await page.waitForURL(/saleSettlement/)
  await page.goBack()
  await page.getByRole('tab', { name: '产品详情', selected: true }).waitFor()
  await settle.last().waitFor()
})
