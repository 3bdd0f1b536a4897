/*
 * Follows money through settlement, receipt, refund and payment, with a page for each role
 * involved. A document has to be approved by one user before it is acted on by the next, so the
 * order of the blocks matters. The amounts are chosen so that each step can be recognised by its
 * figure in a list. The later tests cover two cashiers who book the same items, and a booking
 * whose answer gets lost.
 */
import { expect, test, type Role } from './app'

test('a contract is settled, its money received in part, and some of it given back and paid out', async ({ openApp }) => {
  const seller = await openApp({ as: 'sales', at: '/Order' })
  await seller.page.locator('.doc-card', { hasText: '渠道合作框架协议' }).getByRole('heading').click()
  await seller.tap('结算')
  await seller.tap('+ 添加结算对象')
  await seller.tap('预付款')
  await seller.see('合计：25,800.00')
  await seller.tap('确定')
  await seller.tap('提交')
  // A framework leaves nothing to deliver, and so nothing to say about that.
  await seller.see('提交成功！')

  const approver = await openApp({ as: 'approver', at: '/billDocument' })
  await approver.page.getByText(/25,800\.00/).first().click()
  await approver.tap('同意')
  await approver.tap('确定')
  await approver.see('审批成功！')

  const cashier = await openApp({ as: 'cashier', at: '/pendingReciverList' })
  const open = cashier.page.locator('.doc-card', { hasText: '渠道合作框架协议结算' })
  await open.getByRole('heading').click()
  await cashier.see('合计：25,800.00')
  await cashier.tap('收款')
  // More than the open 25,800.00, so the form has to complain before a smaller amount is entered.
  await cashier.fill('本次收款金额', '30000')
  await cashier.see('本次金额不得大于待收款金额')
  await cashier.fill('本次收款金额', '5800.5')
  await cashier.tap('收款账户')
  await cashier.tap('确定')
  await cashier.tap('确认')
  await cashier.see('收款成功！')
  // 25,800.00 less the received 5,800.50 leaves 19,999.50.
  await open.getByText('￥ 19,999.50').waitFor()

  await seller.tap('已结算列表')
  const settled = seller.page.locator('.doc-card', { hasText: '25,800.00' })
  await settled.getByText('部分收款').waitFor()
  await settled.getByRole('button', { name: '退款' }).click()
  await seller.see('结算比例')
  // count does not wait, so it is read after 结算比例 has appeared. Earlier it could be 0 just because
  // the form was not there yet.
  expect(await seller.page.getByText('核销对象').count()).toBe(0)
  await seller.tap('预付款 (点击可编辑)')
  await seller.fill('本次退款', '2222.22')
  await seller.tap('保存')
  await seller.see('合计：2,222.22')
  await seller.tap('提交')
  await seller.see('提交成功！')

  // Opens the approval list under the given role and finds the refund by its amount. It is called
  // for two roles before the payment and for a third one after it.
  const agree = async (as: Role) => {
    const one = await openApp({ as, at: '/billDocument' })
    await one.page.getByText(/2,222\.22/).first().click()
    await one.tap('同意')
    await one.tap('确定')
    await one.see('审批成功！')
  }
  await agree('approver')
  await agree('finance')
  await cashier.open('/Settlement')
  await cashier.tap('已结算列表')
  const refund = cashier.page.locator('.doc-card', { hasText: '退款单' }).filter({ hasText: '2,222.22' })
  await refund.getByRole('button', { name: '付款' }).click()
  await cashier.tap('付款账户')
  await cashier.tap('确定')
  await cashier.tap('确认')
  await cashier.see('提交成功！')
  await agree('boss')
  await cashier.open('/Settlement')
  await cashier.tap('已结算列表')
  await refund.getByText('已付款').waitFor()
})

test('a step back leads from the second page of a receipt to its first', async ({ openApp }) => {
  const { page, fill, see, tap } = await openApp({ as: 'cashier', at: '/newOtherReceipts' })
  await tap('收款开户行')
  await tap('基本户')
  await fill('收款金额', '5000')
  await tap('下一步')
  await see('上一步')
  await page.evaluate(() => history.back())
  // This button belongs to the first page, so being able to tap it proves that the step led there
  // and did not leave the form.
  await tap('下一步')
  await see('上一步')
})

test('what a colleague has received meanwhile is told before the rest is booked', async ({ openApp }) => {
  const receive = async (as: Role, ...amounts: string[]) => {
    const cashier = await openApp({ as, at: '/pendingReciverList' })
    for (const amount of amounts) await cashier.card(amount).getByRole('heading').click()
    await cashier.tap('收款')
    await cashier.tap('收款账户')
    await cashier.tap('确定')
    return cashier
  }
  // Both items are open in this form before the colleague books: 72,800.00 + 106,708.96 =
  // 179,508.96. The form therefore holds a stale total from the next receipt on.
  const slow = await receive('cashier', '72,800.00', '106,708.96')
  await slow.see('179,508.96')
  const quick = await receive('finance', '106,708.96')
  await quick.fill('本次收款金额', '8000')
  await quick.tap('确认')
  await quick.see('收款成功！')

  await slow.tap('确认')
  await slow.see('期间已收款8,000.00元，请核对后再确认')
  // 179,508.96 less the 8,000.00 booked meanwhile. The first tap brings just the notice and the
  // new total, and the second one books.
  await slow.see('171,508.96')
  await slow.tap('确认')
  await slow.see('收款成功！')
})

for (const [what, list, kind] of [['付款', '/pendingPayList', '费用报销'], ['收款', '/pendingReciverList', '应收结算单']]) {
  test(`whoever hears nothing of a part of a ${what} types the next one anew`, async ({ openApp, faults }) => {
    const { page, card, tap, fill, see } = await openApp({ as: 'cashier', at: list })
    await card(kind).getByRole('heading').click()
    await tap(what)
    await fill(what === '付款' ? '实际付款金额' : '本次收款金额', '300')
    await tap(`${what}账户`)
    await tap('确定')
    // The server does it, and the answer is lost.
    await page.route('**/api/fs/create*', async (route) => {
      // Passes the request on so that the booking takes place, and then drops the answer. With
      // times set to 1, the next attempt gets through normally.
      await route.fetch()
      await route.abort()
    }, { times: 1 })
    await tap('确认')
    await tap('关闭')
    // Emptied here and not at the end, so that errors of the second attempt are still recorded.
    faults.length = 0
    await tap('确认')
    await see(`期间已${what}300.00元`)
    // The pattern spans the whole message: the amount has to be the one field that is missing,
    // while the chosen account is kept.
    await see(/^还需填写：(实际付款|本次收款)金额$/)
  })
}
