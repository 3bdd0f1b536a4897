/*
 * Tests two stock documents in the browser: an assembly, whose message sends the approver to the
 * PC, and a stock count. The count locks a warehouse, enters quantities and confirms the two
 * documents that result. At the end, the stock of three products must equal what was counted.
 */
import { expect, test } from './app'

test('the message about an assembly tells the approver to use the PC', async ({ openApp }) => {
  const { see, tap } = await openApp({ as: 'productionHead', at: '/notification' })
  await tap(/组装拆卸单.*待您审批/)
  await see('请去pc端进行组装拆卸的审批功能')
  await tap('确定')
  await see('我发起')
})

test('the stock of a locked warehouse equals the stock count once the keeper has confirmed it', async ({ openApp }) => {
  const { page, card, press, tap, see, search, open } = await openApp({ as: 'stock', at: '/InventoryCheck' })
  await page.getByLabel('新建').click()
  await tap('锁定/解锁仓库')
  await press('成品仓', '锁定')
  await see('[成品仓]已锁定！')

  await open('/inventoryCheckEdit/-1/1')
  await tap('盘点仓库')
  await tap('成品仓')
  await tap('确定')
  /** Enters the counted quantity of a product. */
  async function count(name: RegExp, quantity: string) {
    await tap(name)
    await page.getByLabel('盘点数量').fill(quantity)
    await tap('保存')
  }
  await count(/^输送带接头套件/, '100.5')
  await tap('提交')
  // Only one product has a quantity so far, so the submission has to be refused and the form stays
  // open for the next steps.
  await see('盘点数量不能为空！')
  // Choosing the same warehouse again keeps the counted quantities.
  await tap('盘点仓库')
  await tap('确定')
  await count(/^锁付批头组件/, '1900')
  // One machine is missing. Its count starts with the lots on hand, so remove one of them.
  await tap(/^伺服压装机/)
  // Reads the number of lots from the heading of the lines. With one lot removed, the expected
  // stock is `onHand - 1`.
  const onHand = Number((await page.getByText(/^行明细/).textContent())?.match(/\d+/)?.[0])
  await page.getByLabel(/^移除CP1004/).first().click()
  await tap('保存')
  // Leave out all other products.
  const others = page.locator('article').filter({ hasText: '库存数量', hasNotText: /接头套件|批头组件|压装机/ })
  // Takes the first match again each time, because a removal changes what the locator finds.
  while (await others.count()) await others.first().getByLabel(/^移除/).click()
  await tap('提交')
  await see('提交成功！')

  await card('成品仓').getByRole('heading').click()
  await see('待确认')
  for (const document of [/^CK/, /^RK/]) {
    await tap('出入库明细')
    await tap(document)
    await tap('确认')
    await tap('确定')
    await see('确认成功')
  }
  await see('已确认')

  for (const [name, quantity] of [['输送带接头套件', '100.5'], ['锁付批头组件', '1900'], ['伺服压装机', String(onHand - 1)]] as const) {
    await open('/check')
    await search('名称，编号', name)
    await card(name).click()
    await expect(page.locator('article').filter({ hasText: '成品仓' })).toContainText(quantity)
  }
})
