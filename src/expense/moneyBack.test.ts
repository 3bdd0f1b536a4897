/*
 * Tests the limit for claims on a contract, and the checks, the request and the term links of
 * refunds. The refund drafts start from one settled report of 0.30, and the cases override single
 * fields of it.
 */
import { beforeEach, expect, test } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { lacking } from '@/components/document/lacking'
import { claimFault } from './contractSettlement'
import type { ExpenseReport } from './records'
import { blankRefund, refundFault, refundOf, refundOnWire, termsToLink, type RefundDraft } from './refundForm'

// Stores used outside a component need an active Pinia, and a new one for each test keeps state
// from leaking into the next.
beforeEach(() => setActivePinia(createPinia()))

// Without terms and prepayment, the claim fails before any amounts are compared. Otherwise both
// are added: 0.1 open and 0.2 prepaid cover 0.3, but not 0.31.
test.each([
  ['can use the open terms to the last cent', 0.3, [0.1, 0.2], 0, undefined],
  ['can use an open prepayment, too', 0.3, [0.1], 0.2, undefined],
  ['cannot exceed the open terms', 0.31, [0.1, 0.2], 0, '报销金额超出可结金额！'],
  ['cannot exceed terms and prepayment together', 0.31, [0.1], 0.2, '报销金额超出！'],
  ['cannot exceed the prepayment if no term is open', 0.3, [], 0.2, '报销金额超出可核销金额！'],
  ['needs an open term or prepayment', 0.3, [], 0, '请将预付款付款后再新建支出报销单！'],
])('a claim on a contract %s', (_case, amount, open, prepaid, fault) => {
  expect(claimFault(amount, open.map((wjamount) => ({ wjamount })), prepaid)).toBe(fault)
})

/**
 * The lines spell the project key differently, and the second term is 0. The request must use
 * `projectid` for both lines and omit the empty term, since `toMatchObject` also compares the
 * length of arrays.
 */
const settled = {
  erId: 7, erType: 7, erSubject: '轴承', sellOrderId: 12, payeeType: 2, payeeId: 9,
  esDetails: { list: [{ recordId: 1, amount: 0.1, projectid: 4 }, { recordId: 2, amount: 0.2, projectId: 5 }] },
  settlements: [{ settlementId: 1, amount: 0.3 }, { settlementId: 2, amount: 0 }],
} as unknown as ExpenseReport

const refund = (change: Partial<RefundDraft> = {}): RefundDraft => ({ ...blankRefund(), ...refundOf(settled), ...change })

test('a refund sends negative amounts with the ids of the refunded lines and terms', () => {
  expect(refundFault(refund())).toBe(false)
  expect(refundOnWire(refund(), [])).toMatchObject({
    referErId: 7, amount: -0.3,
    details: [{ referRecordId: 1, amount: -0.1, projectid: 4 }, { referRecordId: 2, amount: -0.2, projectid: 5 }],
    settlements: [{ settlementId: 1, amount: -0.3 }],
  })
})

test.each([
  ['no lines', { details: [] }, '退款记录不能为空！'],
  ['a zero amount', { details: [{ amount: 0 }] }, '退款金额必须大于0'],
])('a refund with %s is not sent', (_case, change, fault) => {
  expect(refundFault(refund(change as unknown as Partial<RefundDraft>))).toBe(fault)
})

test('refunds on a contract must be linked to terms to the cent, except for the prepaid amount', () => {
  const lacks = (change: Partial<RefundDraft> = {}) => lacking(termsToLink(refund(change)))
  // The lines total 0.30 and the term covers 0.30, so nothing is lacking. Without terms, the full
  // 0.30 is still to be linked.
  expect([lacks(), lacks({ terms: [] })]).toEqual([[], ['付款计划（待关联0.30）']])
  expect(lacks({ details: [{ amount: 0.2 }] as RefundDraft['details'] })).toEqual(['付款计划（多关联0.10）'])
  expect(lacks({ terms: [], source: { ...settled, sellOrderId: undefined } })).toEqual([])

  // Only 0.10 of the 0.30 was settled by terms here, so 0.20 counts as prepaid. Refunding just the
  // second line (0.20) therefore needs no term, while refunding both lines leaves 0.30 - 0.20 =
  // 0.10 to link.
  const source = { ...settled, settlements: [{ settlementId: 1, amount: 0.1 }] } as ExpenseReport
  const [first, second] = refundOf(source).details!
  expect([lacks(refundOf(source)), lacks({ source, details: [second], terms: [] })]).toEqual([[], []])
  expect(lacks({ source, details: [first, second], terms: [] })).toEqual(['付款计划（待关联0.10）'])
})
