/*
 * Tests expense reports through the requests of the app, signed in as several demo users: saving,
 * deciding, settling contracts, refunds, write-offs, invoices and access. Most tests save a
 * report, let the approvers decide it with a shared helper, and read the result back. The tests
 * work on the same demo company and nothing here resets it, so they mostly measure a value first
 * and compare the change instead of expecting fixed totals. Where a request would not lead to the
 * needed state, a test changes the stored objects directly.
 */
import { beforeAll, expect, test } from 'vitest'
import { EMPLOYEE, PARTNER } from '../../src/components/pick/records'
import { OTHER, PURCHASE, REIMBURSEMENT, ReportStatus, type ExpenseReport, type OpenTerm } from '../../src/expense/records'
import { SPECIAL } from '../../src/kits/incoming/records'
import type { SpendingLine } from '../../src/kits/spending/records'
import { LOAN, PAID } from '../../src/payments/records'
import { app } from '../app'
import { entries, now, period, sum, takenAmount, type Body } from '../core'
import { companyOf, employee, membership } from '../core/people'
import { loans } from '../payments/loans'
import { contracts, PURCHASES, RUNNING } from '../sales'
import { signIn } from '../testing'
import { reports } from './records'

/**
 * Derived from signIn: a function that sends a request as one user and also carries that user.
 */
type Ask = Awaited<ReturnType<typeof signIn>>
let seller: Ask
let buyer: Ask
let finance: Ask
let boss: Ask
let type: number

// Promise.all keeps the order of the phone numbers, so the position in the list decides who
// becomes seller, buyer, finance and boss.
beforeAll(async () => {
  ;[seller, buyer, finance, boss] = await Promise.all(['13800000003', '13800000004', '13800000002', '13800000001'].map(signIn))
  // The first expense type in the list serves for all claims; its meaning does not matter to the
  // tests.
  type = (await seller('/api/sys/selectECType', {})).data.list[0].typeId
})

/**
 * Reads as finance by default. Tests pass another user where the answer depends on who asks.
 */
const read = async (erId: unknown, ask = finance): Promise<ExpenseReport> => (await ask('/api/es/ErOnlyOne', { erId })).data

/**
 * Plays the approval with two approvers who take turns, up to four steps. If a report waits for
 * someone else, it stays undecided, and the status in the returned report makes the test fail.
 */
async function decide(erId: number, status: 1 | 2) {
  for (const ask of [boss, finance, boss, finance]) {
    // Read again before every turn, because each decision can move the report to the next approver
    // with a new wfvtId.
    const { verifierUser } = await read(erId, ask)
    if (verifierUser?.userId === ask.user.id) {
      await ask('/api/sys/modifyStatus', { wfvtId: verifierUser.wfvtId, status, backMessage: '测试' })
    }
  }
  return read(erId)
}

/**
 * A function and not a constant, because seller and type are only set once beforeAll has run.
 * Fields passed in override the defaults; passing erId changes an existing report.
 */
const claim = (fields: Body = {}) => ({
  erType: REIMBURSEMENT, status: 2, erSubject: '测试报销', payeeType: EMPLOYEE, payeeId: seller.user.id,
  details: [{ expensesType: type, amount: 80 }], ...fields,
})

test('a report keeps its records through rejection and approval, and releases them when it is cancelled', async () => {
  const recordId = (await seller('/api/es/addExpenditureRecord', { amount: 20.5, expensesType: type })).data
  const record = async () => (await seller('/api/es/ExpenditureRecordOne', { recordId })).data
  // One line comes from a saved record and one is typed in directly, so both kinds go through the
  // same report.
  const details = [await record(), { expensesType: type, amount: 100.1 }]
  const { data: erId } = await seller('/api/es/saveEr', claim({ details, relatedBankAccount: '6222 0000' }))
  expect(await record()).toMatchObject({ erId, zt: '报销中' })
  // The report was sent with a different bank account, yet it has to show the one stored for the
  // employee.
  const { bankAccount } = employee(companyOf(seller.user.orgId)!, seller.user.id)!
  expect(await read(erId)).toMatchObject({ relatedBankAccount: bankAccount })
  // The record is still attached to the first report, so a second one must not take it.
  expect((await seller('/api/es/saveEr', claim({ details }))).message).toContain('已在其他单据上')
  // The total of 9 - 5 = 4 is positive, so this shows that each line is checked and not just the
  // sum.
  const mixed = [{ expensesType: type, amount: 9 }, { expensesType: type, amount: -5 }]
  expect((await seller('/api/es/saveEr', claim({ details: mixed }))).message).toBe('金额必须大于0')

  // 20.5 + 100.1 = 120.6, without a binary remainder.
  expect(await decide(erId, 2)).toMatchObject({ status: 4, amount: 120.6 })
  // A rejection makes the record claimable again but keeps its link to the report, which can be
  // corrected and sent again.
  expect(await record()).toMatchObject({ erId, zt: '待报销' })
  const refused = await read(erId, seller)
  // Sends the rejected report back with its first line only. The amount falls to 20.5, and the
  // number of the report has to stay the same.
  await seller('/api/es/saveEr', { ...refused, details: refused.esDetails.list.slice(0, 1), status: 2 })
  expect(await decide(erId, 1)).toMatchObject({ status: 5, amount: 20.5, erNo: refused.erNo })

  // An approved report can no longer be deleted, only cancelled, and the seller's attempt must
  // fail before finance cancels it.
  expect((await seller('/api/es/delEr', { erId })).status).toBe(500)
  expect((await finance('/api/es/cancelEr', { erId })).status).toBe(200)
  // The cancelled report still shows its line as a history, while the record itself loses its link
  // and is free for another report.
  expect(await read(erId)).toMatchObject({ status: 8, esDetails: { list: [{ amount: 20.5 }] } })
  expect(await record()).toMatchObject({ zt: '待报销' })
  expect((await record()).erId).toBeUndefined()
})

test('the home screen counts the reimbursements of a user, but not the wages that the user has entered', async () => {
  const own = async () => {
    const { currentErAmount, notPaidAmount } = (await finance('/api/index/getErBoard', { period: period() })).data
    return [currentErAmount, notPaidAmount]
  }
  const [claimed, open] = await own()
  // Type 8 has to come first: it must leave both figures as they were, and only then does type 6
  // add 80 to each. In the other order the figures from the start would no longer fit.
  for (const erType of [8, 6]) {
    // The payee sent is the seller, while the figures read are those of the finance user who
    // enters the report.
    const { data: erId } = await finance('/api/es/saveEr', claim({ erType, userId: finance.user.id }))
    expect((await decide(erId, 1)).status).toBe(5)
    expect(await own()).toEqual(erType === 8 ? [claimed, open] : [sum([claimed, 80], Number), sum([open, 80], Number)])
  }
})

/**
 * Reads the contract with a plain GET that carries the token in the query and the organisation in
 * a header, instead of going through the signed-in helper.
 */
const contractOf = async ({ sellsOrderId }: OpenTerm) => {
  const { token, orgId } = buyer.user
  const path = `/api/om/sellsorderdetail?soId=${sellsOrderId}&docType=2&settlement=2&token=${token}`
  return (await (await app.request(path, { headers: { orgId: String(orgId) } })).json()).data
}
/**
 * Only the fields that the tests use. The open part of a line is amount minus settlementAmount.
 */
interface ContractLine {
  detailId: number
  amount: number
  settlementAmount: number
}
/**
 * The tests search and count in this list, so they rely on getting all open terms and not just a
 * first page.
 */
const openTerms = async (): Promise<OpenTerm[]> =>
  (await buyer('/api/es/getUnReceivableList', { page: 0, rows: 0 })).data.pageInfo.list
/** Two open terms of one contract. */
async function twoTerms() {
  const rows = await openTerms()
  // Finds the first row whose contract already occurred further up. For contracts A, B, A this is
  // the third row, and the line below then finds the first row of A.
  const second = rows.find((row, index) => rows.findIndex(({ sellsOrderId }) => sellsOrderId === row.sellsOrderId) < index)!
  return [rows.find(({ sellsOrderId }) => sellsOrderId === second.sellsOrderId)!, second]
}

test('a contract cannot be settled twice, and the settled terms have to add up to the settled lines', async () => {
  const [first, second] = await twoTerms()
  const { devo, typeId: expensesType } = await contractOf(first)
  // More than 1000 has to be open, because the settlement below takes 1000 from this line.
  const open = devo.find((one: ContractLine) => one.amount - one.settlementAmount > 1000)
  const line = { detailId: open.detailId, expensesType }
  // Builds a settlement with one line and any split over terms, so that the two sums can be made
  // to differ on purpose.
  const settlement = (terms: [OpenTerm, number][], amount = 1000) => ({
    erType: PURCHASE, status: 2, erSubject: '测试结算', sellOrderId: first.sellsOrderId, details: [{ ...line, amount }],
    settlements: terms.map(([{ settlementId }, part]) => ({ settlementId, amount: part })),
  })
  const send = (body: Body) => buyer('/api/es/saveEr', body)
  // 600 + 399.99 = 999.99, one cent less than the line of 1000.
  expect((await send(settlement([[first, 600], [second, 399.99]]))).message).toBe('结算单明细金额不等于付款计划金额')
  // Line and term agree here, so the sums match and the only thing exceeded is what is still open.
  expect((await send(settlement([[first, first.amount + 1]], first.amount + 1))).message).toContain('可用')

  const { data: erId } = await send(settlement([[first, 600], [second, 400]]))
  const due = async () => (await openTerms()).find(({ settlementId }) => settlementId === first.settlementId)!.amount
  // The open amount falls on submission, before any approval. Otherwise two reports could claim
  // the same term at once.
  expect(await due()).toBe(sum([first.amount, -600], (part) => part))
  await decide(erId, 2)
  // The rejection gives the 600 back in full.
  expect(await due()).toBe(first.amount)
  // The settlements also list terms that the report does not use; a note of 'true' marks its own.
  // They survive the rejection, so the buyer can correct them.
  const own = (await read(erId, buyer)).settlements.filter(({ note }) => note === 'true')
  expect(own.map(({ settlementId, amount }) => [settlementId, amount])).toEqual([
    [first.settlementId, 600], [second.settlementId, 400],
  ])

  // Changes the same report by its id and moves the whole 1000 to the second term.
  await send({ ...settlement([[second, 1000]]), erId })
  const ring = async () => (await buyer('/api/om/getSellsordercircle', { sellsOrderId: first.sellsOrderId })).data.yjs
  // Measured after submission and before the decision, so the rise below comes from the approval
  // alone.
  const before = await ring()
  expect(await decide(erId, 1)).toMatchObject({ status: 5, payeeType: PARTNER })
  expect(await ring()).toBe(sum([before, 1000], (part) => part))
  const { devo: now } = await contractOf(first)
  // The line was read before the first submission, so a rise of exactly 1000 also shows that the
  // rejected attempt left nothing behind.
  expect(now.find((one: ContractLine) => one.detailId === open.detailId).settlementAmount).toBe(open.settlementAmount + 1000)
})

test('a refund cannot exceed the paid amount, and makes the terms available again', async () => {
  const company = companyOf(seller.user.orgId)!
  // Needs a paid settlement above 3000, so that a refund of 1000 leaves a part over, and a
  // contract that is still running.
  const paid = reports.of(company).find(({ status, settlements, sellOrderId }) =>
    status === ReportStatus.PAID && settlements[0]?.amount > 3000 && contracts.get(company, sellOrderId).status === RUNNING)!
  const { esDetails, settlements: [term] } = await read(paid.erId)
  const [{ recordId }] = esDetails.list
  // Returns what is already taken from the term, so a refund makes this number smaller.
  const left = () => takenAmount(company, term.settlementId, 'settle')
  const before = left()
  const send = (amount: number) => buyer('/api/es/submitErReFund', {
    referErId: paid.erId, details: [{ referRecordId: recordId, amount }], settlements: [{ ...term, amount }], amount,
  })
  // Refunds are negative. This one is larger than the settled amount by 1.
  expect((await send(-term.amount - 1)).message).toContain('可用')
  const { data: erId } = await send(-1000)
  // A submitted refund does not free the term yet; that takes the approval.
  expect(left()).toBe(before)
  // The waiting refund counts against the limit. With a term of 5000 this sends -4001, which makes
  // 5001 together with the 1000 in approval.
  expect((await send(1000 - term.amount + -1)).message).toContain('可用')
  expect(await decide(erId, 1)).toMatchObject({ status: 5, amount: -1000 })
  expect(left()).toBe(sum([before, -1000], (amount) => amount))
  // Refunds do not appear in the list of purchase settlements, even if searched for by their
  // subject.
  expect((await buyer('/api/es/Er', { erType: PURCHASE, keyword: '退款' })).data.dataList.list).toEqual([])
})

test('a batch settles one term for each time that a contract is listed', async () => {
  const [{ sellsOrderId }] = await twoTerms()
  const left = async () => (await openTerms()).filter((row) => row.sellsOrderId === sellsOrderId).length
  const before = await left()
  // The second entry has to find the next term, since the first one is already covered by the
  // report just submitted.
  expect((await buyer('/api/es/batchReceivable', { sellsOrderIds: [sellsOrderId, sellsOrderId] })).status).toBe(200)
  expect(await left()).toBe(before - 2)
  // Nine entries are more than the contract has terms left, so the batch fails part of the way.
  // The message begins with the number of the contract.
  expect((await buyer('/api/es/batchReceivable', { sellsOrderIds: Array(9).fill(sellsOrderId) })).message)
    .toMatch(/^CGDD\d+：没有待结算/)
  // The count is the same as before the failed batch, so none of its reports may remain.
  expect(await left()).toBe(before - 2)
})

test('contracts that settle automatically, or are covered by settlements in approval, are not offered', async () => {
  const company = companyOf(buyer.user.orgId)!
  // Looks for a contract with several terms of which none is automatic and none is taken, so that
  // only the steps below decide whether it is offered.
  const { sellsOrderId, sevo } = contracts.of(company).find(({ docType, status, sevo: plan }) =>
    docType === PURCHASES && status === RUNNING && plan.length > 1 &&
    plan.every((term) => term.autoSettlement !== 1 && !takenAmount(company, term.settlementId, 'settle')))!
  const offered = async () =>
    (await buyer('/api/om/sellsorder', { docType: PURCHASES, status: 3, isHaveAmount: 2 })).data.list
      .some((row: OpenTerm) => row.sellsOrderId === sellsOrderId)
  const plan = contracts.get(company, sellsOrderId).sevo
  // Changes the stored plan itself, which the server reads as well. The loop further down sets it
  // back, or the batch would find no term to settle.
  for (const term of plan) term.autoSettlement = 1
  expect(await offered()).toBe(false)
  for (const term of plan) term.autoSettlement = 0
  // Lists the contract once per term, so that the reports in approval cover the whole plan.
  await buyer('/api/es/batchReceivable', { sellsOrderIds: sevo.map(() => sellsOrderId) })
  expect(await offered()).toBe(false)
  // Deleting a single report is enough, because one free term makes the contract available again.
  await buyer('/api/es/delEr', { erId: reports.of(company).find(({ sellOrderId }) => sellOrderId === sellsOrderId)!.erId })
  expect(await offered()).toBe(true)
})

test('an advance can be written off up to the open amount of both sides, and is open again after a rejection', async () => {
  const company = companyOf(seller.user.orgId)!
  const payee = { skrType: EMPLOYEE, skrId: seller.user.id, subId: '' }
  const left = async () => (await seller('/api/es/ExpenditureRecordLeftMoney', payee)).data
  const before = await left()
  const { data: { loanId } } = await seller('/api/es/createLoanAll', {
    billType: LOAN, subject: '备用金', amount: 100, reciverType: EMPLOYEE, reciverId: seller.user.id, repaymentTime: now(),
    status: 1,
  })
  const loan = loans.get(company, loanId)
  // Sets the loan to paid directly, skipping approval and payment, as this test is only about
  // writing it off.
  loan.status = PAID
  const { data: erId } = await seller('/api/es/saveEr', claim())
  const writeOff = (bchxje: number) => seller('/api/es/hxjk', { erId, loanlist: [{ loanId, bchxje }] })
  // The loan has 100 open but the report only 80, so the smaller side sets the limit.
  expect((await writeOff(80.01)).message).toContain('可用')
  expect((await writeOff(30)).status).toBe(200)
  // 100 - 30 leaves 70 on the advance and 80 - 30 leaves 50 to pay out on the report.
  expect([await left(), (await seller('/api/es/getPaymentAmount', { erId })).data]).toEqual([before + 70, 50])
  expect((await seller('/api/es/getErOfWriteOff', { erId })).data).toMatchObject({
    writeOffAmount: 30, writeOffList: [{ billNo: loan.loanNo }],
  })
  await decide(erId, 2)
  // The rejection returns the 30, so the whole advance of 100 is open again.
  expect(await left()).toBe(before + 100)

  await seller('/api/es/saveEr', claim({ erId }))
  await writeOff(80)
  // The write-off covers all of the 80, so nothing is left to pay and the approval ends in 7
  // instead of 5.
  expect((await decide(erId, 1)).status).toBe(7)
})

test('a report in approval can be deleted before the first decision', async () => {
  const { data: erId } = await seller('/api/es/saveEr', claim())
  expect((await seller('/api/es/delEr', { erId })).status).toBe(200)
  // Only checks that reading fails, whatever the exact status is.
  expect((await seller('/api/es/ErOnlyOne', { erId })).status).not.toBe(200)
})

test('reading, changing and cancelling reports of others needs a permission', async () => {
  const { data: erId } = await finance('/api/es/saveEr', claim({ erType: OTHER, payeeId: finance.user.id }))
  // Both id fields are sent because the refund request names the report referErId.
  for (const path of ['ErOnlyOne', 'getErOfPayment', 'getErOfWriteOff', 'receive', 'submitErReFund']) {
    expect((await seller(`/api/es/${path}`, { erId, referErId: erId })).message).toBe('您无此权限')
  }
  expect((await seller('/api/es/Er', { erType: 0 })).message).toBe('您无此权限')
  // The id belongs to the finance user's report, so the creator rule applies here and not the
  // permission for the type.
  expect((await seller('/api/es/saveEr', claim({ erId }))).message).toBe('仅单据创建人可操作')
  expect((await seller('/api/es/saveEr', claim({ erType: OTHER }))).message).toBe('您无此权限')
  // Approves the report first, so that the refusal below comes from the missing permission and not
  // from its status.
  await decide(erId, 1)
  expect((await seller('/api/es/cancelEr', { erId })).message).toBe('您无此权限')
  // For reimbursements the purchase permission is enough, too, since the detail page checks that one.
  const { data: claimed } = await seller('/api/es/saveEr', claim())
  await decide(claimed, 1)
  expect((await buyer('/api/es/cancelEr', { erId: claimed })).message).toBe('取消成功！')
  // The report is already cancelled by now. The batch puts the document number before the reason,
  // so the user can tell which one failed.
  expect((await buyer('/api/es/batchCancelEr', { erList: [claimed] })).message).toMatch(/^ZCBXD\d+：只能取消/)
})

test('the invoice of a line is sent with the report, and not booked again if it comes back unchanged', async () => {
  const jxfp = { invoiceType: SPECIAL, invoceNumber: '2435', invoiceCode: '012', invoiceMoney: 80, rate: 0.13, tax: '9.20' }
  const { data: erId } = await seller('/api/es/saveEr', claim({ status: 1, details: [{ expensesType: type, amount: 80, jxfp }] }))
  // Takes the lines out of the answer, since they are read as esDetails.list but sent back as
  // details.
  const { esDetails: { list: details }, ...report } = await read(erId, seller)
  const [line]: SpendingLine[] = details
  expect(line).toMatchObject({ jxfp })
  // Counts bookings instead of comparing the invoice, because a repeated booking would not show in
  // the report.
  const booked = () => entries(companyOf(seller.user.orgId)!, 'invoiceIn').length
  const before = booked()
  // The app sends amounts as numbers.
  const unchanged = { ...line, jxfp: { ...line.jxfp, tax: 9.2 } }
  expect(await seller('/api/es/saveEr', { ...report, details: [unchanged] })).toMatchObject({ status: 200 })
  expect(booked()).toBe(before)
  await seller('/api/es/saveEr', { ...report, details: [{ ...line, jxfp: { ...jxfp, tax: '9.00' } }] })
  // A real change, from 9.20 to 9.00, adds two entries and not one.
  expect(booked()).toBe(before + 2)
})

test('reimbursements and loans are only visible to the employee, the superior, the approvers and the cashier', async () => {
  const [colleague, superior, cashier] = await Promise.all(['13800000005', '13800000008', '13800000007'].map(signIn))
  const company = companyOf(seller.user.orgId)!
  const jxfp = { invoiceType: SPECIAL, invoceNumber: '2434', invoiceCode: '012', invoiceMoney: 80, rate: 0, tax: '0.00' }
  const details = [{ expensesType: type, amount: 80, jxfp }]
  const { data: erId } = await seller('/api/es/saveEr', claim({ status: 1, details }))
  // The invoice gets its id when the draft is saved; the id is needed to test access to the
  // invoice itself.
  const [{ invoiceId }] = (await read(erId, seller)).esDetails.list
  const { data } = await seller('/api/es/createLoanAll', {
    billType: LOAN, status: 1, subject: '借款', amount: 90, reciverType: EMPLOYEE, reciverId: seller.user.id,
  })
  // Tries five ways to the same data: the invoice, the list of reports, the single report, the
  // list of loans and the single loan. They have to agree, as one open path would show what the
  // others hide.
  async function sees(ask: Ask) {
    const [invoice, list, one, loanList, loan] = await Promise.all([
      ask('/api/tm/getIincome', { invoiceId }),
      ask('/api/es/Er', { erType: REIMBURSEMENT, rows: 0 }), ask('/api/es/ErOnlyOne', { erId }),
      ask('/api/es/selectLoanAll', { billType: 1, rows: 0 }), ask('/api/es/selectLoanAll', { loanId: data.loanId }),
    ])
    return [
      invoice.status === 200, list.data.dataList.list.some((row: Body) => row.erId === erId), one.status === 200,
      loanList.data.list.some((row: Body) => row.loanId === data.loanId), loan.status === 200,
    ]
  }
  const all = (seen: boolean) => Array(5).fill(seen)
  // The superior sees nothing at first, because the seller's membership does not name that user as
  // leader yet.
  expect(await Promise.all([seller, colleague, superior, cashier].map(sees))).toEqual([true, false, false, true].map(all))
  // This is the stored membership, so setting leaderId below takes effect on the next request.
  const led = membership(company, seller.user.id)!
  // Taking the name of the superior gives no access.
  await colleague('/api/sys/cguser', { id: colleague.user.id, realName: employee(company, led.leaderId)!.realName })
  expect(await sees(colleague)).toEqual(all(false))
  led.leaderId = superior.user.id
  // Access follows the id in leaderId, and it covers reports and loans that were created before
  // the change.
  expect(await sees(superior)).toEqual(all(true))
})
