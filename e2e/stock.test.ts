import { expect, test, type User } from './app'

/** Agrees to the document and, as the keeper of the warehouse, confirms it. */
async function decide({ page, tap, see }: User, list: string, what: string) {
  const card = page.locator('.doc-card').filter({ hasText: what }).first()
  await card.getByText('同意', { exact: true }).click()
  await tap('确定')
  await see('审批成功！')
  await page.goto(`/#${list}`)
  await card.getByText('查看', { exact: true }).or(card.locator('h3')).first().click()
  await tap('确认')
  await tap('确定')
  await see('确认成功')
}

test('goods of a purchase come in in part, and some of them go back to the supplier', async ({ openApp }) => {
  const keeper = await openApp({ as: 'stock', at: '/waitinInventory' })
  const { page, tap, see, type, open } = keeper
  await type('采购合同号、采购合同摘要、产品服务', '结构胶')
  await expect(page.locator('.doc-card')).toHaveCount(1)
  await tap('入库')
  await tap(/^结构胶（/)
  await tap('+ 选择属性')
  await type('请输入批次号', 'B0101')
  await page.getByLabel('数量').last().fill('40')
  await tap('保存')
  await see('2,690.40')
  await tap('保存')
  await tap('提交')
  await see('提交成功！')
  await decide(keeper, '/inInventory', '结构胶')

  // What has come in can go back, from the same batch.
  await open('/rejectedWh')
  await page.locator('.doc-card').filter({ hasText: '结构胶' }).first().getByText('退货').click()
  await tap(/^结构胶（/)
  await see('B0101,')
  await tap('+ 选择属性')
  await page.getByLabel('出库数量').last().fill('15')
  await tap('确定')
  await tap('保存')
  await tap('提交')
  await see('提交成功！')
  await decide(keeper, '/outInventory', '结构胶')

  // The contract awaits them again: 986, less 40, and 15 more.
  await open('/waitinInventory')
  await page.locator('.doc-card').filter({ hasText: '结构胶' }).getByText('入库', { exact: true }).click()
  await see(/^961$/)
})
