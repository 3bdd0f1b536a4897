/*
 * Takes a sales contract from an empty form to its execution, with a seller and an approver in
 * separate pages. The customer is created from within the form, and the lines and the payment plan
 * are added before submission. A second test delays one response to check the order in which a
 * line is filled.
 */
import { test } from './app'

test('a new contract with a new customer is planned, submitted, agreed and in execution', async ({ openApp }) => {
  const seller = await openApp({ as: 'sales', at: '/salesOrderEdit' })
  await seller.tap('自动编号')
  await seller.type('请输入合同名称', '南京栖霞视觉检测站供货')

  await seller.tap('请选择客户')
  await seller.page.getByLabel('新建').click()
  await seller.type('请填写名称', '南京栖霞精密制造有限公司')
  await seller.tap('提交')
  await seller.see('缺省')

  await seller.tap('合同明细')
  // Two quick taps open one panel.
  await seller.page.getByText('+ 添加合同明细').dblclick()
  await seller.tap('请选择产品服务')
  await seller.type('名称，编号、规格', '操作培训')
  await seller.tap('操作培训')
  await seller.see('4,800.00')
  await seller.tap('保存')

  await seller.tap('收款计划')
  await seller.tap('+ 添加收款计划')
  for (const term of ['预付款', '发货款', '质保金', '确定']) await seller.tap(term)
  await seller.see('累计百分比:100%')
  await seller.tap('确定')
  await seller.tap('提交')
  await seller.see('提交成功！')

  const approver = await openApp({ as: 'approver', at: '/billDocument' })
  await approver.tap('关闭提示')
  await approver.tap('南京栖霞精密制造有限公司')
  await approver.tap('同意')
  await approver.tap('确定')
  await approver.see('审批成功！')

  await seller.tap('关闭提示')
  await seller.tap('南京栖霞视觉检测站供货')
  await seller.page.waitForURL(/orderInfo/)
  await seller.see('执行中')
})

test('a chosen product fills its line without waiting for the tax rates', async ({ openApp }) => {
  const { page, see, tap, type } = await openApp({ as: 'sales', at: '/orderAdd' })
  // The promise runs its callback at once, so answer is already the real release function when the
  // route is set up. Requests for the rates wait until it is called.
  let answer = () => {}
  const held = new Promise<void>((done) => (answer = done))
  await page.route('**/api/sys/getListByGroupCode**', (route) => held.then(() => route.continue()))
  await tap('+ 添加合同明细')
  await tap('产品服务')
  await type('产品服务名称、规格', '操作培训')
  await tap('操作培训')
  await see('4,800.00')
  const quantity = page.getByLabel('数量')
  await quantity.focus()
  await quantity.fill('3')
  answer()
  await see('13%')
  // 3 × 4,800.00. The quantity was typed before the rates arrived, so this also shows that their
  // late arrival does not reset it.
  await see('14,400.00')
})
