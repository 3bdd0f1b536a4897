/*
 * Follows a budget through several roles, each in an app of its own. In the first test the steps
 * build on each other: the project must exist before the budget, and the budget must be approved
 * before money is spent on it. The second test lets two users hold the same budget open, so that
 * one acts on a state which the other has already ended.
 */
import { expect, test } from './app'

test('an expense report uses up most of a budget, and a purchase that exceeds it needs a confirmation', async ({ openApp }) => {
  const project = await openApp({ as: 'finance', at: '/projectSetting/-1' })
  await project.page.getByLabel('项目名称').fill('展厅改造')
  await project.tap('提交')
  await project.see('提交成功！')

  const plan = await openApp({ as: 'finance', at: '/budgetAdd' })
  await plan.type('请输入摘要', '展厅预算')
  for (const text of ['项目', '展厅改造', '+ 添加支出预算时间段', '支出预算时段', '按年', '确定', '超额可提交', '是', '确定', '金额']) {
    await plan.tap(text)
  }
  await plan.page.keyboard.type('1000')
  await plan.tap('保存')
  await plan.see('合计：1,000.00')
  await plan.tap('提交')
  await plan.see('该预算已提交')

  const boss = await openApp({ as: 'boss', at: '/budget' })
  const budget = boss.page.locator('.doc-card', { hasText: '展厅预算' })
  await budget.getByRole('button', { name: '同意' }).click()
  await boss.tap('确定')
  await boss.see('审批成功！')

  const report = await openApp({ as: 'finance', at: '/reimbursement/-1' })
  await report.type('输入本次报销的目的', '展厅布置')
  await report.tap('关联项目')
  // Deliberately any row for now: the project is set to the right one just before the submit.
  await report.page.locator('.pick-row').nth(1).click()
  for (const text of ['+ 添加记录', '新建支出记录']) await report.tap(text)
  await report.page.getByLabel('金额').last().fill('950')
  for (const text of ['支出类型', '差旅交通', '住宿费', '保存']) await report.tap(text)
  // Changing the project of the report also changes that of its line.
  for (const text of ['关联项目', '展厅改造', '提交']) await report.tap(text)
  await report.see('该报销单已提交')

  const buyer = await openApp({ as: 'purchase', at: '/purchaseNewOrder' })
  await buyer.type('请输入摘要', '展厅灯具')
  for (const text of ['自动编号', '项目', '展厅改造', '供应商']) await buyer.tap(text)
  await buyer.page.locator('.pick-row').first().click()
  await buyer.tap('合同金额')
  await buyer.page.keyboard.type('80')
  await buyer.tap('提交')
  // The budget is 1,000 and the report takes 950, which leaves 50. An order of 80 therefore
  // exceeds it by 30.
  await buyer.see(/支出将超出预算30\.00元，是否继续提交/)
  await buyer.tap('继续提交')
  await buyer.see('提交成功！')

  // The locator is evaluated anew on each use, so it still finds the card after the approval.
  // Spent is now 950 + 80 = 1,030, and the balance 1,000 - 1,030 = -30.
  await budget.click()
  await boss.see('1,030.00')
  expect(await boss.page.getByText('-30.00').count()).toBe(1)
})

test('changing a budget that a colleague has aborted since it was opened is rejected with a message', async ({ openApp }) => {
  const [finance, boss] = await Promise.all([openApp({ as: 'finance', at: '/budget' }), openApp({ as: 'boss', at: '/budget' })])
  for (const { card } of [finance, boss]) await card('嘉兴装配线升级项目预算').getByRole('heading').click()
  await finance.tap('变更')
  // The form must have loaded before the boss aborts, or it would already show the new state.
  await finance.see('+ 添加支出预算时间段')
  await boss.tap('中止')
  await boss.tap('确定')
  await boss.see('中止成功！')
  await finance.tap('提交')
  await finance.see('该单据的状态已变化')
})
