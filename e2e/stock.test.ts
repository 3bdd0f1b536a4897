/*
 * Follows one lot of an ordered product through the warehouses in the browser: a partial receipt,
 * a transfer and a return to the supplier. One user submits, agrees and confirms. The steps must
 * run in this order, since each uses what the one before left: lot B0101 receives 40, passes on 25
 * and sends back the other 15.
 */
import { expect, test, type User } from './app'

/** Agrees to the newest document with these goods, as whoever has to. */
async function agree({ press, tap, see }: User, what: string) {
  await press(what, '同意')
  await tap('确定')
  await see('审批成功！')
}

/** What is agreed to moves once the keeper of the warehouse confirms it. */
async function confirm({ card, tap, see, open }: User, list: string, what: string) {
  await open(list)
  await card(what).getByRole('heading').click()
  await tap('确认')
  await tap('确定')
  await see('确认成功')
}

test('goods of a purchase come in in part, move to another warehouse and go back to the supplier', async ({ openApp }) => {
  const keeper = await openApp({ as: 'stock', at: '/waitinInventory' })
  const { page, card, press, tap, see, type, open } = keeper
  await type('采购合同号、采购合同摘要、产品服务', '结构胶')
  await expect(page.locator('.doc-card')).toHaveCount(1)
  await tap('入库')
  // Keeps the ordered total for the last step. Everything except digits is removed, so a decimal
  // point would vanish too.
  const ordered = Number((await page.getByText('数量合计').innerText()).replace(/\D/g, ''))
  await tap(/^结构胶（/)
  await tap('+ 选择属性')
  await type('请输入批次号', 'B0101')
  await page.getByLabel('数量').last().fill('40')
  await tap('保存')
  await see('2,690.27')
  await tap('保存')
  await tap('提交')
  await see('提交成功！')
  await agree(keeper, '结构胶')
  await confirm(keeper, '/inInventory', '结构胶')

  await open('/attributeCheck')
  await type('名称，编号', '结构胶')
  await expect(card('B0101')).toContainText('40')

  await open('/allocationEdit/-1')
  for (const [place, warehouse] of [['调入仓库', '成品仓'], ['调出仓库', '原料仓']]) {
    await tap(place)
    await tap(warehouse)
    await tap('确定')
  }
  await tap('+ 添加调拨明细')
  await tap('产品服务名称')
  await type('名称，编号、规格', '结构胶')
  // Waits until the search has narrowed the list to one product. Matches inside elements of the
  // class `covered` do not count.
  await expect(page.locator(':not(.covered *)').getByText('结构胶')).toHaveCount(1)
  await tap('结构胶')
  await tap('+ 选择属性')
  const lot = page.locator('label').filter({ hasText: 'B0101' })
  await lot.getByText('B0101').click()
  await lot.getByLabel('出库数量').fill('25')
  await tap('确定')
  await tap('保存')
  await tap('提交')
  await see('提交成功！')
  await agree(keeper, '库存调拨')

  // What is left there goes back.
  await open('/rejectedWh')
  await press('结构胶', '退货')
  await tap(/^结构胶（/)
  await see('B0101,')
  await tap('+ 选择属性')
  await see('库存数量')
  await page.getByLabel('出库数量').last().fill('15')
  await tap('确定')
  await tap('保存')
  await tap('提交')
  await see('提交成功！')
  await agree(keeper, '结构胶')
  await confirm(keeper, '/outInventory', '结构胶')

  // The contract awaits them again: 40 less, and 15 more.
  await open('/waitinInventory')
  await press('结构胶', '入库')
  // 40 came in and 15 went back, so `ordered` - 40 + 15 = `ordered` - 25 are still open. The
  // anchors keep longer numbers that contain these digits from matching.
  await see(new RegExp(`^${ordered - 25}$`))
})
