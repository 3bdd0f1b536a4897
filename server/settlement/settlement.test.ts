/*
 * Drives the settlement routes from end to end: submitting, approving, receiving, refunding and
 * cancelling, plus the receipts, pre-receipts, bank claims, invoices and deliveries that depend on
 * them. Requests go through the signed-in users set up in `beforeAll`; a few tests also call
 * server functions directly where they need a setup or a figure without a route. `submit` brings a
 * settlement to the wanted state, and `read`, `termOf` and `figures` then look at it from
 * different sides. The tests share one set of data and leave records behind, so they work on
 * different plans or compare figures before and after.
 */
import dayjs from 'dayjs'
import { beforeAll, expect, test } from 'vitest'
import { PARTNER } from '../../src/components/pick/records'
import { BY_AMOUNT, BY_CONTRACT, ELECTRONIC_PLAIN } from '../../src/invoice/records'
import { CUSTOMER } from '../../src/masterdata/records'
import { RECEIVABLE, REFUND, type OpenPlan } from '../../src/settlement/records'
import { app } from '../app'
import { newId, period, sum, type Body } from '../core'
import { cancelMoney } from '../core/moneyDocuments'
import { companyOf, employee } from '../core/people'
import { savePartner } from '../masterdata'
import { contracts } from '../sales'
import { signIn } from '../testing'
import { paidAhead } from './invoiceable'
import { receipts } from './receipts'

/**
 * A signed-in user's request function. It takes a path and an optional body, answers with
 * `status`, `message` and `data`, and carries the account as `user`.
 */
type Ask = Awaited<ReturnType<typeof signIn>>
/**
 * The seller creates the settlements, while approver and finance decide on them. Finance also
 * receives the money and cancels documents.
 */
let seller: Ask
let approver: Ask
let finance: Ask
/**
 * A snapshot from before the first test. Its amounts are not refreshed, so a test that relies on
 * `plan.amount` needs a term that earlier tests left fully open.
 */
let plans: OpenPlan[]
let bankId: number

beforeAll(async () => {
  ;[seller, approver, finance] = await Promise.all(['13800000003', '13800000008', '13800000002'].map(signIn))
  const { data } = await seller('/api/rs/getUnReceivableList')
  // The list also contains terms that settle automatically, which these tests leave out. More than
  // 5,000 must be open because the tests settle fixed amounts of up to 3,000.05 on one term.
  plans = data.pageInfo.list.filter(({ autoSettlement, amount }: OpenPlan) => !autoSettlement && amount > 5_000)
  // Receipts go to this account, and `figures` reads the balance of the same one, so money
  // received elsewhere would not show up there.
  bankId = (await finance('/api/sys/selectSBS', {})).data.list[1].bankId
})

/**
 * Builds the body of a submission with a single line. The amount is positive for a refund, too;
 * passing `jstype: REFUND` in `fields` is what turns it into one, since `fields` override the
 * defaults.
 */
const settlement = ({ sellsOrderId, settlementId, relatedId }: OpenPlan, amount: number, fields: object = {}) => ({
  jstype: RECEIVABLE, subject: '测试结算', sellsOrderId, relatedId,
  settlementList: [{ settlementId, objSettledAmount: amount }], ...fields,
})

/** Submits a settlement, lets its approvers decide if there is a `decision`, and returns it, or the message of a refusal. */
async function submit(body: Body, decision?: 1 | 2) {
  const sent = await seller('/api/rs/insertRecei', body)
  // `never` vanishes from the return type, so callers can destructure the settlement without a
  // check and can still compare the result with a message when they expect a refusal.
  if (sent.status !== 200) return sent.message as never
  // A new settlement's id is not taken from the answer but from the first row of the list, which
  // therefore has to be the newest one. A resubmission brings its own id.
  const id = body.receivableId ?? (await seller('/api/rs/getRecaiByAnyField', { rows: 1 })).data.list[0].receivableId
  // The settlement is read again for each user because a decision can pass it on to the next
  // approver or end the approval.
  for (const ask of decision ? [approver, finance] : []) {
    const { verifierUser } = await read(id, ask)
    // Skips a user whose turn it is not, so the same loop works whether one or both of them have
    // to decide.
    if (verifierUser?.userId !== ask.user.id) continue
    await ask('/api/sys/modifyStatus', { wfvtId: verifierUser.wfvtId, status: decision, backMessage: '测试' })
  }
  return read(id)
}

/**
 * Reads as the seller by default. `submit` passes the approvers instead, to see the pending step
 * as they do.
 */
const read = async (receivableId: number, ask = seller) => (await ask('/api/rs/getRecai', { receivableId })).data

/**
 * Reads the term from the contract detail instead of the settlement, so it shows what the contract
 * reports as settled. This route is called with GET, the token in the query and the company in a
 * header, hence not through an `Ask`.
 */
async function termOf({ sellsOrderId, settlementId }: OpenPlan) {
  const { token, orgId } = seller.user
  const headers = { orgId: String(orgId) }
  const response = await app.request(`/api/om/sellsorderdetail?soId=${sellsOrderId}&token=${token}`, { headers })
  const { sevo } = (await response.json()).data
  return sevo.find((term: { settlementId: number }) => term.settlementId === settlementId)
}

/**
 * Returns, in this order: settled and received on the contract, the receivable balance on the home
 * page, this month's unreceived and received totals, and the balance of the bank account. The
 * assertions below compare by position, so a new figure belongs at the end.
 */
async function figures({ sellsOrderId }: OpenPlan) {
  const month = { sDate: dayjs().startOf('month').format('YYYY-MM-DD 00:00:00'), eDate: dayjs().format('YYYY-MM-DD 23:59:59') }
  const [{ data: ring }, { data: home }, { data: total }, { data: accounts }] = await Promise.all([
    seller('/api/om/getSellsordercircle', { sellsOrderId }), finance('/api/index/getCompanyNewsletter', { period: period() }),
    finance('/api/sys/getSellsSettleTotal', month), finance('/api/sys/selectSBS', { bankId }),
  ])
  return [ring.yjs, ring.yskinfo, home.receivableBalance, total.unReceipt, total.receipt, accounts.amount]
}

/**
 * The change of each figure, position by position. Callers compare it exactly with `toEqual`, so
 * the differences must come out without floating-point remainders.
 */
const changed = (before: number[], after: number[]) => after.map((amount, index) => sum([amount, -before[index]], (one) => one))

test('settled and received amounts are the same in all figures, and a refund reduces them', async () => {
  const [plan] = plans
  const before = await figures(plan)
  const { receivableId } = await submit(settlement(plan, 3_000.05), 1)
  expect(await termOf(plan)).toMatchObject({ yjamount: 3_000.05, settlementBillNo: [expect.stringMatching(/^YSJS/)] })
  // Approval alone raises the settled amount, the balance and the unreceived total. The contract's
  // received amount, the month's received total and the bank account wait for the money.
  expect(changed(before, await figures(plan))).toEqual([3_000.05, 0, 3_000.05, 3_000.05, 0, 0])

  // An empty amount receives whatever is still open on the settlement.
  const receive = (amount: number | '') => finance('/api/fs/createReceiptByCollections', {
    bankId, receiptObjects: [{ billCategory: 1, billId: receivableId, settlementId: plan.settlementId, amount }],
  })
  expect((await receive(1_000.01)).status).toBe(200)
  // After 1,000.01 of 3,000.05 there are 2,000.04 left, so this request is refused for a single
  // cent too much.
  expect((await receive(2_000.05)).message).toContain('只剩2,000.04元')
  // Still partly received: the refused request has not counted towards the settlement.
  expect((await read(receivableId)).status).toBe(2)
  // The first empty amount takes the remaining 2,000.04. The second finds nothing open and is
  // refused instead of creating a receipt of 0.
  expect((await receive('')).status).toBe(200)
  expect((await receive('')).message).toBe('所选款项已收款，请刷新后重试')
  // The whole 3,000.05 has moved from unreceived to received, so the balance and the unreceived
  // total are back where they started.
  expect(changed(before, await figures(plan))).toEqual([3_000.05, 3_000.05, 0, 0, 3_000.05, 3_000.05])
  const { data } = await seller('/api/rs/getRecaiOfReceiptAndPayment', { receivableId })
  expect(data).toMatchObject({
    sfList: [{ payType: 1, sfAcount: 1_000.01 }, { sfAcount: 2_000.04 }], sfAmount: 3_000.05, notSfAmount: 0,
  })
  // Money has been received on this settlement, so it can no longer be cancelled.
  expect((await finance('/api/rs/cancelRecei', { receivableId })).status).toBe(500)

  // A refund is limited by what has been settled on the term, 3,000.05, and not by the amount of
  // the term itself.
  expect(await submit(settlement(plan, 3_000.06, { jstype: REFUND }))).toContain('只剩3,000.05元')
  const refund = await submit(settlement(plan, 500, { jstype: REFUND }), 1)
  // An approved refund waits for its payment with a status of its own, unlike a settlement, which
  // becomes unreceived.
  expect(refund.status).toBe(5)
  // The refund was submitted with 500, but the detail shows the line as negative.
  expect((await read(refund.receivableId)).settlementList).toMatchObject([{ objSettledAmount: -500 }])
  // The refund counts against the term as soon as it is approved, before it is paid: 3,000.05 -
  // 500 = 2,500.05.
  expect(await termOf(plan)).toMatchObject({ yjamount: 2_500.05 })
  const [{ total, amount }] = (await read(receivableId)).settlementList
  expect(total).toBeLessThanOrEqual(amount)
})

test('a submitted settlement reserves its terms until it is rejected, and can be submitted again', async () => {
  const plan = plans[1]
  // No decision is passed, so the settlement stays in approval and holds the whole term.
  const { receivableId } = await submit(settlement(plan, plan.amount))
  expect(await submit(settlement(plan, 0.01))).toContain('只剩0.00元')
  // The term is reserved but not settled yet, so there is nothing to refund.
  expect((await termOf(plan)).yjamount).toBe(0)
  // With its own id in the body, the settlement is changed and sent again. Its earlier hold on the
  // whole term does not stand in the way of the new 700.
  const body = { ...settlement(plan, 700), receivableId }
  expect(await submit(body, 2)).toMatchObject({ receivableId, status: 7 })
  // Here the body has no amounts: the rejected settlement is sent again as it was stored, which
  // the unchanged 700 confirms.
  expect(await submit({ receivableId, isShortcuts: true }, 1)).toMatchObject({ status: 1, amount: 700 })
  expect((await finance('/api/rs/cancelRecei', { receivableId })).status).toBe(200)
  // Cancelling keeps the record with status 0 and opens the term again in full.
  expect(await read(receivableId)).toMatchObject({ status: 0, settlementList: [{ wjamount: plan.amount, total: plan.amount }] })
})

test('only its creator can change a settlement, and only its customer can pay it', async () => {
  const plan = plans[1]
  // The settlement is rejected first, a state in which its creator can send it again, as happens
  // further down.
  const { receivableId } = await submit(settlement(plan, 100), 2)
  // Finance may decide on this settlement but has not created it, so saving, submitting and
  // deleting it must all fail with the same message.
  const strange = await Promise.all(['saveRecei', 'insertRecei', 'delRecei'].map((path) =>
    finance(`/api/rs/${path}`, { ...settlement(plan, 1), receivableId })))
  expect(strange.map(({ message }) => message)).toEqual(Array(3).fill('仅单据创建人可操作'))

  await submit({ receivableId, ...settlement(plan, 100) }, 1)
  // `isRecaiv: 0` marks a write-off against a settlement. With 1, as in the test on replacing
  // write-offs, `receivableId` holds an income category instead.
  const item = { isRecaiv: 0, receivableId, settlementId: plan.settlementId, writeoffAmount: 100 }
  const receive = ({ relatedId }: OpenPlan) => finance('/api/fs/insertFsReceiptsAllAndDetail', {
    bankId, reciverType: PARTNER, relatedId, receivAmount: 100, list: [item],
  })
  // Any plan of another customer will do, as only the payer of the receipt is to differ. The data
  // has to contain at least two customers.
  const stranger = plans.find(({ relatedId }) => relatedId !== plan.relatedId)!
  expect((await receive(stranger)).message).toContain('不属于该付款人')
  expect((await receive(plan)).status).toBe(200)
})

test('a settlement with a refund cannot be cancelled, nor a refund whose term is settled again', async () => {
  const plan = plans[4]
  // Settles or refunds the whole term, so that two settlements cannot stand on it without a refund
  // in between.
  const whole = async (fields: object = {}) => (await submit(settlement(plan, plan.amount, fields), 1)).receivableId as number
  const cancel = async (receivableId: number) => (await finance('/api/rs/cancelRecei', { receivableId })).message
  // The elements are awaited in order, which matters: a refund needs an approved settlement on the
  // term.
  const [first, refund] = [await whole(), await whole({ jstype: REFUND })]
  // Without the first settlement, the refund would give back an amount that was never settled.
  expect(await cancel(first)).toContain('已退款')
  // The refund has opened the term again, so it can be settled in full a second time.
  const second = await whole()
  // Cancelling the refund now would leave both settlements in force and the term settled twice, at
  // 2 × `plan.amount`.
  expect(await cancel(refund)).toContain('超过合同')
  // Undoing works from the last document back to the first. The array is evaluated from left to
  // right, so its order is part of the test.
  expect([await cancel(second), await cancel(refund), await cancel(first)]).toEqual(Array(3).fill('取消成功！'))
})

test('an invoiced settlement cannot be cancelled, but a refund can', async () => {
  const plan = plans[5]
  const { relatedId, sellsOrderId } = plan
  const { receivableId } = await submit(settlement(plan, 900), 1)
  const { data } = await seller('/api/tm/getInvoiceSells', { relatedId })
  const open = data.find((one: Body) => one.sellsOrderId === sellsOrderId)
  // Invoices everything still open on the contract, so that no settled amount is left over to make
  // up for a cancelled settlement.
  const tia = [{ sellsOrderId, currentInvoice: open.rsAmount - open.invoiceAmount, content: open.orderType }]
  const application = { relatedId, invoiceType: ELECTRONIC_PLAIN, invoiceBase: BY_CONTRACT, email: 'a@example.com', tia }
  expect((await seller('/api/tm/submitInvoiceApply', application)).status).toBe(200)
  const refund = async (amount: number) => (await submit(settlement(plan, amount, { jstype: REFUND }), 1)).receivableId as number
  const cancel = async (id: number) => (await finance('/api/rs/cancelRecei', { receivableId: id })).message
  // Both refunds exist before the first one is cancelled. Cancelling a refund raises the settled
  // amount again, so it cannot leave the invoice without cover.
  for (const id of [await refund(20), await refund(30)]) expect(await cancel(id)).toBe('取消成功！')
  // Cancelling the settlement would take away 900 that is already invoiced, so the invoice has to
  // go first.
  expect(await cancel(receivableId)).toContain('请先作废发票')
})

test('a settlement can be cancelled if the invoice is covered by an advance payment', async () => {
  const company = companyOf(seller.user.orgId)!
  // An existing contract serves as a template, so that only the customer, the ids and the amounts
  // have to be replaced.
  const like = contracts.get(company, plans[6].sellsOrderId)
  const who = { company, user: employee(company, seller.user.id)! }
  // A new customer has no other settlements or receipts. The 100 received below is thus the only
  // thing besides the settlement that can cover the invoice.
  const { relatedId } = savePartner(who, { relatedName: '预付客户', relatedType: CUSTOMER })
  const settlementId = newId()
  const { sellsOrderId } = contracts.add(company, {
    ...like, relatedId, sellsOrderNo: `T${settlementId}`, devo: [], sevo: [{ ...like.sevo[0], settlementId, amount: 100 }],
    amount: 100, signed: 100,
  })
  // Nothing is written off in this receipt, so its full 100 remains an advance payment.
  await finance('/api/fs/insertFsReceiptsAllAndDetail', { bankId, receivAmount: 100, reciverType: PARTNER, relatedId })
  const { receivableId } = await submit(settlement({ ...plans[6], relatedId, sellsOrderId, settlementId }, 100), 1)
  const application = { relatedId, invoiceType: ELECTRONIC_PLAIN, invoiceBase: BY_AMOUNT, email: 'a@example.com', amount: 100 }
  expect((await seller('/api/tm/submitInvoiceApply', application)).status).toBe(200)
  // Without the settlement, the advance payment of 100 still covers the invoice of 100. In the
  // previous test there was no such cover, and cancelling was refused.
  expect((await finance('/api/rs/cancelRecei', { receivableId })).message).toBe('取消成功！')
})

// The bodies are functions because this table is built before `beforeAll` has filled `plans`.
// Where receipts are written off, the sums stay below the 9 to be settled, so the expected refusal
// is not overtaken by the one for too large a write-off.
test.each<[string, (plan: OpenPlan) => object]>([
  ['请添加结算对象', (plan) => settlement(plan, 1, { settlementList: [] })],
  ['结算金额必须大于0', (plan) => settlement(plan, 0)],
  ['结算条件不属于所选合同', (plan) => settlement({ ...plan, settlementId: plans[0].settlementId }, 1)],
  ['同一条记录只能添加一次', (plan) => settlement(plan, 9, {
    receiptsDetailList: Array(2).fill({ receivId: receipts.of(companyOf(seller.user.orgId)!)[0].receivId, writeoffAmount: 1 }),
  })],
  ['所选收款单已取消，请重新选择核销对象', (plan) => settlement(plan, 9, { receiptsDetailList: [{ receivId: 1, writeoffAmount: 1 }] })],
  ['请选择合同', (plan) => settlement(plan, 1, { sellsOrderId: '', settlementList: [] })],
])('a settlement is refused: %s', async (message, body) => {
  expect(await submit(body(plans[2]))).toBe(message)
})

test('a pre-receipt can be received from an unknown payer, who is set later on its receipt', async () => {
  const { relatedId } = plans[2]
  // No payer is given. Unlike a settlement, the answer contains the id of the new document
  // directly.
  const { data: prepaidId } = await seller('/api/fs/prepaid/insertOrUpdate', { status: 3, bankId, receivAmount: 70 })
  const pre = async () => (await finance('/api/fs/prepaid/selectByInfo', { prepaidId })).data
  await finance('/api/sys/modifyStatus', { wfvtId: (await pre()).verifierUser.wfvtId, status: 1 })
  expect((await finance('/api/fs/prepaid/createReceipt', { prepaidId, bankId })).status).toBe(200)
  const { receivId } = (await pre()).receiv
  // Saves the existing receipt, identified by `receivId`, without write-offs.
  const save = (payer: object) => finance('/api/fs/insertFsReceiptsAllAndDetail', { receivId, list: [], ...payer })
  // Reads the payer's name from the receipt and from the pre-receipt. Setting it on the receipt
  // has to reach both.
  const payers = async () =>
    [(await finance('/api/fs/fsonereceipt', { receivId })).data, await pre()].map(({ relatedName }) => relatedName)
  // Saving without a payer is accepted and leaves both names empty.
  expect([(await save({})).status, await payers()]).toEqual([200, ['', '']])
  expect([(await save({ reciverType: PARTNER, relatedId })).status, await payers()])
    .toEqual([200, [plans[2].relatedName, plans[2].relatedName]])
})

test('a pre-receipt is received once, can be written off against a settlement, and its receipt can be cancelled', async () => {
  const plan = plans[2]
  const { data: prepaidId } = await seller('/api/fs/prepaid/insertOrUpdate', {
    status: 3, bankId, receivAmount: 900, reciverType: PARTNER, relatedId: plan.relatedId,
  })
  const pre = async () => (await finance('/api/fs/prepaid/selectByInfo', { prepaidId })).data
  const take = () => finance('/api/fs/prepaid/createReceipt', { prepaidId, bankId })
  // The pre-receipt has not been approved yet, so no money can be taken for it.
  expect((await take()).message).toBe('只能对未收款的预收款单收款')
  await finance('/api/sys/modifyStatus', { wfvtId: (await pre()).verifierUser.wfvtId, status: 1 })
  const before = await figures(plan)
  // The two calls run one after the other: the first creates the receipt, and the second must not
  // create another one for the same money.
  expect([(await take()).status, (await take()).status]).toEqual([200, 500])

  const payer = { skrId: plan.relatedId, skrType: PARTNER, subId: 0 }
  // The amount of the receipt that is not written off, or undefined if it is no longer offered. It
  // uses `receivId`, which is declared below, so it must not be called before that line.
  const open = async () => (await seller('/api/fs/selectFsReceiptsAllhx', payer)).data.find(
    (row: { receivId: number }) => row.receivId === receivId)?.notWriteOff
  const { receivId } = (await pre()).receiv
  const receiptsDetailList = [{ receivId, writeoffAmount: 600 }]
  // Writing off 600 against a settlement of 599 is refused, one yuan over.
  expect(await submit(settlement(plan, 599, { receiptsDetailList }))).toBe('核销金额不能大于结算金额')
  const company = companyOf(seller.user.orgId)!
  const ahead = paidAhead(company, plan.relatedId)
  // The settlement waits for approval but already reserves 600 of the receipt's 900, which leaves
  // 300 for others.
  const waiting = await submit(settlement(plan, 1_000, { receiptsDetailList }))
  // Until the settlement is approved, the whole amount still counts as an advance payment that can be invoiced.
  expect([await open(), (await pre()).status, paidAhead(company, plan.relatedId)]).toEqual([300, 4, ahead])
  // A hand-made request context for calling `cancelMoney` directly, with every permission granted,
  // so a refusal can only come from the state of the receipt.
  const call = { company, user: employee(company, finance.user.id)!, body: {}, token: '', can: () => true }
  // The waiting settlement has reserved a part of this receipt, so the receipt cannot disappear
  // beneath it.
  expect(() => cancelMoney(call, 'receipt', receivId)).toThrow('正在被应收结算单')

  const { receivableId } = waiting
  // Sends the same settlement again, this time with approval, which turns the reserved 600 into a
  // real write-off.
  await submit({ receivableId, ...settlement(plan, 1_000, { receiptsDetailList }) }, 1)
  expect([await open(), (await pre()).status, (await read(receivableId)).status]).toEqual([300, 5, 2])
  // Of the 1,000 settled, 600 is received and 400 is still owed. The bank account has grown by the
  // whole receipt of 900, including the 300 not written off.
  expect(changed(before, await figures(plan))).toEqual([1_000, 600, 400, 400, 600, 900])

  // After approval the receipt can be cancelled. That takes back its write-off, so the settlement
  // is unreceived again, with the full 1,000 owed, and the money leaves the bank account.
  cancelMoney(call, 'receipt', receivId)
  expect([(await pre()).status, (await read(receivableId)).status]).toEqual([3, 1])
  expect(changed(before, await figures(plan))).toEqual([1_000, 0, 1_000, 1_000, 0, 0])
})

test('a bank entry can be claimed once, up to its amount', async () => {
  const { data } = await finance('/api/fs/getrllist', { status: 2 })
  const [{ bjournalId, inoutAmount }] = data.list
  const [category] = (await finance('/api/sys/selectIncomeCategory', { categoryType: 2 })).data.list
  const claim = (writeoffAmount: number) => finance('/api/fs/rl', {
    bjournalId, reciverType: PARTNER, relatedId: plans[0].relatedId, list: [{ isRecaiv: category.categoryId, writeoffAmount }],
  })
  // One cent above the entry is refused and must not use it up, since the next claim takes the
  // full amount.
  expect((await claim(inoutAmount + 0.01)).message).toBe('核销金额不能大于收款金额')
  expect((await claim(inoutAmount)).status).toBe(200)
  expect((await claim(inoutAmount)).message).toBe('该笔收款已被认领')
})

test('claims hide the name of the payer if the company has turned that option off', async () => {
  const entries = async (keyword = '') => (await finance('/api/fs/getrllist', { status: 2, keyword })).data.list
  const [{ relatedAccountname, bjournalId }] = await entries()
  // While the option is on, the name is shown and can be searched for.
  expect(await entries(relatedAccountname)).toContainEqual(expect.objectContaining({ bjournalId, relatedAccountname }))
  const admin = await signIn('13800000001')
  const { id } = companyOf(admin.user.orgId)!.options.find(({ type }) => type === 1)!
  await admin('/api/sys/updateCustomOption', { id, action: 1 })
  expect((await entries())[0]).toMatchObject({ bjournalId, relatedAccountname: '' })
  // The search must not match the hidden name either, or it would reveal who paid.
  expect(await entries(relatedAccountname)).toEqual([])
  // The option belongs to the company, whose data later tests use as well, so it is set back.
  await admin('/api/sys/updateCustomOption', { id, action: 0 })
})

test('staff without permissions for money or sales cannot read receipts, contracts and prices', async () => {
  const staff = await signIn('13800000005')
  // A settlement with a receipt is needed to get the id of an existing receipt. The refusals below
  // then come from the permission and not from a missing record.
  const { data } = await finance('/api/rs/getRecaiOfReceiptAndPayment', {
    receivableId: (await seller('/api/rs/getRecaiByAnyField', { status: 4, rows: 1 })).data.list[0].receivableId,
  })
  expect(await staff('/api/fs/fsonereceipt', { receivId: data.sfList[0].sfId })).toMatchObject({ message: '您无此权限' })
  expect(await staff('/api/rs/getRecaiSellsOrderNo', { allTag: true })).toMatchObject({ message: '您无此权限' })
  expect(await staff('/api/om/sellsorder')).toMatchObject({ message: '您无此权限' })
  expect(await staff('/api/sys/getbeforePrice', plans[0])).toMatchObject({ message: '您无此权限' })
  expect(await staff('/api/om/getSellsordercircle', plans[0])).toMatchObject({ message: '您无此权限' })
})

test('saving a receipt replaces its write-offs', async () => {
  const [category, other] = (await finance('/api/sys/selectIncomeCategory', { categoryType: 1 })).data.list
  // For income that belongs to no settlement, the category id travels in `receivableId`.
  const item = ({ categoryId }: { categoryId: number }, writeoffAmount: number) =>
    ({ isRecaiv: 1, receivableId: categoryId, writeoffAmount })
  const body = { bankId, receivAmount: 100, reciverType: PARTNER, relatedId: plans[0].relatedId }
  const save = (fields: object) => finance('/api/fs/insertFsReceiptsAllAndDetail', { ...body, ...fields })
  const { data: receivId } = await save({ list: [item(category, 30), item(other, 20)] })
  const show = async () => (await finance('/api/fs/fsonereceipt', { receivId })).data
  // Taken as the server returns it, with its `detailId`, so that the later saves refer to the same
  // write-off.
  const [first] = (await show()).list
  // 30 + 70.01 is one cent more than the 100 received. The refused save must leave the old
  // write-offs of 30 and 20 in place, hence 50 open.
  expect((await save({ receivId, list: [first, item(other, 70.01)] })).status).toBe(500)
  expect((await show()).notWriteOff).toBe(50)
  const { subId } = plans[0]
  // 30 + 70 uses up the receipt. The old line of 20 is not sent again and so disappears, while the
  // first one keeps its id.
  await save({ receivId, subId, list: [first, item(other, 70)] })
  expect(await show()).toMatchObject({ notWriteOff: 0, subId, list: [{ detailId: first.detailId }, { writeoffAmount: 70 }] })
  const { list } = await show()
  // Saving exactly what was read changes nothing, not even the ids.
  expect([(await save({ receivId, list })).status, (await show()).list]).toEqual([200, list])
})

test('settling also delivers the same amount if the company has that option on', async () => {
  const ask = await signIn('13800000032')
  const { pageInfo } = (await ask('/api/rs/getUnReceivableList')).data
  // The amount of the contract's lines that is not delivered yet.
  const left = async ({ sellsOrderId }: OpenPlan) => {
    const { data } = await ask('/api/om/sellsorderTB', { sellsOrderId })
    return sum(data as { recordUndeliverAmount: number }[], (line) => line.recordUndeliverAmount)
  }
  const open = await Promise.all((pageInfo.list as OpenPlan[]).map(async (plan) => {
    const { yjs, yjf } = (await ask('/api/om/getSellsordercircle', plan)).data
    return { plan, before: await left(plan), even: yjs === yjf }
  }))
  // More than 2,000 must be undelivered because two settlements of 1,000.01 will be in force at
  // once. Settled and delivered amounts must start out equal, so that a settlement delivers
  // exactly its own amount.
  const { plan, before } = open.find(({ plan, before, even }) => !plan.autoSettlement && before > 2_000 && even)!
  // No decision follows the submission here, as the delivery is expected right after it.
  const settle = async (fields: object = {}) => {
    expect((await ask('/api/rs/insertRecei', settlement(plan, 1_000.01, fields))).status).toBe(200)
    return (await ask('/api/rs/getRecaiByAnyField', { rows: 1 })).data.list[0]
  }
  // What has been delivered since the start, measured as the drop in the undelivered amount.
  const delivered = async () => sum([before, -(await left(plan))], (amount) => amount)
  const { receivableId } = await settle()
  expect(await delivered()).toBe(1_000.01)
  await ask('/api/rs/cancelRecei', { receivableId })
  expect(await delivered()).toBe(0)
  // A refunded amount stays delivered, and is not delivered twice when it is settled again.
  const ids: number[] = []
  for (const fields of [{}, { jstype: REFUND }, {}]) {
    ids.push((await settle(fields)).receivableId)
    expect(await delivered()).toBe(1_000.01)
  }
  // Without the refund both settlements are delivered, until the second one is cancelled, too.
  const [, refund, second] = ids
  // Cancelling the refund leaves two settlements in force, 2 × 1,000.01 = 2,000.02. Cancelling the
  // second one brings it back to 1,000.01.
  for (const [id, amount] of [[refund, 2_000.02], [second, 1_000.01]]) {
    expect((await ask('/api/rs/cancelRecei', { receivableId: id })).status).toBe(200)
    expect(await delivered()).toBe(amount)
  }
})

test('contracts to settle are sorted, the newest first, and announce a delivery only if something is undelivered', async () => {
  const { data } = await seller('/api/rs/getRecaiSellsOrderNo', { jstype: RECEIVABLE, allTag: true })
  const times: string[] = data.map(({ createTime }: { createTime: string }) => createTime)
  // The times are strings that sort by date, so a reversed alphabetical order is the newest first.
  expect(times).toEqual([...times].sort().reverse())

  const delivered = []
  for (const { sellsOrderId, autoDeliver } of data) {
    const { wjf } = (await seller('/api/om/getSellsordercircle', { sellsOrderId })).data
    if (!wjf) delivered.push(autoDeliver)
  }
  // Comparing sets also fails if no fully delivered contract was found, so the check cannot pass
  // on an empty list.
  expect(new Set(delivered)).toEqual(new Set([0]))
  // At least one contract has to announce a delivery; otherwise an `autoDeliver` of 0 everywhere
  // would pass the check above.
  expect(data.some(({ autoDeliver }: { autoDeliver: number }) => autoDeliver === 2)).toBe(true)
})
