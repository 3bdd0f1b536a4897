import { EMPLOYEE, type PartyKind } from '../../src/components/pick/records'
import {
  IN_APPROVAL, kindName, LOAN, PAID, PARTLY_WRITTEN_OFF, PREPAYMENT, RECEIPT, REJECTED, rightsOf, UNPAID, WRITTEN_OFF,
  type Advance,
} from '../../src/payments/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, cents, employee, entries, leads, matches, outflow, refuse, registerDebts, releaseParts, settled, sum, table,
  takenAmount, takenBy, takeParts, writeOffsOf, type Company, type Debt, type Who,
} from '../core'
import { contracts, refuseOversettled } from '../sales'
import { changeWriteOffs, forgetCancelled, receipts, release, usableSince, writeOffReceipt } from '../settlement/receipts'

/** A stored advance. */
export type Loan = Pick<Advance,
  | 'loanId' | 'loanNo' | 'billType' | 'subject' | 'amount' | 'applyTime' | 'repaymentTime' | 'createTime' | 'ownerId'
  | 'reciverId' | 'subId' | 'relatedBankId' | 'relatedBankName' | 'relatedBankAccount' | 'paymentId' | 'projectId'
  | 'sellOrderId' | 'invoiceId' | 'note' | 'status' | 'fjList'> & {
  reciverType: PartyKind
  /** The amounts that a prepayment settles on plan terms of its contract. */
  terms: { settlementId: number; amount: number }[]
  /** For money that goes back to its payer: the receipts to write off against the advance once it is paid. */
  receipts: { receivId: number; amount: number }[]
}

export const loans = table<Loan, 'loanId'>('loanId')
forgetCancelled(loans)

export const approval = approvable('advance', loans, {
  number: 'loanNo', title: 'subject', amount: 'amount', creator: 'ownerId', created: 'createTime',
  tabType: ({ billType }) => billType,
  status: { waiting: IN_APPROVAL, approved: UNPAID, rejected: REJECTED },
  rejected: ({ loanId }, { company }) => releaseParts(company, loanId),
  // Users who make payments may see all advances. Loans of employees are otherwise private.
  readers: ({ billType }) => ['fs:pay:add', ...(billType === LOAN ? [] : [`${rightsOf(billType)}:view` as const])],
  concerns: ({ reciverType, reciverId, ownerId }, { company, user }) =>
    (reciverType === EMPLOYEE && reciverId === user.id) || leads(company, user, ownerId),
})

/** Settles the plan terms of a prepayment. Money that the supplier has given back reduces the amounts of the last terms. */
function holdTerms(company: Company, { loanId, amount, sellOrderId, terms }: Loan, givenBack = 0) {
  const contract = contracts.find(company, sellOrderId)
  let left = cents(amount - givenBack)
  takeParts(company, loanId, 'settle', terms.map(({ settlementId, amount: share }) => {
    const term = contract?.sevo.find((one) => one.settlementId === settlementId) ?? refuse('付款计划已变化，请重新关联')
    const part = Math.min(share, left)
    left = cents(left - part)
    return { fromId: settlementId, amount: part, whole: term.amount, name: term.termName }
  }))
  if (contract) refuseOversettled(company, contract)
}

/** Reserves the plan terms and receipts of a submitted advance, so that no other document can use them. */
export function hold(company: Company, loan: Loan) {
  const { loanId, amount, terms, receipts: returned } = loan
  if (terms.length && sum(terms, (term) => term.amount) !== amount) refuse('结算单明细金额不等于付款计划金额')
  holdTerms(company, loan)
  if (sum(returned, (one) => one.amount) > amount) refuse('核销金额不能大于申请金额')
  takeParts(company, loanId, 'writeOff', returned.map(({ receivId, amount: part }) => {
    const { receivAmount, orderNo } = receipts.get(company, receivId)
    return { fromId: receivId, amount: part, whole: receivAmount, name: `收款单${orderNo}` }
  }))
}

/** Writes off the reserved receipts against an advance that was paid. */
function useReceipts(who: Who, { loanId, receipts: returned }: Loan) {
  const { company } = who
  if (!takenBy(company, loanId, 'writeOff').length) return
  releaseParts(company, loanId, 'writeOff')
  const [{ date: paidOn }] = entries(company, outflow, {}, { settles: loanId }).slice(-1)
  for (const { receivId, amount } of returned) {
    const receipt = receipts.get(company, receivId)
    const date = usableSince(company, receipt, paidOn)
    changeWriteOffs(company, receipt, () =>
      writeOffReceipt(who, receipt, { kind: 'lent', documentId: loanId, amount, date }))
  }
}

/** After a payment was cancelled: undoes the write-offs of receipts, and reserves the receipts for the next payment. */
function freeReceipts(who: Who, loan: Loan) {
  const { company } = who
  release(who, loan.receipts.map(({ receivId }) => receivId), 'lent', loan.loanId)
  if (takenAmount(company, loan.loanId, 'writeOff')) refuse(`${loan.loanNo}已核销，不能取消付款`)
  hold(company, loan)
}

/** The receipts that are written off against an advance, with the write-off of each. */
const receivedOn = (company: Company, { loanId }: Loan) =>
  receipts.of(company).flatMap((receipt) =>
    receipt.items
      .filter(({ kind, receivableId }) => kind === 'lent' && receivableId === loanId)
      .map((item) => ({ receipt, item })))

/** Updates the status of a paid advance from its write-offs, and its plan terms from the money that was given back. */
function updatePaid(company: Company, loan: Loan) {
  const used = settled(company, loan.loanId, 'writeOff')
  loan.status = !used ? PAID : used < loan.amount ? PARTLY_WRITTEN_OFF : WRITTEN_OFF
  const givenBack = cents(
    sum(receivedOn(company, loan), ({ item }) => item.writeoffAmount) +
    sum(writeOffsOf(company, loan.loanId), ({ hxId }) => settled(company, hxId, 'refund')),
  )
  const settles = sum(takenBy(company, loan.loanId, 'settle'), ({ amount }) => amount)
  if (loan.terms.length && settles !== cents(loan.amount - givenBack)) holdTerms(company, loan, givenBack)
}

const OUT = [PAID, PARTLY_WRITTEN_OFF, WRITTEN_OFF]

function asDebt(company: Company, loan: Loan, open: Pick<Debt, 'kind' | 'date' | 'amount' | 'books'>): Debt {
  const { loanId, loanNo, billType, subject, subId, relatedBankId, projectId } = loan
  return {
    documentId: loanId, documentNo: loanNo, title: subject, category: kindName(billType), partyType: loan.reciverType,
    partyId: loan.reciverId, subId: subId || undefined, relatedBankId: relatedBankId || undefined, userId: loan.ownerId,
    deptId: employee(company, loan.reciverType === EMPLOYEE ? loan.reciverId : loan.ownerId)?.deptId,
    projectId: projectId || undefined, contractId: loan.sellOrderId, billType, ...open,
  }
}

/** How the money is booked: employees owe it, prepayments count as paid to the supplier, all others only move money. */
function booksOf({ billType, reciverType }: Loan, employee: 'lent' | 'repaid'): Debt['books'] {
  if (reciverType === EMPLOYEE) return { kind: employee }
  return billType === PREPAYMENT ? { kind: 'paid' } : { kind: 'moneyOut', type: kindName(billType) }
}

const found = (company: Company, statuses: number[], documentId?: number) =>
  loans.of(company).filter(({ loanId, status }) => statuses.includes(status) && matches(documentId, loanId))

registerDebts('advance', {
  open: (company, documentId) =>
    found(company, [UNPAID], documentId)
      .map((loan) => asDebt(company, loan, {
        kind: 'advance', date: loan.createTime, books: booksOf(loan, 'lent'),
        amount: cents(loan.amount - takenAmount(company, loan.loanId, 'pay')),
      }))
      .filter(({ amount }) => amount > 0),
  changed(company, documentId, user) {
    const loan = loans.get(company, documentId)
    const who = { company, user }
    if (settled(company, documentId, 'pay') >= loan.amount) {
      updatePaid(company, loan)
      useReceipts(who, loan)
    } else if (isOneOf(loan.status, ...OUT)) {
      freeReceipts(who, loan)
      loan.status = UNPAID
    }
  },
})

registerDebts('lent', {
  open: (company, documentId) =>
    found(company, [PAID, PARTLY_WRITTEN_OFF], documentId)
      .map((loan) => asDebt(company, loan, {
        kind: 'lent', date: loan.repaymentTime, books: booksOf(loan, 'repaid'),
        amount: -cents(loan.amount - takenAmount(company, loan.loanId, 'writeOff')),
      }))
      .filter(({ amount }) => amount < 0),
  changed: (company, documentId) => updatePaid(company, loans.get(company, documentId)),
})

/** The write-offs of an advance against documents and receipts, including receipts that are reserved until it is paid. */
export function writeOffsOn(company: Company, loan: Loan) {
  const { loanId, createTime } = loan
  const documents = writeOffsOf(company, loanId).map(({ document, amount, writeOffDate, createTime: time }) => ({
    billId: document.documentId, billNo: document.documentNo, billCategory: document.category, amount, writeOffDate,
    createTime: time,
  }))
  const money = receivedOn(company, loan).map(({ receipt, item }) => ({
    billId: receipt.receivId, billNo: receipt.orderNo, billCategory: RECEIPT, amount: item.writeoffAmount,
    writeOffDate: item.writeoffDate, createTime: receipt.receivTime,
  }))
  const held = takenBy(company, loanId, 'writeOff').map(({ fromId, amount, time }) => ({
    billId: fromId, billNo: receipts.get(company, fromId).orderNo, billCategory: RECEIPT, amount, writeOffDate: time, createTime,
  }))
  return [...documents, ...money, ...held]
}
