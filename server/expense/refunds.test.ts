/*
 * Tests the limits on refunds through the same requests that the forms send, signed in as one
 * user. Each test saves a report, approves it, pays it and then refunds it, because a refund can
 * take no more than what was paid. Approval is called directly on the `approval` objects instead
 * of through a request. The tests share one company and its data, so those on contracts first look
 * for one that nothing has settled yet.
 */
import { beforeAll, expect, test } from 'vitest'
import { EMPLOYEE, PARTNER } from '../../src/components/pick/records'
import { PURCHASE, REIMBURSEMENT } from '../../src/expense/records'
import { ADVANCE, PREPAYMENT, REPORT, type PayableKind } from '../../src/payments/records'
import { takenAmount, type Body, type Company } from '../core'
import { companyOf } from '../core/people'
import { approval as loanApproval, loans } from '../payments/loans'
import { approval as paymentApproval, orders } from '../payments/orders'
import { contracts, PURCHASES, RUNNING, WAITING } from '../sales'
import { signIn } from '../testing'
import { reports } from './records'
import { approval } from './reports'

type Ask = Awaited<ReturnType<typeof signIn>>
let boss: Ask
let company: Company
let expensesType: number

beforeAll(async () => {
  boss = await signIn('13800000001')
  company = companyOf(boss.user.orgId)!
  expensesType = (await boss('/api/sys/selectECType')).data.list[0].typeId
})

/**
 * A refused request does not throw but answers with a message and no id, so this turns it into an
 * error at the step that failed. Steps that are expected to be refused call `boss` directly.
 */
async function agreed(path: string, body: Body) {
  const { data: erId, message } = await boss(path, body)
  if (!erId) throw new Error(message)
  approval.agree(company, reports.get(company, erId))
  return erId as number
}

/**
 * No amount is sent, only the document to pay. The payment must be approved as well before the
 * tests go on to refund.
 */
async function pay(billCategory: PayableKind, billId: number) {
  const { bankId } = (await boss('/api/sys/selectSBS')).data.list[0]
  const { data } = await boss('/api/fs/createPaymentByObligations', { bankId, paymentObjects: [{ billCategory, billId }] })
  paymentApproval.agree(company, orders.get(company, data))
}

const linesOf = async (erId: number): Promise<Body[]> => (await boss('/api/es/ErOnlyOne', { erId })).data.esDetails.list
/**
 * Returns the path and body as a tuple, to be spread into `agreed` when the refund should pass or
 * into `boss` when it should be refused.
 */
const refund = (referErId: number, { recordId }: Body, amount: number, settlements: Body[] = []) =>
  ['/api/es/submitErReFund', { referErId, details: [{ referRecordId: recordId, amount }], settlements }] as const

test('a record cannot be refunded beyond its amount', async () => {
  const details = [60, 140].map((amount) => ({ expensesType, amount }))
  const claim = { erType: REIMBURSEMENT, status: 2, erSubject: '报销', payeeType: EMPLOYEE, payeeId: boss.user.id, details }
  const erId = await agreed('/api/es/saveEr', claim)
  await pay(REPORT, erId)
  const [first, second] = await linesOf(erId)
  await agreed(...refund(erId, first, 60))
  // The report was paid with 200, so another 60 would still fit its total (120). Only the limit of
  // the record, used up by the first refund, can refuse this one.
  expect((await boss(...refund(erId, first, 60))).message).toContain('只剩0.00元可用')
  await agreed(...refund(erId, second, 140))
})

/** A purchase contract without any settlement, and its first term. */
function untouched() {
  // Looks at the terms and the detail lines, since a settlement can take from either.
  const contract = contracts.of(company).find(({ docType, status, sevo, devo }) =>
    docType === PURCHASES && status === RUNNING &&
    [...sevo.map((term) => term.settlementId), ...devo.map((line) => line.detailId)]
      .every((id) => !takenAmount(company, id, 'settle')))!
  return { contract, term: contract.sevo[0] }
}

/**
 * The terms carry only what no prepayment covers: 100 with 70 written off puts 30 on the term. If
 * the prepayment covers everything, no term is sent.
 */
const settlement = ({ contract, term }: ReturnType<typeof untouched>, amount: number, writeOffAmount = 0) => ({
  erType: PURCHASE, status: 2, erSubject: '结算', sellOrderId: contract.sellsOrderId, writeOffAmount,
  details: [{ detailId: contract.devo[0].detailId, expensesType, amount }],
  settlements: amount > writeOffAmount ? [{ settlementId: term.settlementId, amount: amount - writeOffAmount }] : [],
})

test('a refund without terms is limited to the part that a prepayment has covered', async () => {
  const of = untouched()
  const { contract: { sellsOrderId: sellOrderId, relatedId: reciverId }, term: { settlementId } } = of
  const settled = () => takenAmount(company, settlementId, 'settle')
  const { loanId } = (await boss('/api/es/createLoanAll', {
    billType: PREPAYMENT, status: 2, subject: '预付款', amount: 70, reciverType: PARTNER, reciverId, sellOrderId,
    settlementVO: [{ settlementId, amount: 70 }],
  })).data
  loanApproval.agree(company, loans.get(company, loanId))
  await pay(ADVANCE, loanId)
  const erId = await agreed('/api/es/saveEr', settlement(of, 100, 70))
  await pay(REPORT, erId)
  const [line] = await linesOf(erId)
  // Without terms, at most the 70 from the prepayment can be refunded, so 71 is refused although
  // 100 was paid.
  expect((await boss(...refund(erId, line, 71))).message).toBe('结算单明细金额不等于付款计划金额')
  const refundId = await agreed(...refund(erId, line, 50))
  // The refunded amount can be settled again, until the refund is cancelled.
  expect(settled()).toBe(50)
  await boss('/api/es/cancelEr', { erId: refundId })
  expect(settled()).toBe(100)
  await agreed(...refund(erId, line, 50))
  // This would bring the refunds without terms to 100, above 70.
  expect((await boss(...refund(erId, line, 50))).message).toBe('结算单明细金额不等于付款计划金额')
  // Now 30 goes to the term and 20 to the prepayment: 100 refunded in all, 30 of it on terms,
  // leaves exactly the 70 allowed. It also shows that the refused attempt kept nothing reserved,
  // or the total would exceed 100.
  await agreed(...refund(erId, line, 50, [{ settlementId, amount: 30 }]))
  expect(settled()).toBe(0)
})

test('while a contract change is pending, cancelling a refund cannot exceed the approved amounts', async () => {
  const of = untouched()
  const { contract, term } = of
  const erId = await agreed('/api/es/saveEr', settlement(of, term.amount))
  await pay(REPORT, erId)
  const [line] = await linesOf(erId)
  const refundId = await agreed(...refund(erId, line, 40, [{ settlementId: term.settlementId, amount: 40 }]))
  // Fills the 40 that the refund has freed, so the term is fully settled again. The first term
  // must be at least 40 for these steps to work.
  await agreed('/api/es/saveEr', settlement(of, 40))
  const [first, ...others] = contract.sevo
  // Raises the term in a copy, so that the stored contract changes only through the request.
  const sevo = [{ ...first, amount: first.amount + 100 }, ...others]
  await boss('/api/om/submitsellsorder', { ...contract, amount: contract.amount + 100, sevo, excessSubmit: 1 })
  expect(contract.status).toBe(WAITING)
  // Cancelling would settle the 40 once more, 40 above the approved term. The pending change would
  // leave room for 100 more, but it does not count yet.
  expect((await boss('/api/es/cancelEr', { erId: refundId })).message).toContain('超过合同中的')
  expect(takenAmount(company, term.settlementId, 'settle')).toBe(term.amount)
})
