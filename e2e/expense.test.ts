/*
 * Takes expense reports and purchase settlements through their life: recording, submitting,
 * rejecting, correcting, approving and writing off advances. `find` leads a user to a report
 * through the menu, and `decide` builds on it with a fresh session for the approver. The later
 * tests concern drafts and uncertain outcomes, where a response is lost, has no id, or comes after
 * a change in another session. Those tests clear `faults` once the expected errors have occurred.
 */
import { expect, test, type Options, type User } from './app'

type OpenApp = (options?: Options) => Promise<User>

/** Opens a list from the menu, and returns the card of a report. */
async function find({ open, page, tap }: User, list: '费用报销' | '采购结算', title: string) {
  await open('/application')
  await tap(list)
  // Settled contracts are behind a second button on the purchase screen, so one tap is not enough
  // to reach the report.
  if (list === '采购结算') await tap('已采购结算')
  return page.locator('.doc-card', { hasText: title })
}

/**
 * The parameters of `find` after the user, as a tuple. `decide` passes them on unchanged, so its
 * calls end with a list and a title, and a change to `find` is checked there as well.
 */
type Found = Parameters<typeof find> extends [User, ...infer Rest] ? Rest : never

/** Approves or rejects a report from the list. */
async function decide(openApp: OpenApp, as: Options['as'], decision: '同意' | '驳回', ...report: Found) {
  const approver = await openApp({ as })
  await (await find(approver, ...report)).getByRole('button', { name: decision }).click()
  if (decision === '驳回') await approver.type('请输入意见', '请核对')
  await approver.tap('确定')
  // The message has to appear before the page is closed, or closing could cut off the request.
  await approver.see(decision === '同意' ? '审批成功！' : '驳回成功！')
  await approver.page.close()
}

test('an expense report with two spending records is rejected, corrected and approved', async ({ openApp }) => {
  const staff = await openApp({ as: 'staff', at: '/spendingRecordAdd' })
  const { page, tap, see, type } = staff
  // The first button saves and leaves the form open for another record, the second one ends the
  // series. Together the amounts are 120.50 + 30 = 150.50, which is checked further down.
  for (const [amount, button] of [['120.5', '再记一条'], ['30', '保存']]) {
    await tap('支出类型')
    await tap('差旅交通')
    await tap('住宿费')
    await page.getByLabel('金额').last().fill(amount)
    await tap(button)
    await see('保存成功')
  }
  await tap('发起报销')
  const boxes = page.locator('.ticked', { hasText: '住宿费' })
  // The second box is awaited because both records are needed for the report.
  await boxes.nth(1).waitFor()
  for (const at of [0, 1]) await boxes.nth(at).click()
  await see('150.50')
  await tap('报销')
  await type('输入本次报销的目的', '走访门店')
  await tap('提交')
  await see('该报销单已提交')
  await page.waitForURL(/#\/expenseInfo\//)
  // Going back and forward checks that the submitted report has its own place in the history, and
  // that the form is not between it and the records.
  await page.goBack()
  await see('发起报销')
  await page.goForward()
  await see('走访门店')

  await decide(openApp, 'finance', '驳回', '费用报销', '走访门店')
  await (await find(staff, '费用报销', '走访门店')).getByRole('button', { name: '修改' }).click()
  // Correcting the report means dropping one of its two records, so the second submit differs from
  // the first.
  await page.getByLabel('移除住宿费').first().click()
  await tap('提交')
  await see('该报销单已提交')
  await decide(openApp, 'finance', '同意', '费用报销', '走访门店')
  await (await find(staff, '费用报销', '走访门店')).filter({ hasText: '未付款' }).waitFor()
})

test('a purchase contract is settled over several plan terms, rejected, corrected and approved', async ({ openApp }) => {
  const buyer = await openApp({ as: 'purchase', at: '/application' })
  const { page, tap, see, type } = buyer
  await tap('采购结算')
  await page.locator('.ticked').first().click()
  await tap('结算')
  await tap('+ 关联付款计划')
  const terms = page.locator('label.term')
  // `all` returns what is there at the moment and does not wait, so at least two terms must have
  // loaded first.
  await terms.nth(1).waitFor()
  for (const term of await terms.all()) await term.click()
  await tap('保存')
  await type('输入本次报销的目的', '年度备料结算')
  // Started before the tap and awaited after it, so that the request cannot be missed.
  const sent = page.waitForRequest('**/saveEr*')
  await tap('提交')
  const { amount, settlements, writeOffAmount } = (await sent).postDataJSON()
  // Whole cents avoid rounding errors of decimal fractions: 0.1 + 0.2 is not exactly 0.3, but 10 +
  // 20 is 30.
  const cents = (value: unknown) => Math.round(Number(value) * 100)
  const parts = [writeOffAmount, ...settlements.map((term: { amount: number }) => term.amount)].map(cents)
  // One part is the amount written off, so more than two parts means that at least two terms were
  // settled.
  expect(parts.length).toBeGreaterThan(2)
  // No cent may be lost or added when the amount is split over the terms.
  expect(parts.reduce((total, part) => total + part, 0)).toBe(cents(amount))
  await see('该报销单已提交')
  await page.locator('.doc-card', { hasText: '年度备料结算' }).waitFor()

  await decide(openApp, 'boss', '驳回', '采购结算', '年度备料结算')
  await (await find(buyer, '采购结算', '年度备料结算')).getByRole('button', { name: '修改' }).click()
  await type('不打印敏感字段', '按实收数量')
  await tap('提交')
  await see('该报销单已提交')
  // Two approvals are needed here, and they run one after the other because each waits for its
  // message.
  for (const approver of ['boss', 'finance'] as const) await decide(openApp, approver, '同意', '采购结算', '年度备料结算')
  // Prepayments of the contract are written off immediately.
  await (await find(buyer, '采购结算', '年度备料结算')).filter({ hasText: /未付款|部分付款/ }).waitFor()
})

test('the draft of a company expense is restored after a reload', async ({ openApp }) => {
  const { page, tap, see, type } = await openApp({ as: 'finance', at: '/addOtherExpenses/-1' })
  await type('输入本次报销的目的', '年度审计')
  // The draft is stored some time after typing. A reload before that would find nothing to
  // restore.
  await page.waitForFunction(() => localStorage.getItem('qtzc')?.includes('年度审计'))
  await page.reload()
  await see('上次填写的内容尚未提交')
  await tap('确定')
  await expect(page.getByPlaceholder('输入本次报销的目的')).toHaveValue('年度审计')
})

test('after a lost response, a company expense is submitted again only after a confirmation', async ({ openApp, faults }) => {
  const { page, tap, see, type, fill, open, lose } = await openApp({ as: 'finance', at: '/otherExpenses' })
  await see('待提交')
  await open('/addOtherExpenses/-1')
  await type('输入本次报销的目的', '消防检测')
  await tap('单据类型')
  await tap('确定')
  await tap('+ 添加记录')
  await tap('新建支出记录')
  await fill('金额', '80')
  await tap('支出类型')
  await tap('差旅交通')
  await tap('住宿费')
  await tap('保存')
  // From here the answer to the save is lost, so the app cannot know whether the server has stored
  // the report.
  await lose('/saveEr')
  await tap('提交')
  await tap('查看列表')
  // The list shows that the report did arrive, so submitting the form again would create a second
  // one.
  await see('消防检测')
  await page.goBack()
  await see('+ 添加记录')
  await page.goBack()
  await see('内容可能尚未保存')
  await tap('取消')
  // Neither the visit to the list nor the cancelled step back may remove the warning about the
  // earlier submit.
  await tap('提交')
  await see('上次操作可能已经成功')
  // The warning also has to survive a reload, so it cannot live in memory alone.
  await page.reload()
  await see('上次填写的内容可能已经提交')
  await tap('确定')
  await tap('提交')
  await see('上次操作可能已经成功')
  await tap('确定')
  await see('该报销单已提交')
  // Setting the length empties the shared array itself. The errors of the lost response were
  // expected here.
  faults.length = 0
})

test('a report is submitted only once, even if the response has no id', async ({ openApp }) => {
  const { page, tap, see, type } = await openApp({ as: 'staff', at: '/reimbursement/-1' })
  await type('输入本次报销的目的', '夜间抢修')
  await tap('+ 添加记录')
  await tap('新建支出记录')
  await page.getByLabel('金额').last().fill('48')
  await tap('支出类型')
  await tap('差旅交通')
  await tap('住宿费')
  await tap('保存')
  // The server stores the report, but its response has no id.
  await page.route('**/saveEr*', async (route) => {
    // The real request is sent, so the report is stored. Only the answer that the page gets is
    // replaced.
    await route.fetch()
    await route.fulfill({ json: { status: 200, message: '', data: null } })
  })
  await tap('提交')
  await see('该报销单已提交')
  // `waitFor` fails if the locator matches more than one element, so this also proves that there
  // is no second report.
  await page.locator('.doc-card', { hasText: '夜间抢修' }).waitFor()
})

test('saving a report as a draft needs a confirmation if it was submitted elsewhere in the meantime', async ({ openApp }) => {
  const staff = await openApp({ as: 'staff', at: '/reimbursement/-1' })
  const { page, tap, see, type } = staff
  await type('输入本次报销的目的', '展会布置')
  await tap('+ 添加记录')
  await tap('新建支出记录')
  await page.getByLabel('金额').last().fill('75')
  await tap('支出类型')
  await tap('差旅交通')
  await tap('住宿费')
  await tap('保存')
  await tap('保存草稿')
  await see('保存成功！')
  const card = await find(staff, '费用报销', '展会布置')
  await card.getByRole('button', { name: '修改' }).click()
  // The form is loaded while the report is still a draft. The other session submits it only
  // afterwards.
  await see('+ 添加记录')

  const elsewhere = await openApp({ as: 'staff' })
  await (await find(elsewhere, '费用报销', '展会布置')).getByRole('button', { name: '修改' }).click()
  await elsewhere.tap('提交')
  await elsewhere.see('该报销单已提交')

  await tap('保存草稿')
  await see('该单据正在审批')
  await tap('取消')
  // After the cancellation the report must still be in approval, so the refused save has changed
  // nothing.
  await (await find(elsewhere, '费用报销', '展会布置')).filter({ hasText: '审批中' }).waitFor()
  await tap('保存草稿')
  await tap('确定')
  await see('保存成功！')
  // The confirmed save takes the report back from approval and makes it a draft again.
  await (await find(elsewhere, '费用报销', '展会布置')).filter({ hasText: '待提交' }).waitFor()

  // A spending record that was removed elsewhere can still be removed here.
  const records = []
  // Both forms are opened before either removes the record, so the second removal concerns one
  // that is already gone.
  for (const one of [staff, elsewhere]) {
    await (await find(one, '费用报销', '展会布置')).getByRole('button', { name: '修改' }).click()
    records.push(one.page.getByLabel('移除住宿费'))
    await records[records.length - 1].waitFor()
  }
  for (const record of records) {
    await record.click()
    await expect(record).toHaveCount(0)
  }
})

test('an advance is not written off twice if the first response was lost', async ({ openApp, faults }) => {
  const { page, tap, see, type, fill, lose } = await openApp({ as: 'admin', at: '/reimbursement/-1' })
  await type('输入本次报销的目的', '客户回访')
  await tap('+ 添加记录')
  await tap('新建支出记录')
  await fill('金额', '100')
  await tap('支出类型')
  await tap('差旅交通')
  await tap('住宿费')
  await tap('保存')
  await tap('提交')
  await see('你有未核销借款')
  await tap('确定')
  // The click needs a single match, so it would fail if more than one advance were listed.
  await page.locator('.ticked').click()
  const part = page.locator('.ticked input').last()
  await part.fill('30')
  // Leaves the field, so that the amount is complete before the save.
  await part.blur()
  await lose('/hxjk')
  await tap('保存')
  await tap('确定')
  faults.length = 0
  await tap('保存')
  await see('期间已核销30.00元')
  // The report is 100 and 30 is written off, which leaves 70. A second write-off would have left
  // 40.
  await see('待收余额：70.00')
})
