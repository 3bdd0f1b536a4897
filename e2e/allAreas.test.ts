/*
 * Follows one contract for a machine through sales, purchasing, stock, production, delivery,
 * settlement, invoicing and receipt, with a separate signed-in user for each role. The users share
 * no state in the browser; they find each other's documents by contract name, customer, machine or
 * price, taking the first match in a list. Stock, the month's figures on Home and the inflow
 * report are read before and after, and the test compares the two readings. The stages build on
 * one another, so they cannot be reordered.
 */
import { expect, numberIn, onHome, test, type Role, type User } from './app'

const MACHINE = '滚筒升降移载机'
const PRICE = '15,600.00'
const CONTRACT = '常州总装线移载机'
/** Materials of one machine, with their quantities. */
const PARTS = { 镀锌方管: 4, 气缸: 2, 光电传感器: 2 }
const SUPPLIER = '深圳宝安区前海机器人应用有限公司'
const CUSTOMER = '宁波海曙恒泽汽车零部件有限公司'

async function agree(user: User, list: string, title: string) {
  await user.visit(list)
  await user.agree(title)
}

/**
 * The approval leaves the keeper on the list, so the second step works there without another
 * visit.
 */
async function confirm(keeper: User, list: string, title: string) {
  await agree(keeper, list, title)
  await keeper.confirm(title)
}

/** Stock on hand of the machine and its materials. */
async function inStock(keeper: User) {
  // The machine comes first, then the materials in the order of `PARTS`. The final comparison goes
  // by position.
  const counts: number[] = []
  await keeper.visit('/check')
  for (const product of [MACHINE, ...Object.keys(PARTS)]) {
    await keeper.type('名称，编号', product)
    // One card left means that the search has taken effect. Until then the list can still show the
    // result for the previous product.
    await expect(keeper.page.locator('.doc-card')).toHaveCount(1)
    counts.push(await numberIn(keeper.card(product), /库存现有量\s*([\d.]+)/))
  }
  return counts
}

/** Amounts signed, delivered and received this month, as shown on Home. */
const thisMonth = (seller: User) => onHome(seller, '销售新签金额(元)', '本月交付金额(元)', '本月回款金额(元)')

/** Total inflow according to the report. */
async function received(finance: User) {
  await finance.visit('/capitalFlows/1')
  await finance.see('占比')
  await finance.tap(/^合计/)
  const total = finance.page.locator('dl > div', { hasText: '流入合计' }).filter({ visible: true }).locator('dd')
  // Matches only a complete amount with two decimals, so `numberIn` keeps polling while the field
  // shows anything else. `15,600.00` becomes 15600.
  return numberIn(total, /^([\d,]+\.\d\d)$/)
}

async function submit({ tap, see }: User) {
  await tap('提交')
  await see('提交成功！')
}

// Test files start in alphabetical order. This one takes longest, so its name makes it start early.
test('a machine is sold, its materials bought, then it is made, delivered, invoiced and paid, and all figures agree', async ({
  openApp,
}) => {
  const enter = (as: Role) => openApp({ as, at: '/mine' })
  // The names here follow the order of the roles below; `admin` acts as the planner. Each has its
  // own browser context, so they can sign in at the same time.
  const [seller, approver, planner, keeper, finance] = await Promise.all(
    (['sales', 'approver', 'admin', 'stock', 'finance'] as const).map(enter),
  )
  const figures = () => Promise.all([inStock(keeper), thisMonth(seller), received(finance)])
  // A baseline, since the demo data need not start at zero.
  const [stock, month, money] = await figures()

  await seller.visit('/salesOrderEdit')
  await seller.tap('自动编号')
  await seller.type('请输入合同名称', CONTRACT)
  await seller.tap('请选择客户')
  await seller.type('客户名称、电话', CUSTOMER)
  await seller.tap(CUSTOMER)
  await seller.tap('合同明细')
  await seller.tap('+ 添加合同明细')
  await seller.tap('请选择产品服务')
  await seller.type('名称，编号、规格', MACHINE)
  await seller.tap(MACHINE)
  await seller.see(PRICE)
  await seller.tap('保存')
  await seller.tap('收款计划')
  await seller.tap('+ 添加收款计划')
  for (const term of ['一次性付清', '确定']) await seller.tap(term)
  await seller.see('累计百分比:100%')
  await seller.tap('确定')
  await submit(seller)
  await agree(approver, '/Order', CONTRACT)

  await planner.visit('/Order')
  await planner.card(CONTRACT).getByRole('heading').click()
  await planner.tap('更多')
  await planner.tap('生成采购单')
  await planner.tap(MACHINE)
  await planner.tap('是')
  for (const [part, quantity] of Object.entries(PARTS)) {
    // Each material has its own supplier and quantity fields with the same labels, so these
    // lookups stay inside the section of one part.
    const need = planner.page.locator('section').filter({ hasText: part })
    await need.getByText('请选择供应商').click()
    await planner.type('供应商名称、电话', SUPPLIER)
    await planner.tap(SUPPLIER)
    const field = need.getByLabel('采购数量')
    await field.focus()
    await field.fill(String(quantity))
  }
  await planner.tap('确定')
  // The order list has a card for this contract too. Without the wait, the next step could look
  // for 修改 on that card.
  await planner.page.waitForURL(/procurementOrder/)
  await planner.press(CONTRACT, '修改')
  await planner.tap('付款计划')
  await planner.tap('+ 添加付款计划')
  for (const term of ['一次性付清', '确定']) await planner.tap(term)
  await planner.see('累计百分比:100%')
  await planner.tap('确定')
  await submit(planner)
  await agree(await enter('purchaseHead'), '/procurementOrder', CONTRACT)

  await keeper.visit('/waitinInventory')
  await keeper.press(CONTRACT, '入库')
  await keeper.see('镀锌方管')
  await submit(keeper)
  // `PARTS` has three materials, and the card of the receipt is found by that count. The issue of
  // materials to production is found the same way.
  await confirm(keeper, '/inInventory', '等3种')

  await planner.visit('/Order')
  await planner.card(CONTRACT).getByRole('heading').click()
  await planner.tap('更多')
  await planner.tap('生成加工单')
  const line = planner.page.locator('label').filter({ hasText: MACHINE }).first()
  await line.getByText(MACHINE).click()
  await planner.tap('确定')
  await planner.see('提交成功！')
  await planner.press(CONTRACT, '修改')
  await planner.see('下料切割')
  await submit(planner)
  const foreman = await enter('productionHead')
  await agree(foreman, '/processing', CONTRACT)
  await planner.visit('/processing')
  await planner.press(CONTRACT, '领料')
  await planner.see('领料明细')
  await planner.page.getByText('项目', { exact: true }).last().click()
  await planner.tap(CONTRACT)
  await submit(planner)
  await confirm(keeper, '/outInventory', '等3种')

  const worker = await enter('staff')
  await worker.visit('/unbookedOrderList')
  await worker.press('下料切割', '报工')
  await worker.tap('负责人(员工)')
  await worker.tap('袁志强')
  await worker.page.getByLabel('完成数量').fill('1')
  await worker.tap('提交')
  await worker.see('提交成功')
  await agree(foreman, '/bookedOrderList', '下料切割')
  await planner.visit('/processing')
  await planner.press(CONTRACT, '完工')
  await planner.tap('入库仓库')
  await planner.tap('成品仓')
  await planner.tap('确定')
  await planner.page.getByLabel('完工数量').fill('1')
  await planner.tap('确定')
  await planner.see('完工成功！')
  await confirm(keeper, '/inInventory', MACHINE)

  await seller.visit('/Order')
  await seller.press(CONTRACT, '交付')
  await seller.tap('仓库')
  await seller.tap('成品仓')
  await seller.tap('确定')
  await submit(seller)
  await agree(approver, '/deliver', CUSTOMER)
  await keeper.visit('/deliver')
  await keeper.press(CUSTOMER, '确认')
  await keeper.tap('确定')
  await keeper.see('交付确认成功！')

  await seller.visit('/Order')
  await seller.press(CONTRACT, '结算')
  await seller.tap('+ 添加结算对象')
  await seller.tap('一次性付清')
  await seller.tap('确定')
  await seller.tap('提交')
  // The contract is already delivered, so there is no message about an automatic delivery before this one.
  await seller.see('提交成功！')
  await approver.visit('/Settlement')
  await approver.tap('已结算列表')
  // The helper `agree` does not fit here: the tab 已结算列表 has to be opened between the visit and the
  // approval.
  await approver.agree(PRICE)
  await seller.visit('/Settlement')
  await seller.tap('已结算列表')
  await seller.press(PRICE, '开票')
  await seller.tap('类型')
  await seller.tap('确定')
  await seller.tap('下一步')
  await seller.tap('提交')
  await seller.see('开票申请成功')
  await agree(finance, '/makeInvoice', PRICE)
  await finance.visit('/invoiceRegist')
  await finance.press(PRICE, '登记')
  await finance.page.getByLabel('发票号码').fill('24330009')
  await finance.tap('保存')
  await finance.see('登记成功！')

  const cashier = await enter('cashier')
  await cashier.visit('/pendingReciverList')
  await cashier.card(CONTRACT).getByRole('heading').click()
  await cashier.tap('收款')
  await cashier.page.getByLabel('本次收款金额').fill('15600')
  await cashier.tap('收款账户')
  await cashier.tap('确定')
  await cashier.tap('确认')
  await cashier.see('收款成功！')

  await seller.visit('/Order')
  await seller.card(CONTRACT).getByRole('heading').click()
  const settledDeliveredInvoicedReceived = seller.page.locator('section dd.amount')
  // Waits for the eighth figure, since `allInnerTexts` below reads the page at once and does not
  // retry.
  await expect(settledDeliveredInvoicedReceived.nth(7)).toHaveText('0.00')
  // Four pairs: the full price as settled, delivered, invoiced and received, each followed by
  // `0.00`.
  expect((await settledDeliveredInvoicedReceived.allInnerTexts()).slice(0, 8)).toEqual(Array(4).fill([PRICE, '0.00']).flat())
  await cashier.visit('/businessaccounts')
  await expect(cashier.card(CUSTOMER)).toContainText(PRICE)
  await approver.visit('/billDocument')
  await expect(approver.card(PRICE)).toContainText('全部收款')

  // The purchased materials are used up and the machine is sold, so the stock is the same as before.
  const [stockNow, monthNow, moneyNow] = await figures()
  expect(stockNow).toEqual(stock)
  // Home shows 万, so 15,600 adds 1.56. A precision of one digit lets a difference below 0.05 pass,
  // which leaves room for rounded figures.
  for (const [at, amount] of monthNow.entries()) expect(amount).toBeCloseTo(month[at] + 1.56, 1)
  // The report shows the amount in full, so the difference has to be exact.
  expect(moneyNow).toBe(money + 15_600)
})
