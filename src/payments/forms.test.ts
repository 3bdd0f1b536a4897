/*
 * Takes one stored advance through the form and back: formOf turns it into a draft, and
 * prepaymentOnWire or loanOnWire builds the request from that. The remaining tests cover the
 * project lock, the amount still to be linked and the open terms of a contract. The tests share
 * the stored record, and the project flag that one of them sets in session storage stays set for
 * those after it.
 */
import { expect, test, vi } from 'vitest'
import { lacking } from '@/components/document/lacking'
import { listOf } from '@/shell/http'
import { loanOf, loanOnWire } from './advanceForm'
import {
  blankPrepayment, ofContract, openTerms, prepaymentOf, prepaymentOnWire, termsToLink, type PaidContract, type PrepaymentDraft,
} from './prepaymentForm'
import type { Advance } from './records'

/**
 * The note 'true' is what makes prepaymentOf take this term into the form.
 */
const term = { settlementId: 4, termName: '预付款', ration: 0.3, amount: 60.5, shallBeAmount: 300, yjAmount: 10, note: 'true' }
const stored = {
  loanId: 7, loanNo: 'YZSQ1', ownerId: 4, ownerName: '王芳',
  billType: 2, status: 3, subject: '设备预付', amount: 60.5, applyTime: '2026-12-30 08:15:00',
  repaymentTime: '2027-01-30 00:00:00', reciverType: 2, reciverId: 9, reciver: '甲公司', subId: 3, subName: '缺省',
  relatedBankId: 8, relatedBankName: '一行', relatedBankAccount: '111', projectId: 5, projectName: '项目', sellOrderId: 6,
  sellOrderNO: 'CG1', note: '加急', invoiceId: 11, taxRate: 0.13, fjList: [{ attachmentId: 2, url: 'a', attaName: 'a' }],
  settlementVO: [term, { ...term, settlementId: 5, note: '' }], verifiers: [{ userId: 1, type: 5 }],
  receiptsDetailList: [{ receivId: 1, orderNo: 'SKD1', writeoffAmount: 20 }], paymentId: 12, paymentMethod: '现金',
} as unknown as Advance
const invoice = { invoiceType: 11, invoceNumber: '123', createInvoice: '2026-12-01 09:00:00' }

/**
 * A copy gets no invoice here, just as openPrepayment does not load one for a copy.
 */
const formOf = (copy: boolean): PrepaymentDraft =>
  ({ ...blankPrepayment(), ...prepaymentOf({ advance: stored, ...(!copy && { invoice }) }, copy) })

test('saving an unchanged prepayment keeps all fields, its own terms and its invoice', () => {
  const { verifiers: _people, settlementVO: _terms, ...same } = stored
  // The second stored term has an empty note, so just term 4 may be sent; toMatchObject also
  // compares the length of arrays. The invoice has no invoiceDate, so its createInvoice is sent as
  // the date.
  expect(prepaymentOnWire(formOf(false), true)).toMatchObject({
    ...same, status: 2, settlementVO: [{ settlementId: 4, amount: 60.5 }], tmAll: { invoiceDate: '2026-12-01 09:00:00' },
  })
})

test('a copy has no number, subject, note, files, invoice or approvers of its source', () => {
  const sent = prepaymentOnWire(formOf(true), false)
  expect(sent).toMatchObject({ loanId: '', subject: '', note: '', fjList: [], status: 1, amount: 60.5, reciverId: 9 })
  // Checks the keys themselves, since a key with an undefined value would still be in the object.
  expect(Object.keys(sent).filter((key) => ['loanNo', 'invoiceId', 'verifiers'].includes(key))).toEqual([])
  expect(sent.tmAll).toBeUndefined()
  expect(sent.ownerId).toBeUndefined()
  const loan = loanOnWire(loanOf(stored, true), true)
  expect(loan).toMatchObject({ loanId: '', paymentId: 12, receiptsDetailList: [{ receivId: 1 }] })
})

test('the project of the contract cannot be changed, unless a project is required and the contract has none', () => {
  const locked = (projectId?: number) => ofContract({ projectId } as PaidContract).projectLocked
  // This check needs the flag to be unset. The value '0' then turns the requirement on, which
  // unlocks the project for the contract without one.
  expect([locked(5), locked()]).toEqual([true, true])
  sessionStorage.setItem('project', '0')
  expect([locked(5), locked()]).toEqual([true, false])
})

// 60.49 less the linked 60.5 is -0.01, so too much is linked; with no terms, all of 60.50 is left
// to link. Without a contract, termsToLink returns no needs, so the empty terms do not matter.
test.each([
  [['付款计划（多关联0.01）'], { amount: 60.49 }],
  [['付款计划（待关联60.50）'], { terms: [] }],
  [[], { terms: [], sellOrderId: undefined }],
  [[], {}],
])('a prepayment lacks %j with %j', (lacks, change) => {
  expect(lacking(termsToLink({ ...formOf(false), ...change }))).toEqual(lacks)
})

test('while a prepayment awaits approval, its own amounts count as open on the terms', async () => {
  const others = [{ settlementId: 4, amount: 310, yjamount: 70.5, wjamount: 239.5 }, { settlementId: 5, amount: 9, wjamount: 9 }]
  const answer = { status: 200, message: '', data: { sevo: others } }
  // Builds a new Response per request, because a body can be read just once and the terms are
  // loaded twice.
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(answer)))
  const open = async (form: PrepaymentDraft) =>
    listOf<typeof others[number]>((await openTerms(form)()).data).map(({ settlementId, wjamount }) => [settlementId, wjamount])
  // The 239.5 open on the server plus the 60.5 of this prepayment make 300, the stored
  // shallBeAmount, which replaces the server's row. A copy has nothing stored, so the server's
  // amounts stay as they are.
  expect(await open(formOf(false))).toContainEqual([4, 300])
  expect(await open(formOf(true))).toContainEqual([4, 239.5])
})
