/*
 * Runs advances through their whole life against one company: submission, approval, payment order,
 * repayment or write-off, and cancellation. Requests go through signed-in users, while approvals
 * and the cancelling of payments call the server's own functions, so a refusal arrives as a
 * message in the first case and as an exception in the second. The tests share the company, its
 * accounts and the data left by earlier tests, so they compare balances before and after or look
 * up documents by id. The setup must have signed in the users and found the account first.
 */
import { beforeAll, expect, test } from 'vitest'
import { EMPLOYEE, PARTNER } from '../../src/components/pick/records'
import { FROM_STAFF, OF_ADVANCE, ReceiptKind } from '../../src/kits/money/records'
import { ADVANCE, AdvanceKind, LOAN, PREPAYMENT } from '../../src/payments/records'
import { cents, daysAfter, daysAgo, now, sum, takenAmount, type Body, type Company } from '../core'
import { cancelMoney } from '../core/moneyDocuments'
import { companyOf, employee } from '../core/people'
import { contracts, PURCHASES, RUNNING } from '../sales'
import { signIn } from '../testing'
import { approval as loanApproval, loans } from './loans'
import { approval, orders } from './orders'

/**
 * The type of a signed-in user's request function, which also carries that user as a property.
 */
type Ask = Awaited<ReturnType<typeof signIn>>
let clerk: Ask
let cashier: Ask
let finance: Ask
let company: Company
let bankId: number

beforeAll(async () => {
  ;[clerk, cashier, finance] = await Promise.all(['13800000005', '13800000007', '13800000002'].map(signIn))
  company = companyOf(cashier.user.orgId)!
  // Takes the second account in the list, so the list must hold at least two. The transfer below
  // uses the id just under this one as its other account.
  bankId = (await cashier('/api/sys/selectSBS', {})).data.list[1].bankId
})

/** Submits and approves an advance. */
async function approved(amount: number, fields: Body = {}, ask = clerk) {
  // The extra fields are spread last, so a test can replace any default, such as the payee or the
  // kind of document.
  const { data, message } = await ask('/api/es/createLoanAll', {
    billType: LOAN, subject: '出差借款', amount, reciverType: EMPLOYEE, reciverId: ask.user.id, repaymentTime: daysAfter(now(), 9),
    status: 2, ...fields,
  })
  // Turns a refused request into an exception, which lets tests expect a refusal with
  // rejects.toThrow.
  if (!data) throw new Error(message)
  loanApproval.agree(company, loans.get(company, data.loanId))
  return data.loanId as number
}

const read = async (loanId: number) => (await finance('/api/es/selectLoanAll', { loanId })).data
const balance = async () => (await finance('/api/sys/selectSBS', { bankId })).data.amount as number
/**
 * Gives the open amount of an advance in the list of documents to pay, or undefined when the
 * advance is not listed there.
 */
async function owed(billId: number) {
  const { data } = await cashier('/api/fs/getObligationsByAnyFiled', { billCategory: ADVANCE })
  return data.list.find((row: Body) => row.billId === billId)?.amount
}

/**
 * Sends no amount unless a test adds one. The server then pays the full open amount of each
 * document and writes off nothing.
 */
const order = (billIds: number[], fields: Body = {}) =>
  cashier('/api/fs/createPaymentByObligations', {
    bankId, paymentObjects: billIds.map((billId) => ({ billCategory: ADVANCE, billId })), ...fields,
  })
const agree = (paymentId: number) => approval.agree(company, orders.get(company, paymentId))

/**
 * Calls the cancellation with a hand-made call whose permission check always succeeds. Permissions
 * thus play no part, and a refusal is thrown to the test.
 */
function takeBack(paymentId: number) {
  const user = employee(company, cashier.user.id)!
  cancelMoney({ company, user, body: {}, token: '', can: () => true }, 'payment', paymentId)
}

test('an advance can be paid once, and cancelling the payment restores everything', async () => {
  const loanId = await approved(1234.5)
  const before = await balance()
  expect(await owed(loanId)).toBe(1234.5)

  const { data: paymentId } = await order([loanId])
  // Creating the order already reserves the advance, so it leaves the list to pay, yet no money
  // has moved and its status stays the same until the order is approved.
  expect([await owed(loanId), await balance(), (await read(loanId)).status]).toEqual([undefined, before, 4])
  expect((await order([loanId])).message).toContain('正在付款')

  agree(paymentId)
  // Adds the old balance and the negated new one, so the result is how much the account fell.
  expect(sum([before, -(await balance())], (one) => one)).toBe(1234.5)
  expect(await read(loanId)).toMatchObject({ status: 5, nwoAmount: 1234.5 })

  takeBack(paymentId)
  // The cancellation has to undo three things: the reservation, the booking and the status of the
  // advance.
  expect([await owed(loanId), await balance(), (await read(loanId)).status]).toEqual([1234.5, before, 4])
})

test('money cannot be received, paid or transferred in a closed month, not even by an earlier payment order', async () => {
  const day = daysAgo(240)
  // The refusal names the closed month, so the first seven characters of the day, year and month,
  // are built into the expected text.
  const told = `请联系系统管理员打开${day.slice(0, 7)}会计期`
  const loanId = await approved(70)
  // The requests can run side by side because each is refused and leaves nothing for the others to
  // depend on.
  const answers = await Promise.all([
    order([loanId], { paymentDate: day }),
    cashier('/api/fs/insertFsReceiptsAllAndDetail', {
      bankId, receivTime: day, receivAmount: 9, skType: ReceiptKind.DEPOSIT, reciverType: EMPLOYEE, relatedId: clerk.user.id,
    }),
    cashier('/api/fs/insertCaptransferAll', { applyTime: day, reason: '调款', amount: 9, inId: bankId, outId: bankId - 1 }),
  ])
  expect(answers.map(({ message }) => message)).toEqual([told, told, told])

  const { data: paymentId } = await order([loanId])
  // An order for a closed month is refused on creation, so the date is changed afterwards. This
  // stands for a month that closes while the order waits for approval, which is why the payment
  // tests its date again.
  orders.get(company, paymentId).paymentDate = day
  expect(() => agree(paymentId)).toThrow(told)
})

test('employees see their own payments and receipts, but not those of others', async () => {
  // One order pays 60 to the clerk and 500 to the finance user, so the total is 560, but the clerk
  // must be shown 60.
  const { data: paymentId } = await order([await approved(60), await approved(500, {}, finance)])
  agree(paymentId)
  const { data: receivId } = await cashier('/api/fs/insertFsReceiptsAllAndDetail', {
    bankId, receivAmount: 9, skType: ReceiptKind.DEPOSIT, reciverType: EMPLOYEE, relatedId: clerk.user.id,
  })
  expect((await clerk('/api/fs/fsonepayment', { paymentId })).data).toMatchObject({ amount: 60, list: [{ subAmount: 60 }] })
  const lent = { skrType: EMPLOYEE, skrId: finance.user.id }
  expect((await clerk('/api/es/ExpenditureRecordLeftMoney', lent)).data).toBe(0)
  // Earlier tests may have left other advances for this user, so the check is a lower bound.
  expect((await finance('/api/es/ExpenditureRecordLeftMoney', lent)).data).toBeGreaterThanOrEqual(500)
  const statuses = (ask: Ask) => Promise.all([
    ask('/api/fs/fsonepayment', { paymentId }), ask('/api/fs/fsonereceipt', { receivId }),
    ask('/api/fs/selectFsReceiptsAllhx', { skrType: EMPLOYEE, skrId: clerk.user.id }),
  ]).then((answers) => answers.map(({ status }) => status))
  expect(await statuses(clerk)).toEqual([200, 200, 200])
  // The three values are response statuses. An employee who is party to none of these documents is
  // refused each of them.
  expect(await statuses(await signIn('13800000004'))).toEqual([500, 500, 500])
})

test('after a rejected payment the document can be paid again, and only its creator can delete the payment', async () => {
  const loanId = await approved(80)
  const { data: paymentId } = await order([loanId])
  approval.reject(company, orders.get(company, paymentId), '账户不对')
  // Rejection releases the parts that the order had reserved, so the full 80 is open again.
  expect(await owed(loanId)).toBe(80)
  // Ownership is checked before the status of the order, so another user gets this message even
  // though a rejected order may be deleted.
  expect((await finance('/api/fs/cancelPaymentApprove', { paymentId })).message).toBe('仅单据创建人可操作')
  expect((await cashier('/api/fs/cancelPaymentApprove', { paymentId })).status).toBe(200)
})

test('an order can pay several documents, but none of them twice', async () => {
  const ids = [await approved(10.1), await approved(20.2)]
  // Three items with two distinct ids are refused as a whole, so both advances stay free for the
  // next order.
  expect((await order([...ids, ids[0]])).message).toBe('同一单据只能付款一次')
  const { data: paymentId } = await order(ids)
  const { data } = await cashier('/api/fs/fsonepayment', { paymentId })
  // The comparison is exact, so the total of 10.1 and 20.2 must come out as 30.3 without a binary
  // rounding remainder.
  expect(data.amount).toBe(30.3)
  expect(data.list.map(({ subAmount, wfje }: Body) => [subAmount, wfje])).toEqual([[10.1, 0], [20.2, 0]])
})

test('the analysis of payments shows each document of one order under its own purpose and party', async () => {
  const [{ relatedId }] = contracts.of(company)
  const { data: paymentId } = await order([
    await approved(30),
    await approved(500, { billType: AdvanceKind.DEPOSIT, reciverType: PARTNER, reciverId: relatedId }, finance),
  ])
  const day = now().slice(0, 10)
  const outflow = async (type: string) => {
    const span = { startTime: `${day} 00:00:00`, endTime: `${day} 23:59:59` }
    const { data } = await finance('/api/aa/fundAnalysisOuter', { ...span, type })
    return new Map<unknown, number>(data.pageInfo.list.map((row: Body) => [row.rowId, row.amount]))
  }
  // Read before the approval, because other payments of the same day fall into the same rows. Only
  // the increase belongs to this order.
  const [purposes, parties] = [await outflow('1'), await outflow('5')]
  agree(paymentId)
  // A row that did not exist before counts as 0. For example, a row that goes from nothing to 30
  // yields 30.
  const more = (after: Map<unknown, number>, before: Map<unknown, number>, id: unknown) =>
    sum([after.get(id), -(before.get(id) ?? 0)], (one) => one)
  const [byPurpose, byParty] = [await outflow('1'), await outflow('5')]
  expect(['员工借款', '押金'].map((name) => more(byPurpose, purposes, name))).toEqual([30, 500])
  // The employee's 30 appears under row -1, while the 500 appears under the partner's own id.
  expect([-1, relatedId].map((id) => more(byParty, parties, id))).toEqual([30, 500])
})

test('an advance that returns a receipt is written off when it is paid, and cancelling it releases the receipt', async () => {
  const party = { reciverType: EMPLOYEE, relatedId: finance.user.id }
  const money = { ...party, bankId, receivAmount: 500, skType: ReceiptKind.DEPOSIT }
  const { data: receivId } = await cashier('/api/fs/insertFsReceiptsAllAndDetail', money)
  const open = async () =>
    (await cashier('/api/fs/selectFsReceiptsAllhx', { skrType: EMPLOYEE, skrId: finance.user.id })).data
      .find((row: Body) => row.receivId === receivId)?.notWriteOff
  const receiptsDetailList = [{ receivId, writeoffAmount: 500 }]
  const loanId = await approved(600, { billType: AdvanceKind.DEPOSIT, receiptsDetailList }, finance)
  // The receipt is reserved as soon as the advance is submitted, so it is no longer offered for
  // write-off even before any payment.
  expect(await open()).toBeUndefined()

  const { data: paymentId } = await order([loanId])
  agree(paymentId)
  // The payment writes off the 500 of the receipt against the advance of 600, which leaves 100.
  expect(await read(loanId)).toMatchObject({ status: 7, nwoAmount: 100 })
  const { data } = await finance('/api/es/getEsLoanOfWriteOff', { loanId })
  expect(data).toMatchObject({ writeOffAmount: 500, writeOffList: [{ billId: receivId, billCategory: '收款单' }] })

  takeBack(paymentId)
  // Cancelling the payment makes the advance unpaid again, which it must be before it can be
  // cancelled itself. Cancelling the advance then frees the receipt.
  expect((await read(loanId)).status).toBe(4)
  await finance('/api/es/cancelLoanAll', { loanId })
  expect(await open()).toBe(500)
})

test('the payment of a repaid advance cannot be cancelled', async () => {
  const loanId = await approved(300)
  const { data: paymentId } = await order([loanId])
  agree(paymentId)
  await cashier('/api/fs/insertFsReceiptsAllAndDetail', {
    reciverType: EMPLOYEE, relatedId: clerk.user.id, bankId, receivAmount: 300, skType: FROM_STAFF,
    list: [{ isRecaiv: OF_ADVANCE, loanId, writeoffAmount: 300 }],
  })
  expect((await read(loanId)).status).toBe(6)
  // The repayment of 300 rests on the payment, so the payment has to stay as long as the repayment
  // is booked.
  expect(() => takeBack(paymentId)).toThrow('已核销，不能取消付款')
})

test('a prepayment settles its part of the payment plan until it is cancelled', async () => {
  // Looks for a payment term of a running purchase contract of which nothing is settled yet. The
  // term must be larger than 100, since the test first takes 100 and then expects the whole to be
  // refused.
  const { sellsOrderId: sellOrderId, relatedId: reciverId, settlementId, amount: whole } = contracts.of(company)
    .filter(({ docType, status }) => docType === PURCHASES && status === RUNNING)
    .flatMap(({ sellsOrderId, relatedId, sevo }) => sevo.map((term) => ({ ...term, sellsOrderId, relatedId })))
    .find((term) => !takenAmount(company, term.settlementId, 'settle'))!
  const ask = (amount: number, part: number, fields: Body = {}) => approved(amount, {
    billType: PREPAYMENT, reciverType: PARTNER, reciverId, sellOrderId, settlementVO: [{ settlementId, amount: part }], ...fields,
  }, finance)
  await expect(ask(100, 100, { reciverType: EMPLOYEE, reciverId: clerk.user.id })).rejects.toThrow('不是该合同的供应商')
  // The parts must add up to the advance exactly; one cent too little is refused.
  await expect(ask(100, 99.99)).rejects.toThrow('结算单明细金额不等于付款计划金额')
  const loanId = await ask(100, 100)
  // With 100 already reserved, whole minus 100 is left, so a request for the whole amount fails.
  await expect(ask(whole, whole)).rejects.toThrow('只剩')
  expect((await read(loanId)).settlementVO).toMatchObject([{ amount: 100, yjAmount: 0, shallBeAmount: whole, note: 'true' }])
  await finance('/api/es/cancelLoanAll', { loanId })
  expect(takenAmount(company, settlementId, 'settle')).toBe(0)

  // Money that the supplier gives back can be settled again. After that, its receipt cannot be cancelled.
  const paid = await ask(whole, whole)
  agree((await order([paid])).data)
  const { data: receivId } = await cashier('/api/fs/insertFsReceiptsAllAndDetail', {
    reciverType: PARTNER, relatedId: reciverId, bankId, receivAmount: 60, skType: FROM_STAFF,
    list: [{ isRecaiv: OF_ADVANCE, loanId: paid, writeoffAmount: 60 }],
  })
  // The 60 given back reopens that much of the term, and the next advance takes exactly this part.
  expect(takenAmount(company, settlementId, 'settle')).toBe(cents(whole - 60))
  const again = await ask(60, 60)
  const cancel = () => finance('/api/fs/cancelFsReceiptsAll', { receivId })
  // Cancelling the receipt would need the 60 again, but the second advance holds it. Once that
  // advance is cancelled, the receipt can go and the term is fully settled again.
  expect((await cancel()).message).toContain('只剩')
  await finance('/api/es/cancelLoanAll', { loanId: again })
  expect((await cancel()).status).toBe(200)
  expect(takenAmount(company, settlementId, 'settle')).toBe(whole)
})
