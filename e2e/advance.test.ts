import { expect, test, type Role, type User } from './app'

const enterAmount = async ({ page }: User, amount: string) => {
  const field = page.getByLabel('金额', { exact: true }).last()
  await field.focus()
  await field.fill(amount)
  await field.blur()
}

test('an employee is lent money, accounts for it by a report, and is paid the rest', async ({ openApp }) => {
  /** Whoever has to decide agrees from the inbox. */
  async function agree(as: Role, title: string) {
    const approver = await openApp({ as, at: '/billDocument' })
    await approver.tap('关闭提示')
    await approver.page.getByRole('heading', { name: title }).first().click()
    await approver.tap('同意')
    await approver.tap('确定')
    await approver.see('审批成功！')
    await approver.page.close()
  }

  /** The cashier pays a document out of the first account; answers what the payment form proposed. */
  async function pay(title: string) {
    const cashier = await openApp({ as: 'cashier', at: '/pendingPayList' })
    await cashier.type('单据号、收款人、事由', title)
    await cashier.tap(title)
    await cashier.tap('付款')
    await cashier.tap('付款账户')
    await cashier.tap('确定')
    const proposed = await cashier.page.getByText('申请付款金额').locator('xpath=../..').innerText()
    await cashier.tap('确认')
    await cashier.see('提交成功！')
    await cashier.page.close()
    return proposed.replace(/\s/g, '')
  }

  const employee = await openApp({ as: 'staff', at: '/otherSellOrderAdd' })
  await employee.type('本次预支申请单申请目的', '南京出差备用')
  await enterAmount(employee, '500.5')
  await employee.tap('提交')
  await employee.see('提交成功')

  await agree('finance', '南京出差备用')
  expect(await pay('南京出差备用')).toBe('申请付款金额500.50')
  await agree('boss', '陈立夏')

  await employee.open('/reimbursement/-1')
  await employee.type('输入本次报销的目的', '南京出差报销')
  await employee.tap('+ 添加记录')
  await employee.tap('新建支出记录')
  await employee.tap('支出类型')
  await employee.tap('住宿费')
  await enterAmount(employee, '800')
  await employee.tap('保存')
  await employee.tap('提交')
  await employee.see('你有未核销借款')
  await employee.tap('确定')
  await employee.tap('南京出差备用')
  await employee.see('299.50')
  await employee.tap('保存')
  await employee.see('该报销单已核销')

  await agree('finance', '南京出差报销')
  expect(await pay('南京出差报销')).toBe('申请付款金额299.50')
  await agree('boss', '陈立夏')
  await employee.open('/otherSellOrder')
  await employee.tap('关闭提示')
  await employee.tap('南京出差备用')
  await employee.see('全部核销')
})
