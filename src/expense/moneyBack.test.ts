import { beforeEach, expect, test } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { claimFault } from './contractSettlement'
import type { ExpenseReport } from './records'
import { blankRefund, refundFault, refundOf, refundOnWire, type RefundDraft } from './refundForm'

beforeEach(() => setActivePinia(createPinia()))

test.each([
  ['covered to the cent', 0.3, [0.1, 0.2], 0, undefined],
  ['covered with what was paid ahead', 0.3, [0.1], 0.2, undefined],
  ['beyond the open terms', 0.31, [0.1, 0.2], 0, '报销金额超出可结金额！'],
  ['beyond both', 0.31, [0.1], 0.2, '报销金额超出！'],
  ['beyond what was paid ahead', 0.3, [], 0.2, '报销金额超出可核销金额！'],
  ['nothing open', 0.3, [], 0, '请将预付款付款后再新建支出报销单！'],
])('a claim on a contract: %s', (_case, amount, open, prepaid, fault) => {
  expect(claimFault(amount, open.map((wjamount) => ({ wjamount })), prepaid)).toBe(fault)
})

const settled = {
  erId: 7, erType: 7, erSubject: '轴承', sellOrderId: 12, payeeType: 2, payeeId: 9,
  esDetails: { list: [{ recordId: 1, amount: 0.1, projectid: 4 }, { recordId: 2, amount: 0.2, projectId: 5 }] },
  settlements: [{ settlementId: 1, amount: 0.3 }, { settlementId: 2, amount: 0 }],
} as unknown as ExpenseReport

const refund = (change: Partial<RefundDraft> = {}): RefundDraft => ({ ...blankRefund(), ...refundOf(settled), ...change })

test('a refund sends back amounts below 0, with the lines and terms they come from', () => {
  expect(refundFault(refund())).toBe(false)
  expect(refundOnWire(refund(), [])).toMatchObject({
    referErId: 7, amount: -0.3,
    details: [{ referRecordId: 1, amount: -0.1, projectid: 4 }, { referRecordId: 2, amount: -0.2, projectid: 5 }],
    settlements: [{ settlementId: 1, amount: -0.3 }],
  })
})

test.each([
  ['no line', { details: [] }, '退款记录不能为空！'],
  ['a line of 0', { details: [{ amount: 0 }] }, '退款金额必须大于0'],
  ['other terms than lines', { terms: [] }, '结算单明细金额不等于付款计划金额'],
  ['all terms for a part', { details: [{ amount: 0.2 }] }, '结算单明细金额不等于付款计划金额'],
])('a refund is not sent with %s', (_case, change, fault) => {
  expect(refundFault(refund(change as unknown as Partial<RefundDraft>))).toBe(fault)
})

test('what was paid ahead comes back without terms', () => {
  const source = { ...settled, settlements: [{ settlementId: 1, amount: 0.1 }] } as ExpenseReport
  const [first, second] = refundOf(source).details!
  expect(refundFault(refund(refundOf(source)))).toBe(false)
  expect(refundFault(refund({ source, details: [second], terms: [] }))).toBe(false)
  expect(refundFault(refund({ source, details: [first, second], terms: [] }))).toBeTruthy()
})
