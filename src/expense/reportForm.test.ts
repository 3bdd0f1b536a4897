/*
 * Checks the way of a report from the server into the form and back, including copies and
 * settlements of a contract. Further tests cover the matching of lines after a lost answer and the
 * move of lines to another project. They share one stored report, which `edited` turns into form
 * data.
 */
import { beforeEach, expect, test } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { undoes } from '@/components/document/conflicts'
import type { Project } from '@/components/pick/records'
import { otherExpense, purchaseByContract } from './editorKinds'
import type { ExpenseReport } from './records'
import { blankReport, editedReport, matchStoredLines, movedLines, reportOf, reportOnWire, type ReportDraft } from './reportForm'

// `blankReport` and `reportOnWire` read the session, which needs an active store.
beforeEach(() => setActivePinia(createPinia()))

/**
 * The amounts 0.1 and 0.2 add up to 0.30000000000000004 in plain floating point, so an inexact
 * total would show up in the tests.
 */
const stored = {
  erId: 7, erNo: 'ZCBXD1', erType: 1012, typeName: '保险费', status: 4, erSubject: '车险', userId: 3, suserId: 3, createrId: 5,
  createTime: '2026-12-30 09:14:00', expectedPaymentTime: '2027-01-05 00:00:00', payeeType: 2, payeeId: 9, payee: '平安保险',
  subId: '4', subName: '缺省', relatedBankId: 2, relatedBankName: '工行', relatedBankAccount: '6222', note: '续保', explanation: '',
  amount: 0.3, fjList: [{ url: 'a.pdf', attachmentId: 6 }], source: 1, bz: 'x',
  esDetails: {
    list: [
      { recordId: 1, erId: 7, invoiceId: 8, amount: 0.1, fjList: [{ url: 'b' }] },
      { recordId: 2, erId: 7, amount: 0.2, processId: 4 },
    ],
  },
  settlements: [],
} as unknown as ExpenseReport

/**
 * `reportOf` returns only part of the form for a copy; the blank report beneath it supplies the
 * rest, such as the empty number and files.
 */
const edited = (report: ExpenseReport, kind = otherExpense, copy = false): ReportDraft =>
  ({ ...blankReport({ ...kind, forMe: false }), ...reportOf(report, kind, copy) })

test('saving an unchanged report keeps all fields, including those that the form does not show', () => {
  const sent = reportOnWire(edited(stored), otherExpense, false, [])
  const { status: _status, amount: _amount, suserId: _settler, esDetails, ...rest } = stored
  // Status and amount are compared separately because they do change: 4 becomes 1 for a saved
  // draft, and the number 0.3 becomes the text 0.30.
  expect(sent).toMatchObject({ ...rest, status: 1, amount: '0.30', details: esDetails.list })
})

test('saving would undo a change of the invoice of a line', () => {
  const form = edited(stored)
  // The versions differ only in the invoice number, so this fails if `editedLine` stops covering
  // the invoice.
  const withInvoice = (invoceNumber: string) =>
    editedReport({ ...form, details: [{ ...form.details[0], jxfp: { invoceNumber } }] })
  expect(undoes(withInvoice('1'), withInvoice('1'), withInvoice('2'))).toBe(true)
})

test('a copy has no number, subject, note, files or ids of its source', () => {
  const sent = reportOnWire(edited(stored, otherExpense, true), otherExpense, true, [])
  expect(sent).toMatchObject({ erNo: '', erSubject: '', note: '', fjList: [], payeeId: 9, typeName: '保险费', status: 2 })
  expect(sent).not.toHaveProperty('erId')
  // Besides the ids, a copied line loses its invoice, work order and files.
  expect(sent.details).toEqual([{ amount: 0.1, fjList: [] }, { amount: 0.2, fjList: [] }])
})

// The request contained one new line of 0.2, stored under id 2. With 0.3 and 0.2 in the form, the
// exact match takes the id first and nothing is left for 0.3.
test.each([
  ['an unchanged line', [0.2], [2]],
  ['a corrected line', [0.3], [2]],
  ['an unchanged line after a corrected one', [0.3, 0.2], [undefined, 2]],
  ['the first of two equal lines', [0.2, 0.2], [2, undefined]],
])('after a lost answer, %s gets the id under which the server has stored it', (_what, amounts, ids) => {
  const [kept] = edited(stored).details
  // The blank content must count as equal to the missing content of the stored line.
  const lines = amounts.map((amount) => ({ amount, content: ' ' }))
  const matched = matchStoredLines([kept, ...lines], [kept, { amount: 0.2 }], stored)
  expect(matched).toMatchObject([kept, ...lines])
  expect(matched.map(({ recordId }) => recordId)).toEqual([kept.recordId, ...ids])
})

test('a corrected line gets the id of its first version, also if an equal new line follows', () => {
  const twice = { esDetails: { list: [2, 3].map((recordId) => ({ recordId, amount: 0.2 })) } } as ExpenseReport
  const matched = matchStoredLines([{ amount: 0.3 }, { amount: 0.2 }], [{ amount: 0.2 }, { amount: 0.2 }], twice)
  // The line of 0.2 takes id 2 in the first pass, which leaves id 3 for the corrected line in the
  // second.
  expect(matched.map(({ recordId }) => recordId)).toEqual([3, 2])
})

test('the amount of a settlement not covered by terms is the write-off of a prepayment', () => {
  const terms = [{ settlementId: 1, settlementName: '预付款', amount: 0.2 }, { settlementId: 2, amount: 0 }]
  const report = { ...stored, erType: 7, sellOrderId: 12, settlements: terms } as unknown as ExpenseReport
  const form = edited(report, purchaseByContract)
  // The lines total 0.3 and the terms cover 0.2, so 0.1 remains. The term with amount 0 is
  // dropped.
  expect(form).toMatchObject({ writeOffAmount: 0.1, settlements: [{ settlementId: 1, inputAmount: 0.2 }] })
  const sent = reportOnWire(form, purchaseByContract, true, [])
  expect(sent).toMatchObject({ suserId: 3, settlements: [{ amount: 0.2 }], writeOffAmount: 0.1 })
})

test('lines follow the project of their report, except lines with a different project, a contract or a work order', () => {
  const details = [{ projectId: 1 }, {}, { projectId: 1, sellsOrderId: 5 }, { projectId: 1, processId: 6 }]
  // The project is given as text to show that ids match regardless of type. The second line has no
  // project, which differs from project 1, so it stays without one.
  const moved = movedLines({ details, projectId: '1' }, { projectId: 2, projectName: '二期' } as Project)
  expect(moved.map(({ projectId }) => projectId)).toEqual([2, undefined, 1, 1])
})
