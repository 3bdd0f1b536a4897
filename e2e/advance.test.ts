/*
 * Plays the life of an advance, and then the list filter for advance types, through the screens of
 * the app. Each role works in a browser context of its own, so a document passes from one to the
 * next only through the server. The steps of the first test follow one another: approval by
 * finance, payment by the cashier, approval by the boss, first for the advance and then for the
 * expense report that uses it up.
 */
import { expect, test, type Role, type User } from './app'

test('an employee gets an advance, writes it off with an expense report, and is paid the rest', async ({ openApp }) => {
  /** Approves a document from the inbox. */
  async function agree(as: Role, title: string) {
    const approver = await openApp({ as, at: '/billDocument' })
    await approver.search('单据编号、收款人', title)
    await approver.card(title).getByRole('heading').click()
    await approver.tap('同意')
    await approver.tap('确定')
    await approver.see('审批成功！')
    await approver.page.close()
  }

  /** Pays a document from the first account. Returns the request. */
  async function pay(title: string, fill?: (cashier: User) => Promise<void>) {
    const cashier = await openApp({ as: 'cashier', at: '/pendingPayList' })
    // Tick the document after the search, since a search clears all ticks.
    await cashier.search('单据号、收款人、事由', title)
    await cashier.tap(title)
    await cashier.tap('付款')
    // Runs once the payment form is open, so that a caller can check it and enter a write-off
    // before the account is chosen.
    await fill?.(cashier)
    await cashier.tap('付款账户')
    await cashier.tap('确定')
    // Listens before the tap that sends the request, since Playwright does not report requests
    // that are already past.
    const sent = cashier.page.waitForRequest('**/createPaymentByObligations*')
    await cashier.tap('确认')
    await cashier.see('提交成功！')
    await cashier.page.close()
    return (await sent).postDataJSON()
  }

  let employee = await openApp({ as: 'staff', at: '/otherSellOrderAdd' })
  await employee.type('本次预支申请单申请目的', '南京出差备用')
  await employee.fill('金额', '500.5')
  await employee.tap('提交')
  await employee.see('提交成功')
  await agree('finance', '南京出差备用')
  await pay('南京出差备用')
  await agree('boss', '陈立夏')

  employee = await openApp({ as: 'staff', at: '/reimbursement/-1' })
  await employee.type('输入本次报销的目的', '南京出差报销')
  await employee.tap('+ 添加记录')
  await employee.tap('新建支出记录')
  await employee.tap('支出类型')
  await employee.tap('差旅交通')
  await employee.tap('住宿费')
  await employee.fill('金额', '800')
  await employee.tap('保存')
  await employee.tap('提交')
  await employee.see('该报销单已提交')
  await agree('finance', '南京出差报销')
  const paid = await pay('南京出差报销', async (cashier) => {
    await cashier.see('可核销预付款500.50元')
    await cashier.fill('核销预付款', '500.5')
    await cashier.see('299.50')
  })
  // The report of 800 minus the advance of 500.50 leaves 299.50 to pay, and the request has to
  // carry all three as numbers.
  expect(paid).toMatchObject({ oblAmount: 800, hxAmount: 500.5, amount: 299.5 })
  await agree('boss', '陈立夏')

  employee = await openApp({ as: 'staff', at: '/otherSellOrder' })
  await employee.tap('南京出差备用')
  await employee.see('全部核销')
})

test('after an advance of another type is saved, the list is filtered by that type', async ({ openApp }) => {
  const { page, tap, type, see } = await openApp({ as: 'finance', at: '/application' })
  await tap('员工借款')
  await see('员工借款列表')
  await page.getByLabel('筛选').click()
  await tap('预付款')
  await tap('确定')
  await page.getByLabel('新建').last().click()
  await type('输入本次报销的目的', '模具预付')
  await tap('保存草稿')
  // The test came in through 员工借款, so this title shows that the list now follows the type of the
  // saved advance.
  await see('预付款列表')
  await see('模具预付')
})
