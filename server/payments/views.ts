/*
 * Answers the read requests for loans: the filtered list, one loan in full, its payments and its
 * write-offs. `selectLoanAll` serves two of them: a loan id or number in the body leads through
 * `read` to `whole`, anything else through `found` to `listed`. Access is decided per loan, by
 * `maySee` in the list and by `refuseWithoutAccess` in `read`, which the payment and write-off
 * requests also pass. An invoice tied to a loan follows the access to that loan.
 */
import type { WriteOffs } from '../../src/kits/money/records'
import {
  DRAFT, IN_APPROVAL, kindName, listHolds, PAID, PARTLY_WRITTEN_OFF, REJECTED, SUBMITTED, UNPAID, WRITTEN_OFF, type Advance,
  type AdvanceRow, type PrepaidTerm,
} from '../../src/payments/records'
import {
  between, cents, matches, matchesOwnerFilter, maySee, nameOf, newestFirst, page, post, refuseWithoutAccess, search, settled, sum,
  takenAmount, takenBy, type Body, type Call, type Company,
} from '../core'
import { registerInvoiceAccess } from '../incoming'
import { EMPLOYEE, partyName, paymentMethods, subName } from '../masterdata'
import { projects } from '../projects'
import { contracts } from '../sales'
import { receipts } from '../settlement'
import { approval, loans, writeOffsOn, type Loan } from './loans'
import { paymentsOf } from './orders'

/** The plan terms that a prepayment settles. Other documents have settled `yjAmount` of a term, `shallBeAmount` is the rest. */
function termsOf(company: Company, { loanId, sellOrderId, terms }: Loan): PrepaidTerm[] {
  // Without a contract the plan is empty, so the result is empty too. A term that is no longer in
  // the plan is left out in the same way.
  const plan = contracts.find(company, sellOrderId)?.sevo ?? []
  const own = takenBy(company, loanId, 'settle')
  return terms.flatMap(({ settlementId, amount }) => {
    const term = plan.find((one) => one.settlementId === settlementId)
    if (!term) return []
    // This loan's own share is taken off the total, so that it doesn't count as settled by others.
    // For a term of 1000 with 700 taken, 300 of it by this loan, `yjAmount` is 400 and
    // `shallBeAmount` is 600.
    const held = sum(own.filter(({ fromId }) => fromId === settlementId), (part) => part.amount)
    const yjAmount = cents(takenAmount(company, settlementId, 'settle') - held)
    return [{
      settlementId, termName: term.termName, ration: term.ration, amount, yjAmount, shallBeAmount: cents(term.amount - yjAmount),
      settlementTime: term.settlementDate, note: 'true',
    }]
  })
}

const PLAIN = 2

function whole(call: Call, loan: Loan): Advance {
  const { company } = call
  // Takes `terms` and `receipts` out of the row, since the answer carries them in another shape as
  // `settlementVO` and `receiptsDetailList`.
  const { terms: _terms, receipts: returned, ...row } = loan
  return {
    ...row,
    djlx: kindName(loan.billType),
    docType: PLAIN,
    nwoAmount: cents(loan.amount - settled(company, loan.loanId, 'writeOff')),
    ownerName: nameOf(loan.ownerId),
    reciver: partyName(company, loan.reciverType, loan.reciverId),
    subName: subName(company, loan.reciverId, loan.subId),
    paymentMethod: paymentMethods.find(company, loan.paymentId)?.paymentMethod ?? '',
    projectName: projects.find(company, loan.projectId)?.projectName ?? '',
    sellOrderNO: contracts.find(company, loan.sellOrderId)?.sellsOrderNo ?? '',
    settlementVO: termsOf(company, loan),
    receiptsDetailList: returned.map(({ receivId, amount }) => ({
      receivId, writeoffAmount: amount, orderNo: receipts.find(company, receivId)?.orderNo,
    })),
    ...approval.of(call, loan),
  }
}

const listed = (call: Call) => (loan: Loan): AdvanceRow => {
  const { loanId, loanNo, billType, subject, amount, status, createTime, ownerId, reciverId, reciverType } = loan
  return {
    loanId, loanNo, billType, subject, amount, status, createTime, ownerId, createrId: ownerId, ownerName: nameOf(ownerId),
    reciverId, reciverType, reciver: partyName(call.company, reciverType, reciverId),
    relatedId: reciverType === EMPLOYEE ? '' : reciverId, relatedBankId: loan.relatedBankId, bankName: loan.relatedBankName,
    bankAccount: loan.relatedBankAccount, ...approval.nextApprover(call, loan),
  }
}

/** The statuses shown in each tab of the list. */
const tabs: Record<string, number[]> = {
  1: [DRAFT, REJECTED], 2: [SUBMITTED, IN_APPROVAL], 3: [UNPAID], 4: [PAID, PARTLY_WRITTEN_OFF], 5: [WRITTEN_OFF],
}

function found(call: Call) {
  const { company, user, body } = call
  // A loan belongs to its creator and also to the employee who receives it. The type must be
  // tested along with the id, because `reciverId` can also point to a payee who is not an
  // employee.
  const isMine = ({ ownerId, reciverId, reciverType }: Loan) =>
    ownerId === user.id || (reciverType === EMPLOYEE && reciverId === user.id)
  // A status without an entry in `tabs` doesn't restrict the list. An upper amount that is 0,
  // empty or not a number is passed on as an empty bound.
  const rows = loans.of(company)
    .filter((loan) =>
      listHolds(body.billType, loan.billType) && (tabs[String(body.status)]?.includes(loan.status) ?? true) &&
      matchesOwnerFilter(call, loan.ownerId, isMine(loan)) && maySee(call, loan.loanId) &&
      between(loan.amount, body.sje, Number(body.eje) || '') &&
      between(loan.applyTime, body.sDate, body.eDate) &&
      matches(body.projectId, loan.projectId) && matches(body.reciverType, loan.reciverType) &&
      matches(body.reciverId, loan.reciverId))
    .map((loan) => ({
      loan, time: loan.createTime, loanNo: loan.loanNo, subject: loan.subject, owner: nameOf(loan.ownerId),
      payee: partyName(company, loan.reciverType, loan.reciverId),
    }))
  // The keyword is matched against names, which a loan only holds as ids. That is why each loan is
  // wrapped with its names for the search and unwrapped after sorting.
  return newestFirst(search(rows, body.keyword, 'loanNo', 'subject', 'owner', 'payee'), 'time').map(({ loan }) => loan)
}

function read(call: Call, { loanId, loanNo }: Body) {
  const { company } = call
  // The id wins if both are given, and the number is only looked up without one. Access is checked
  // on the loan found, so a request by number can't skip the check.
  const loan = loans.get(company, loanId || loans.of(company).find((one) => one.loanNo === loanNo)?.loanId)
  refuseWithoutAccess(call, loan.loanId)
  return loan
}

post('/api/es/selectLoanAll', (call) =>
  call.body.loanId || call.body.loanNo
    ? whole(call, read(call, call.body))
    : page(found(call), call.body, listed(call)))

registerInvoiceAccess((call, invoiceId) => {
  const loan = loans.of(call.company).find((one) => one.invoiceId === invoiceId)
  return loan && maySee(call, loan.loanId)
})

post('/api/es/getEsLoanOfPayment', (call) => paymentsOf(call.company, read(call, call.body).loanId))

post('/api/es/getEsLoanOfWriteOff', (call): WriteOffs => {
  const writeOffList = writeOffsOn(call.company, read(call, call.body))
  return { writeOffList, writeOffAmount: sum(writeOffList, ({ amount }) => amount) }
})
