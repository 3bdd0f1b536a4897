import { EMPLOYEE } from '../../src/components/pick/records'
import {
  IN_APPROVAL, PAID, PARTLY_PAID, PURCHASE, REFUND, REJECTED, REIMBURSEMENT, UNPAID,
} from '../../src/expense/records'
import { CLAIMED, CLAIMING, PENDING, type SpendingRecord } from '../../src/kits/spending/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, book, bookPendingWriteOffs, cancelWriteOff, cents, debtChanged, employee, leads, matches, refuseWithoutAccess,
  registerDebts, registerExpectedEntries, releaseParts, settled, takenAmount, unbook, writeOffsOf, type Call, type Company,
  type Debt, type NewEntry, type Who,
} from '../core'
import { invoiceOf } from '../incoming'
import { agreedOf } from '../sales'
import { linesOf, moveLines, shownRecord } from '../spending'
import { reports, rightsOf, typeName, type Report } from './records'
import { openAgain, useHeld } from './settle'

export const linesShown = (company: Company, { erId, lines }: Report): SpendingRecord[] =>
  lines ?? linesOf(company, erId).map(shownRecord(company))

/** The employee who claims the money, only in reimbursements. Other reports, such as wages, are only entered by `userId`. */
const claimant = ({ erType, userId }: Report) => ({ employeeId: erType === REIMBURSEMENT ? userId : undefined })

const projectOf = (company: Company, { projectId }: Report, contractId?: number) =>
  projectId ?? (contractId ? agreedOf(company, contractId).projectId : undefined)

/** The ledger entries of a report. With a contract it books no cost: its goods become a cost when they leave the warehouse. */
function entriesOf(company: Company, report: Report): NewEntry[] {
  const { erId: documentId, erType, amount, userId: employeeId, sellOrderId, createTime: date } = report
  const owed: NewEntry = {
    kind: 'payable', amount, partnerId: report.payeeId, employeeId, deptId: report.deptId,
    projectId: projectOf(company, report, sellOrderId), contractId: sellOrderId, dueDate: report.expectedPaymentTime, documentId,
    date,
  }
  const spent = (sellOrderId ? [] : linesShown(company, report)).flatMap((line): NewEntry[] => {
    const entry = { amount: line.amount, type: line.typeName, employeeId, deptId: line.deptId ?? report.deptId, documentId, date }
    const cost: NewEntry = {
      ...entry, kind: 'expense', projectId: line.projectId ?? projectOf(company, report, line.sellsOrderId),
      contractId: line.sellsOrderId, serviceId: line.serviceId, tax: Number(invoiceOf(company, line.invoiceId)?.tax) || 0,
    }
    return erType === PURCHASE ? [cost] : [{ ...entry, ...claimant(report), kind: 'claimed' }, cost]
  })
  return erType === PURCHASE ? [owed, ...spent] : spent
}

registerExpectedEntries((company) =>
  reports.of(company).filter(({ status }) => status === IN_APPROVAL).flatMap((report) => entriesOf(company, report)))

/** The open amount of a report, for payments and write-offs. */
export function asDebt(company: Company, report: Report): Debt {
  const { erId, erType, erCategory, subId, relatedBankId } = report
  return {
    kind: 'report', documentId: erId, documentNo: report.erNo, date: report.createTime, title: report.erSubject,
    category: erCategory === REFUND ? '支出退款单' : typeName(company, erType), partyType: report.payeeType,
    partyId: report.payeeId, subId: Number(subId) || undefined, relatedBankId: Number(relatedBankId) || undefined,
    userId: report.createrId, deptId: report.deptId ?? employee(company, report.userId)?.deptId,
    projectId: projectOf(company, report, report.sellOrderId), contractId: report.sellOrderId,
    amount: Math.sign(report.amount) * cents(Math.abs(report.amount) - takenAmount(company, erId, 'pay')),
    books: erType === PURCHASE ? { kind: 'paid' } : { kind: 'reimbursed', ...claimant(report) },
  }
}

/** Updates the advances that were written off against the refunded report: the refunded part no longer settles their contract. */
function updateAdvances({ company, user }: Who, { referErId = 0 }: Report) {
  for (const { advance } of writeOffsOf(company, referErId)) debtChanged(company, advance.kind, advance.documentId, user)
}

/** Undoes everything that a report has reserved, settled, written off or booked. */
export function release(who: Who, report: Report) {
  const { erId } = report
  for (const { hxId } of writeOffsOf(who.company, erId)) cancelWriteOff(who, hxId)
  releaseParts(who.company, erId)
  unbook(who.company, erId)
  updateAdvances(who, report)
}

export const approval = approvable('expense', reports, {
  number: 'erNo', title: 'erSubject', amount: 'amount', creator: 'createrId', created: 'createTime',
  tabType: ({ erType }) => (erType === PURCHASE ? PURCHASE : REIMBURSEMENT),
  status: { waiting: IN_APPROVAL, approved: UNPAID, rejected: REJECTED },
  approved(report, who) {
    for (const entry of entriesOf(who.company, report)) book(who.company, entry)
    if (report.erCategory === REFUND) openAgain(who.company, report)
    updateAdvances(who, report)
    useHeld(who, report, asDebt(who.company, report))
    bookPendingWriteOffs(who, report.erId)
    followPayments(who.company, report)
  },
  rejected(report, who) {
    release(who, report)
    moveLines(who.company, report.erId, PENDING)
  },
  // Users who make payments may see all reports. Reimbursements are otherwise private.
  readers: (report) => ['fs:pay:add', ...(report.erType === REIMBURSEMENT ? [] : [rightsOf(report).view])],
  concerns: ({ userId, payeeType, payeeId }, { company, user }) =>
    userId === user.id || (payeeType === EMPLOYEE && payeeId === user.id) || leads(company, user, userId),
})

/** The report with this id; refuses if the user may not see it. */
export function read(call: Call, erId: unknown) {
  const report = reports.get(call.company, erId)
  refuseWithoutAccess(call, report.erId)
  return report
}

/** Updates the status of a report and its lines from the amount that is paid or written off. */
function followPayments(company: Company, report: Report) {
  const { erId, erCategory, amount } = report
  const paid = settled(company, erId, 'pay')
  report.status = !paid ? UNPAID : paid < Math.abs(amount) ? PARTLY_PAID : PAID
  if (erCategory !== REFUND) moveLines(company, erId, report.status === PAID ? CLAIMED : CLAIMING)
}

const AWAITED = [UNPAID, PARTLY_PAID]

registerDebts('report', {
  open: (company, documentId) =>
    reports.of(company)
      .filter(({ erId, status }) => isOneOf(status, ...AWAITED) && matches(documentId, erId))
      .map((report) => asDebt(company, report))
      .filter(({ amount }) => amount),
  changed(company, documentId) {
    const report = reports.get(company, documentId)
    if (isOneOf(report.status, ...AWAITED, PAID)) followPayments(company, report)
  },
})
