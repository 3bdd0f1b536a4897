/*
 * Takes contracts through submission, approval, change, rejection, completion and reopening by way
 * of the API, and checks what the user gets back and what is stored. The first hook signs in a
 * seller and an approver and picks a customer and two products. `draft` builds its body from
 * these, and `inForce` submits such a draft as the seller and has the approver accept it. Many
 * tests create their own contract this way, while others look for a suitable one among those
 * already stored. All of them work on the same data, so a test must not expect a fixed number of
 * contracts.
 */
import dayjs from 'dayjs'
import { beforeAll, expect, test } from 'vitest'
import { ABORTED, DONE, DRAFT, PURCHASES, RUNNING, SALES } from '../../src/kits/contract/records'
import { app } from '../app'
import { bookedBy } from '../core'
import { companyOf } from '../core/people'
import { signIn } from '../testing'

type Ask = Awaited<ReturnType<typeof signIn>>
let seller: Ask
let approver: Ask
let customer: { relatedId: number }
let goods: { serviceId: number }[]

beforeAll(async () => {
  ;[seller, approver] = await Promise.all(['13800000003', '13800000008'].map(signIn))
  customer = (await seller('/api/public/selectRelated', { bkgys: 1, page: 1, rows: 1 })).data.list[0]
  goods = (await seller('/api/sys/getsysService', { docType: SALES, page: 1, rows: 2 })).data.list
})

const today = dayjs().format('YYYY-MM-DD 00:00:00')

/**
 * A valid contract unless told otherwise: one line of 2 pieces at 500, so 1000 in total, and a
 * plan whose two shares add up to 1. Fields given in a line or in `fields` replace the defaults,
 * because they are spread last. It reads `customer` and `goods`, so it can't be called before the
 * first hook is done.
 */
const draft = (lines: object[] = [{}], fields: object = {}, signTime = today) => ({
  docType: SALES,
  taxRate: null,
  autoCreateProject: 1,
  basic: [
    { name: 'sells_order_abstract', code: '测试合同', value: '' },
    { name: 'related_id', code: '', value: customer.relatedId },
    { name: 'sign_time', code: signTime, value: '' },
  ],
  devo: lines.map((line) => ({
    serviceId: goods[0].serviceId, quantity: 2, price: 500, amount: '1000.00', taxRate: 0.13, ...line,
  })),
  sevo: [{ termName: '预付款', ration: '0.3333' }, { termName: '尾款', ration: '0.6667' }],
  ...fields,
})

async function detail(soId: number) {
  const { token, orgId } = seller.user
  const headers = { orgId: String(orgId) }
  const response = await app.request(`/api/om/sellsorderdetail?soId=${soId}&token=${token}`, { headers })
  return (await response.json()).data
}

/**
 * A decision needs the id of the approval record, not that of the contract. It is looked up in the
 * approver's list by `billId`, and the call fails if the contract has no entry there.
 */
async function decide(id: number, decision: object) {
  const [{ wfvtId }] = (await approver('/api/sys/getBillAll', { getType: 1, billType: 7 })).data.list
    .filter((row: { billId: number }) => row.billId === id)
  return approver('/api/sys/modifyStatus', { wfvtId, ...decision })
}
const refusal = { status: 2, backMessage: '测试' }

/**
 * Returns the id of the contract together with what the approval answered, which for a split
 * contract is the names of its parts.
 */
async function inForce(lines?: object[], fields?: object) {
  const { data: id } = await seller('/api/om/submitsellsorder', draft(lines, fields))
  const { data } = await decide(id, { status: 1 })
  return { id, data }
}

test('approval splits a contract with two tax rates into two with a plan and a project each, in one project group', async () => {
  const { id, data } = await inForce([{}, { taxRate: 0.06, amount: 100.01, price: 100.01, quantity: 1 }])
  expect(data).toEqual([expect.stringMatching(/-1（税率13%）$/), expect.stringMatching(/-2（税率6%）$/)])
  const first = await detail(id)
  // The submitted contract itself becomes part 1 and keeps its id. Part 2 is new, so it has to be
  // found by its number.
  const { list } = (await seller('/api/om/sellsorder', { keyword: first.sellsOrderNo.replace('-1', '-2') })).data
  const second = await detail(list[0].sellsOrderId)
  // The plan is applied to each part separately: of 100.01, the first term gets 33.33 and the last
  // 66.68, which together give the amount again.
  expect([first, second]).toMatchObject([
    { status: RUNNING, amount: 1000, groupName: '测试合同', sevo: [{ amount: 333.3 }, { amount: 666.7 }] },
    { status: RUNNING, amount: 100.01, groupName: '测试合同', sevo: [{ amount: 33.33 }, { amount: 66.68 }] },
  ])
  expect(first.projectId).toBeTruthy()
  expect(second.projectId).not.toBe(first.projectId)
})

test('the parts of a split contract share the agreed amount', async () => {
  // The lines come to 1000 and 3000, but 5000 was agreed. The first part gets a quarter of that,
  // 1250. Its first term is 416.625, rounded to 416.63, and the last term takes the rest, 833.37,
  // where rounding on its own would give 833.38.
  const { id } = await inForce([{}, { taxRate: 0.06, amount: 3000 }], { taxRate: 0.13, amount: 5000 })
  expect(await detail(id)).toMatchObject({ amount: 1250, sevo: [{ amount: 416.63 }, { amount: 833.37 }] })
})

test('completing a contract warns of open amounts, then of surcharges; a contract in use cannot be withdrawn', async () => {
  const { id } = await inForce()
  // `force` tells which warnings the user has accepted: none if it is missing, the open amounts
  // with 1, and the surcharges as well with 2.
  const move = (status: number, force?: number) =>
    seller('/api/om/resetSellOrderStatus', { sellsOrderId: id, status, force })
  const { data: types } = await seller('/api/sys/selectECType', {})
  // This surcharge of 60 is what the second warning reports.
  await seller('/api/es/addExpenditureRecord', { sellsOrderId: id, expensesType: types.list[0].typeId, amount: 60 })

  expect(await move(DRAFT)).toMatchObject({ status: 500, message: expect.stringContaining('使用') })
  expect(await move(DONE)).toMatchObject({ status: 2012, data: '该合同还有未结算金额1,000.00元、未交付金额1,000.00元' })
  expect(await move(DONE, 1)).toMatchObject({ status: 2017, message: expect.stringContaining('附加费60.00元') })
  // The two warnings must leave the contract as it was.
  expect((await detail(id)).status).toBe(RUNNING)
  // An aborted contract can't be completed directly, but it can be set running again. Even then it
  // can't be deleted.
  expect((await move(ABORTED, 2)).status).toBe(200)
  expect((await move(DONE, 2)).message).toBe('当前状态的合同不能完成')
  expect((await move(RUNNING)).status).toBe(200)
  expect((await seller('/api/om/deleteSellsorder', { sellsOrderId: id })).status).toBe(500)
})

test('reopening a contract warns of an overdue payment plan', async () => {
  const { data } = await seller('/api/om/sellsorder', { status: ABORTED, page: 0, rows: 0 })
  // A query for ABORTED can return completed contracts too, as the renewal test below relies on,
  // so the status is checked once more.
  const { sellsOrderId } = data.list.find(({ status }: { status: number }) => status === ABORTED)
  const reopen = (force?: number) => seller('/api/om/resetSellOrderStatus', { sellsOrderId, status: RUNNING, force })
  // The first call has to stop at the warning without reopening the contract; the same call with
  // `force` then goes through.
  expect(await reopen()).toMatchObject({ status: 1001, data: expect.stringContaining('已过预结日期') })
  expect((await reopen(1)).status).toBe(200)
})

// The bodies are functions because this table is built when the tests are declared, before the
// first hook has set `customer` and `goods`. In the fourth case the shares -1 and 2 add up to 1,
// so the check of their sum can't be what refuses them.
test.each<[string, () => object]>([
  ['收付款计划的比例合计应为100%', () => draft([{}], { sevo: [{ termName: '预付款', ration: '0.9999' }] })],
  ['请填写“', () => draft([{ price: 0 }])],
  ['的金额不能为负数', () => draft([{}, { amount: -1 }])],
  ['的比例和金额不能为负数', () => draft([{}], { sevo: [{ termName: '预付款', ration: '-1' }, { termName: '尾款', ration: '2' }] })],
  ['属性数量必须大于0', () => draft([{ attributeList: [{ quantity: 0, list: [] }] }])],
  ['已结账，请修改签订日期', () => draft([{}], {}, dayjs().subtract(10, 'month').format('YYYY-MM-DD 00:00:00'))],
])('a refused submission stores no contract: %s', async (message, body) => {
  // Counting before and after shows that a refusal leaves nothing behind, not even a draft.
  const count = async () => (await seller('/api/om/sellsorder', { page: 0, rows: 0 })).data.list.length
  const before = await count()
  expect(await seller('/api/om/submitsellsorder', body())).toMatchObject({
    status: 500, message: expect.stringContaining(message),
  })
  expect(await count()).toBe(before)
})

test('a contract from a closed month can still be renewed, but has to cover its settlements', async () => {
  const [sDate, eDate] = [11, 7].map((months) => dayjs().subtract(months, 'month').format('YYYY-MM-DD 00:00:00'))
  const { data } = await approver('/api/om/sellsorder', { status: ABORTED, sDate, eDate, page: 0, rows: 0 })
  const { sellsOrderId } = data.list.find(({ status }: { status: number }) => status === DONE)
  const { devo, sevo, signTime, deliveryTime, relatedId } = await detail(sellsOrderId)
  // Submits the contract again under its own id and signing date and returns the message. Its own
  // payment plan is sent along, so that a refusal comes from the lines or the customer.
  const renew = async (lines: object[], value = relatedId) => {
    const body = draft(lines, { sellsOrderId, sevo }, signTime)
    // The draft names the customer of these tests, so its second field is replaced by the
    // contract's own partner, or by the one a check wants to try.
    body.basic[1] = { name: 'related_id', code: '', value }
    return (await approver('/api/om/submitsellsorder', body)).message
  }
  // The single default line does not cover what has already been settled on the contract.
  expect(await renew([{}])).toContain('超过合同中的')
  const other = goods.find(({ serviceId }) => serviceId !== devo[0].serviceId)!
  // Here the amounts stay the same and just the product of the first line differs, which shows
  // that settlements have to be covered product by product.
  expect(await renew([{ ...devo[0], ...other }, ...devo.slice(1)])).toContain('超过合同中的')
  expect(await renew(devo, customer.relatedId)).toBe('合同已生效，不能更换客户')
  // Keeping all lines and adding one is allowed. This comes last because it is the one call that
  // changes the contract.
  expect(await renew([...devo, {}])).toBe('提交成功！')
  // The form has no delivery date, so the stored one is kept.
  expect(deliveryTime).toBeTruthy()
  expect((await detail(sellsOrderId)).deliveryTime).toBe(deliveryTime)
})

test.each([
  ['change', RUNNING],
  ['renewal', DONE],
])('a rejected %s restores the approved contract', async (_what, status) => {
  const boss = await signIn('13800000001')
  const { id } = await inForce(undefined, { fjList: [{ url: 'https://a.example/1.png' }] })
  // A renewal starts from a completed contract. With 2 for `force`, the warning about open amounts
  // does not stop the completion.
  if (status === DONE) await approver('/api/om/resetSellOrderStatus', { sellsOrderId: id, status, force: 2 })
  // The content that a rejection has to bring back, read anew at each call.
  const agreed = async () => {
    const { status, amount, devo, sevo, finishTime, sellsOrderAbstract, fjList } = await detail(id)
    return { status, amount, devo, sevo, finishTime, sellsOrderAbstract, fjList }
  }
  const before = await agreed()
  expect(before).toMatchObject({ status, amount: 1000 })
  const change = async (ask: Ask, line: object) => {
    // The approved line is doubled to 2000 and a second line of 1000 is added, while the payment
    // plan is emptied. That makes the pending total 3000.
    const body = draft([{ ...before.devo[0], amount: 2000, price: 1000 }, line], { sellsOrderId: id, sevo: [] })
    expect((await ask('/api/om/submitsellsorder', body)).status).toBe(200)
  }
  await change(boss, {})
  // The new line is still marked as new after the change is submitted again.
  await change(seller, (await detail(id)).devo[1])
  expect((await detail(id)).devo).toMatchObject([{ newTag: 0 }, { newTag: 1 }])
  expect(await agreed()).toMatchObject({ status: 2, amount: 3000, sevo: [] })
  // Nothing can be delivered of a new line until the change is approved.
  const open = (await detail(id)).devo.map(async ({ detailId }: { detailId: number }) =>
    (await boss('/api/attri/getOrderWhAttri', { detailId })).data.daiQuantity)
  expect(await Promise.all(open)).toEqual([2, 0])
  // Like the home screen, the totals ignore the pending change.
  const { sellsOrderNo: keyword } = await detail(id)
  const { data } = await seller('/api/sys/getSellsOrderTotal', { docType: SALES, keyword })
  // The list of totals still shows the approved 1000, not the pending 3000.
  expect(data).toEqual({ newSigning: 1000, settled: 0, unSettled: 1000 })
  expect((await decide(id, refusal)).status).toBe(200)
  // The rejection puts back the lines, the plan, the attachments and also the status, so a renewed
  // contract is completed again and not running.
  expect(await agreed()).toEqual(before)
  const [{ attachmentId: attachId }] = before.fjList
  // The restored contract counts as approved again, so its attachments are protected as before the
  // change.
  expect((await seller.get('/api/public/deleteattach', { attachId })).message).toBe('单据已审批，不能删除附件')
})

test('ledger entries of a contract get its first project and its new signing date, but keep their salesperson', async () => {
  const company = companyOf(seller.user.orgId)!
  // Reads the ledger directly, because the dates, projects and salespeople of single entries are
  // what this test is about.
  const signings = (contractId: number) =>
    bookedBy(company, contractId).map(({ date, projectId, employeeId, amount }) => [date, projectId, employeeId, amount])
  const yesterday = dayjs().subtract(1, 'day').format('YYYY-MM-DD 00:00:00')
  // With 2 for `autoCreateProject` the contract starts without a project. The change below uses
  // the default of the draft, 1, and so gives it its first one.
  const { id } = await inForce(undefined, { autoCreateProject: 2 })
  expect(signings(id)).toEqual([[today, undefined, seller.user.id, 1000]])
  const change = draft([{ amount: 1200 }], { sellsOrderId: id, suserId: approver.user.id }, yesterday)
  expect((await approver('/api/om/submitsellsorder', change)).status).toBe(200)
  await decide(id, { status: 1 })
  const { projectId } = await detail(id)
  expect(projectId).toBeTruthy()
  // The first entry keeps its amount and its salesperson. The change books the difference, 1200
  // less 1000, as a second entry for the new salesperson, and both entries carry the new date and
  // project.
  expect(signings(id)).toEqual([[yesterday, projectId, seller.user.id, 1000], [yesterday, projectId, approver.user.id, 200]])
})

test('a user who changed the contract of a colleague is notified when the change is rejected', async () => {
  const boss = await signIn('13800000001')
  const { id } = await inForce()
  // The seller submitted the contract and the boss changed it, so the message is looked for in the
  // account of the boss.
  await boss('/api/om/submitsellsorder', draft([{}], { sellsOrderId: id }))
  await decide(id, refusal)
  const { data } = await boss('/api/sys/getmessage', { msgType: 1 })
  expect(data.list).toContainEqual(expect.objectContaining({ targetId: id, title: expect.stringMatching(/被驳回：测试$/) }))
})

test('the contract list contains no amounts for users without the permission to see them', async () => {
  const { id: sellsOrderId } = await inForce()
  const keeper = await signIn('13800000006')
  const { data } = await keeper('/api/om/sellsorder', { page: 0, rows: 0 })
  const row = data.list.find((one: { sellsOrderId: number }) => one.sellsOrderId === sellsOrderId)
  // The contract is worth 1000, so that number would turn up in any field of the row that gave the
  // amount away.
  expect(Object.values(row)).not.toContain(1000)
})

test('the warehouse expects the goods of a purchase contract in force', async () => {
  const { data } = await approver('/api/om/sellsorder', { docType: PURCHASES, status: RUNNING })
  const [{ detailId, quantity }] = (await detail(data.list[0].sellsOrderId)).devo
  const { data: goods } = await approver('/api/attri/getOrderWhAttri', { detailId })
  // Nothing has arrived yet, so the whole quantity of the line is still expected.
  expect(goods).toMatchObject({ daiQuantity: quantity, whQuantity: 0 })
})

test('the expenses in the figures of a contract match its list of expense records', async () => {
  const { data: { list } } = await seller('/api/om/sellsorder', { status: RUNNING, page: 0, rows: 0 })
  const undelivered = list.filter(({ projectId, jfFlag }: { projectId: number; jfFlag: boolean }) => projectId && !jfFlag)
  const spent: number[] = []
  for (const { sellsOrderId } of undelivered) {
    const { data: { ybx, yjf } } = await seller('/api/om/getSellsordercircle', { sellsOrderId })
    // Contracts without such expenses, or with a figure in `yjf` as well, are passed over, because
    // `ybx` alone is compared with the records.
    if (yjf || !ybx) continue
    const { data } = await seller('/api/es/listAdditionalRecord', { sellsOrderId, source: 1, page: 0, rows: 0 })
    const claimed = (data.list as { erNo?: string; amount: number }[]).filter(({ erNo }) => erNo)
    // The amounts are added as plain floating-point numbers, so an exact comparison could fail on
    // a rounding error.
    expect(claimed.reduce((all, { amount }) => all + amount, 0)).toBeCloseTo(ybx)
    spent.push(ybx)
  }
  // Each contract may have been passed over above; this makes sure that at least one was compared.
  expect(spent).not.toEqual([])
})
