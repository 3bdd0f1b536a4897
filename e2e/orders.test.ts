/*
 * Follows a production order across several users and checks that the costs shown at the end agree
 * with the amounts seen on the way. Every role has its own page, and the steps depend on each
 * other: approval comes before the materials are drawn, and the work is reported before the order
 * is completed. The helpers agree and confirm find a document by its title in a list, while figure
 * reads a number for the comparisons. A second test covers a failed request for the steps.
 */
import { expect, test, type User } from './app'

const PRODUCT = '滚筒升降移载机'

async function agree(user: User, list: string, title = PRODUCT) {
  await user.open(list)
  await user.agree(title)
}

/**
 * Builds on agree, so the list is opened and the document approved there before the same title is
 * confirmed.
 */
async function confirm(keeper: User, list: string, title = PRODUCT) {
  await agree(keeper, list, title)
  await keeper.confirm(title)
}

/** The number beside a label. */
async function figure({ page }: User, label: string | RegExp) {
  // Skips matches inside covered screens and takes the last of the rest. The text of the parent
  // includes the label, so only digits and dots are kept: "合计：1,234.50" becomes 1234.5. A minus
  // sign is lost too, and a digit in the label would end up in the number.
  const text = await page.getByText(label).and(page.locator(':not(.covered *)')).last().locator('..').innerText()
  return Number(text.replace(/[^\d.]/g, ''))
}

test('a product is made for a contract, and stocked in at its production cost', async ({ openApp }) => {
  const planner = await openApp({ as: 'admin', at: '/Order' })
  const { page, card, press, tap, see, type, open } = planner
  await page.getByRole('tab', { name: '执行中' }).click()
  await type('合同编号、摘要、往来单位名称', PRODUCT)
  await card(PRODUCT).getByRole('heading').click()
  await tap('更多')
  await tap('生成加工单')
  const line = page.locator('label').filter({ hasText: PRODUCT }).first()
  await line.getByPlaceholder('请输入数量').fill('2')
  await tap('确定')
  await see('提交成功！')
  await press(PRODUCT, '修改')
  await see('下料切割')
  await tap('提交')
  await see('提交成功！')
  const head = await openApp({ as: 'productionHead', at: '/processing' })
  await agree(head, '/processing')

  await page.getByRole('tab', { name: '生产中' }).click()
  await press(PRODUCT, '领料')
  await see('领料明细')
  // Read before submission and kept, to be compared with the material cost of the finished order.
  const materialAmount = await figure(planner, /^合计：/)
  await tap('提交')
  await see('提交成功！')
  const stock = await openApp({ as: 'stock', at: '/outInventory' })
  await confirm(stock, '/outInventory', '等3种')

  const worker = await openApp({ as: 'staff', at: '/unbookedOrderList' })
  await worker.press('下料切割', '报工')
  await worker.tap('负责人(员工)')
  await worker.tap('袁志强')
  await worker.page.getByLabel('完成数量').fill('2')
  await worker.tap('提交')
  await worker.see('提交成功')
  await agree(head, '/bookedOrderList', '下料切割')

  await open('/processing')
  // The check of the form fails here, but does not block it: the server checks the order again on submission.
  await planner.spoil('/api/sys/whManufactureAll/getProcessingParam')
  await press(PRODUCT, '完工')
  await see('测试：请求被拒绝')
  await tap('入库仓库')
  await tap('成品仓')
  await tap('确定')
  // Wait until the picker is closed, since the next button has the same label.
  await expect(page.locator('.van-picker')).toBeHidden()
  await page.getByLabel('完工数量').fill('2')
  await tap('确定')
  await see('完工成功！')
  await confirm(stock, '/inInventory')

  await card(PRODUCT).getByRole('heading').click()
  await see('已完工')
  const [material, work, overhead, all, each] = await Promise.all(
    ['材料成本', '人工成本', '制造费用分摊', '总成本', '单位成本'].map((label) => figure(planner, label)),
  )
  expect([material, work]).toEqual([materialAmount, 24])
  expect(all).toBeCloseTo(material + work + overhead, 2)
  // Two pieces were made. The unit cost is compared less strictly than the total, since a rounded
  // half may differ: 100.01 / 2 is 50.005, which two decimals cannot show.
  expect(each).toBeCloseTo(all / 2, 1)
  await tap('完工返工')
  await tap(/^RK\d+$/)
  await see('入库金额')
  expect(await figure(planner, '入库金额')).toBe(all)
})

test('a production order can be created without steps if these cannot be loaded', async ({ openApp }) => {
  const planner = await openApp({ as: 'admin', at: '/processing' })
  const { page, tap, see } = planner
  await page.getByRole('button', { name: '新建' }).click()
  await tap('内部加工单')
  // Set before the product is chosen, since that choice triggers the request.
  await planner.spoil('/api/whMaterialsAll/getProcedureList')
  await tap('产品')
  await tap('结构胶')
  await see('测试：请求被拒绝')
  await page.getByLabel('摘要').fill('试制')
  await page.getByLabel('计划数量').fill('1')
  await tap('保存草稿')
  await see('提交成功！')
  await expect(planner.card('试制')).toContainText('结构胶')
})
