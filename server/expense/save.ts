/*
 * Stores what the expense editor sends as a report with its lines. `save` looks up the contract
 * first, because the contract decides the payee, the terms and the write-off. It then writes the
 * report's fields, and after them the lines, which need the report's `erId`. The amount comes
 * last, as the sum of the kept lines, and a listener recalculates it when a line is deleted.
 */
import { DRAFT, PURCHASE, REIMBURSEMENT, REPORT } from '../../src/expense/records'
import {
  attachments, cents, employee, now, ownNumber, refuse, refuseDuplicates, sum, textOf, timeOf, type Body, type Company, type Who,
} from '../core'
import { departments } from '../core/people'
import { EMPLOYEE, PARTNER, partners, partyBank, paymentMethods } from '../masterdata'
import { projects } from '../projects'
import { contracts, PURCHASES, type Contract } from '../sales'
import { keepLines, linesOf, onLineDeleted } from '../spending'
import { reports, type Report } from './records'

function purchaseOf(company: Company, sellOrderId: unknown): Contract | undefined {
  if (!sellOrderId) return undefined
  const contract = contracts.get(company, sellOrderId)
  return contract.docType === PURCHASES ? contract : refuse('请选择采购合同')
}

/** The payee of a report. For a contract it is always the supplier, even if the form names somebody else. */
function payeeOf(company: Company, body: Body, contract?: Contract) {
  // The condition is `contract || payeeType === PARTNER`, so a contract makes the payee a partner
  // whatever the form sends.
  const payeeType = contract || Number(body.payeeType) === PARTNER ? PARTNER : EMPLOYEE
  const payeeId = contract?.relatedId ?? (Number(body.payeeId) || 0)
  const known = payeeType === PARTNER ? partners.find(company, payeeId) : employee(company, payeeId)
  // An id of 0 passes, because a draft may still lack its payee; `check` in `states.ts` refuses it
  // on submission.
  if (payeeId && !known) refuse('收款人不存在')
  // Use a stored bank account of the payee, never the account number in the request.
  const bank = partyBank(company, payeeType, payeeId, body.relatedBankId)
  return {
    payeeType,
    payeeId,
    subId: payeeType === PARTNER ? (contract?.subId ?? (Number(body.subId) || undefined)) : undefined,
    relatedBankId: bank.relatedBankId || undefined,
    relatedBankName: bank.bankName,
    relatedBankAccount: bank.bankAccount,
  }
}

const numberOf = (company: Company, typed: unknown, former?: Report) =>
  ownNumber(company, reports, 'erNo', { typed, former, prefix: 'ZCBXD', name: '编号' })

/**
 * Rows whose amount is empty, zero or not a number become 0 and are dropped. Negative amounts stay
 * and are refused on submission.
 */
const termsFrom = ({ settlements = [] }: Body) =>
  (settlements as Body[])
    .map((term) => ({ settlementId: Number(term.settlementId), amount: cents(Number(term.amount) || 0) }))
    .filter(({ amount }) => amount)

/** Saves the content sent by an editor with its lines, as a new report or over the stored one. */
export function save(who: Who, body: Body, former?: Report): Report {
  const { company, user } = who
  const erType = Number(body.erType) || former?.erType || REIMBURSEMENT
  const contract = erType === PURCHASE ? purchaseOf(company, body.sellOrderId) : undefined
  const claimant = employee(company, erType === PURCHASE ? (body.suserId ?? body.userId) : body.userId)
  const payee = payeeOf(company, body, contract)
  // The whole object is built before anything is assigned, so a refusal in here leaves the fields
  // of `former` as they were.
  const fields = {
    ...payee,
    erType,
    erNo: numberOf(company, textOf(body.erNo), former),
    erSubject: textOf(body.erSubject) || refuse('请填写事由'),
    userId: claimant?.id ?? former?.userId ?? user.id,
    deptId: departments.find(company, body.deptId)?.deptId,
    createTime: timeOf(body.createTime) || now(),
    expectedPaymentTime: timeOf(body.expectedPaymentTime) || now(),
    paymentId: paymentMethods.find(company, body.paymentId)?.paymentId,
    projectId: projects.find(company, body.projectId)?.projectId,
    explanation: textOf(body.explanation),
    note: textOf(body.note),
    fjList: attachments(company, body.fjList, former?.fjList),
    sellOrderId: contract?.sellsOrderId,
    settlements: refuseDuplicates(contract ? termsFrom(body) : [], ({ settlementId }) => settlementId),
    writeOffAmount: contract ? cents(Number(body.writeOffAmount) || 0) : 0,
  }
  // `Object.assign` also copies undefined, so a report that loses its contract loses `sellOrderId`
  // too. Status, category and creator of a stored report stay unchanged.
  const report = former ? Object.assign(former, fields) : reports.add(company, {
    ...fields, erCategory: REPORT, status: DRAFT, createrId: user.id, source: 1, amount: 0,
  })
  const { erId } = report
  const holder = {
    erId, skrType: payee.payeeType, skrId: payee.payeeId || user.id, subId: payee.subId, contractId: contract?.sellsOrderId,
    invoiceApplyOption: body.invoiceApplyOption,
  }
  // An amount in the request is ignored. `hold` later compares this sum with the terms plus the
  // write-off: lines of 1000 fit terms of 800 and a write-off of 200.
  report.amount = sum(keepLines(who, holder, body.details ?? []), ({ amount }) => amount)
  return report
}

onLineDeleted((company, erId) => {
  if (reports.find(company, erId)) reports.get(company, erId).amount = sum(linesOf(company, erId), ({ amount }) => amount)
})
