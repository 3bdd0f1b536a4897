/*
 * Covers what happens when two sessions, or a slow answer and a quick user, get in each other's
 * way. In the first two tests both sessions open the same record before either saves, since the
 * order of opening and saving is what creates the conflict. The last test holds back a response
 * and releases it only after the user has moved on.
 */
import { expect, test } from './app'

test('two users edit the bank accounts of one partner at the same time, and both changes are kept', async ({ openApp }) => {
  const one = await openApp({ as: 'admin', at: '/setCompany' })
  const other = await openApp({ as: 'admin', at: '/setCompany' })
  const partner = await one.page.locator('.doc-card').first().getByRole('heading').innerText()
  for (const { tap } of [one, other]) {
    await tap(partner)
    await tap('编辑')
  }
  await one.page.getByText('(点击可编辑)').first().click()
  await one.fill('银行账号', '6222020000000000001')
  await one.tap('确认')
  await one.tap('提交')
  await one.see('保存成功')

  // This form was loaded before the first account number was changed, so its own copy still has
  // the old one. The save must not bring that back.
  await other.tap('+ 添加银行账户信息')
  await other.fill('银行账户', '中国银行宁波分行')
  await other.fill('银行账号', '6222020000000000002')
  await other.tap('确认')
  await other.tap('提交')
  await other.see('保存成功')
  await other.tap(partner)
  await other.tap('其他信息')
  await other.see('6222020000000000001')
  await other.see('6222020000000000002')
})

test('overwriting a newer change of a running contract needs a confirmation', async ({ openApp }) => {
  const open = async () => {
    const seller = await openApp({ as: 'sales', at: '/Order' })
    await seller.search('合同编号、摘要、往来单位名称', '莫干山')
    await seller.card('￥ 2,000.00').getByRole('heading').click()
    await seller.tap('更多')
    await seller.tap('变更')
    await seller.see('+ 添加合同明细')
    return seller
  }
  // Both forms are opened before either is submitted, so `slow` is based on the state before the
  // change by `quick`.
  const [slow, quick] = [await open(), await open()]
  await quick.type('请输入合同名称', '变更后的合同')
  await quick.tap('提交')
  await quick.see('提交成功！')
  const approver = await openApp({ as: 'approver', at: '/Order' })
  await approver.page.getByRole('tab', { name: '待审批' }).click()
  // The newer change is approved first, so that it is in force when `slow` submits.
  await approver.agree('变更后的合同')

  await slow.tap('提交')
  await slow.see('该单据已在别处修改')
  await slow.tap('取消')
  // Cancelling must leave the form open with its input.
  await slow.see('+ 添加合同明细')
})

test('a late answer to a form does not navigate if the user has left it, and a step back then leads to the list', async ({
  openApp,
}) => {
  const { page, hold, open, see, tap, type } = await openApp({ as: 'staff', at: '/otherSellOrder' })
  await open('/otherSellOrderAdd')
  await type('本次预支申请单申请目的', '展会备用金')
  await page.getByLabel('金额').last().fill('300')
  const answer = await hold('/api/es/createLoanAll')
  await tap('保存草稿')
  await open('/mine')
  await see('退出登录')
  answer()
  // Nothing is awaited between the release and this call, so the listener is in place before the
  // response can be reported.
  await page.waitForResponse(/createLoanAll/)
  await see('退出登录')
  await page.goBack()
  await see('保存成功')
  // The end of the pattern matters: without it the address of the form, `/otherSellOrderAdd`,
  // would match too.
  await expect(page).toHaveURL(/otherSellOrder$/)
})
