/*
 * Saves, submits, deletes and cancels advances. A request is first turned into a stored record,
 * and on submission that record is checked, its contract terms and receipts are reserved, and it
 * enters approval. Editing a submitted advance first withdraws it and frees its reservations, so
 * that they can be made anew. Deleting is for drafts and rejected advances, while an approved one
 * that is still unpaid is cancelled and stays on record.
 */
import {
  CANCELLED, kindName, DRAFT, IN_APPROVAL, advanceKinds, PREPAYMENT, REJECTED, rightsOf, SUBMITTED, UNPAID,
} from '../../src/payments/records'
import { isOneOf } from '../../src/shell/status'
import {
  attachments, cents, employee, nextNumber, now, post, refuse, refuseDuplicates, releaseParts, reply, takenAmount, textOf,
  type Body, type Call, type Company,
} from '../core'
import { refuseClosed } from '../funds'
import { dropInvoice, keepInvoice } from '../incoming'
import { EMPLOYEE, PARTNER, partners, partyBank, paymentMethods } from '../masterdata'
import { projects } from '../projects'
import { contracts, RUNNING } from '../sales'
import { receipts, receiptShares, takeBackInvoiceable } from '../settlement'
import { approval, hold, loans, type Loan } from './loans'

function payeeOf(company: Company, body: Body) {
  const reciverType = Number(body.reciverType) === EMPLOYEE ? EMPLOYEE : PARTNER
  const isEmployee = reciverType === EMPLOYEE
  const party = isEmployee ? employee(company, body.reciverId) : partners.find(company, body.reciverId)
  // An unknown payee is stored with id 0, which a draft may have and which the check on submission
  // refuses.
  if (!party) return { reciverType: EMPLOYEE, reciverId: 0, subId: '' as const, ...noBank }
  const { relatedBankId, bankName, bankAccount } = partyBank(company, reciverType, body.reciverId, body.relatedBankId)
  return {
    reciverType, reciverId: Number(body.reciverId),
    subId: isEmployee ? ('' as const) : (Number(body.subId) || ('' as const)),
    relatedBankId, relatedBankName: bankName, relatedBankAccount: bankAccount,
  }
}

const noBank = { relatedBankId: '' as const, relatedBankName: '', relatedBankAccount: '' }

function save(call: Call, former?: Loan): Loan {
  const { company, user, body } = call
  const billType = Number(body.billType)
  if (!advanceKinds.some(({ value }) => value === billType)) refuse('请选择单据类型')
  // A contract counts for prepayments only. For any other kind, a contract and payment terms sent
  // along are ignored.
  const contract = billType === PREPAYMENT ? contracts.find(company, body.sellOrderId) : undefined
  const projectId = projects.find(company, body.projectId)?.projectId ?? contract?.projectId ?? ('' as const)
  const terms: Body[] = (contract && body.settlementVO) || []
  const returned: Body[] = body.receiptsDetailList ?? []
  // Missing or unreadable amounts become 0, so an incomplete draft can be stored. Terms of 0 are
  // dropped before the search for duplicates, so an empty line for the same term does no harm.
  const fields = {
    billType,
    subject: textOf(body.subject),
    amount: cents(Number(body.amount) || 0),
    applyTime: textOf(body.applyTime) || now(),
    repaymentTime: textOf(body.repaymentTime),
    ...payeeOf(company, body),
    paymentId: paymentMethods.find(company, body.paymentId)?.paymentId ?? ('' as const),
    projectId,
    sellOrderId: contract?.sellsOrderId,
    note: textOf(body.note),
    terms: refuseDuplicates(
      terms.map((term) => ({ settlementId: Number(term.settlementId), amount: cents(Number(term.amount) || 0) }))
        .filter(({ amount }) => amount > 0),
      ({ settlementId }) => settlementId,
    ),
    receipts: receiptShares(company, returned),
    invoiceId: keepInvoice(call, body.tmAll, {
      former: former?.invoiceId, contractId: contract?.sellsOrderId, projectId: projectId || undefined,
    }),
    fjList: attachments(company, body.fjList, former?.fjList),
  }
  // Number, owner, creation time and status are not among the fields, so an edited advance keeps
  // them. A contract that was removed is overwritten with undefined.
  if (former) return Object.assign(former, fields)
  return loans.add(company, {
    ...fields, loanNo: nextNumber(company, 'YZSQ'), ownerId: user.id, createTime: now(), status: DRAFT,
  })
}

/** Checks that apply on submission only, since drafts may be incomplete. */
function check({ company }: Call, { subject, amount, applyTime, reciverId, reciverType, sellOrderId, receipts: returned }: Loan) {
  refuseClosed(company, applyTime)
  if (!subject) refuse('请填写事由！')
  if (amount <= 0) refuse('请填写金额！')
  if (!reciverId) refuse('请选择收款人！')
  const contract = contracts.find(company, sellOrderId)
  if (contract && contract.status !== RUNNING) refuse('只能为执行中的合同预付')
  if (contract && (reciverType !== PARTNER || reciverId !== contract.relatedId)) refuse('收款人不是该合同的供应商')
  for (const { receivId, amount: part } of returned) {
    // The id alone does not identify the payer, because employees and partners are looked up in
    // different places, so the type must match too.
    const { relatedId, reciverType: payerType } = receipts.get(company, receivId)
    if (relatedId !== reciverId || payerType !== reciverType) refuse('只能核销该收款人的收款')
    if (part <= 0) refuse('核销金额应大于0')
  }
}

const own = (call: Call) => approval.own(call, loans.get(call.company, call.body.loanId))

/**
 * Returns a submitted advance to draft and does nothing in any other status.
 */
function takeBack(call: Call, loan: Loan) {
  if (!isOneOf(loan.status, SUBMITTED, IN_APPROVAL)) return
  approval.withdraw(call, loan)
  releaseParts(call.company, loan.loanId)
  loan.status = DRAFT
}

post('/api/es/createLoanAll', (call) => {
  const { body, can } = call
  const former = body.loanId ? own(call) : undefined
  // Must come before the status check: a submitted advance is a draft after this step and passes,
  // whereas one that is already approved is left as it is and refused.
  if (former) takeBack(call, former)
  if (former && !isOneOf(former.status, DRAFT, REJECTED)) refuse('已审批的单据不能修改')
  if (!can(`${rightsOf(body.billType)}:add`)) refuse('您无此权限')
  const loan = save(call, former)
  if (Number(body.status) === SUBMITTED) {
    check(call, loan)
    // Money that goes back to a customer may already be invoiced.
    if (loan.reciverType === PARTNER) takeBackInvoiceable(call.company, loan.reciverId, () => hold(call.company, loan))
    else hold(call.company, loan)
    const { approvers } = approval.submit(call, loan, body.workflowInfo)
    return reply('提交成功！', { loanId: loan.loanId, vts: approvers })
  }
  // A rejected advance that is saved without submitting becomes a draft again.
  loan.status = DRAFT
  approval.keep(call, loan, body.workflowInfo)
  return reply('保存成功！', { loanId: loan.loanId, vts: [] })
})

post('/api/es/delLoanAll', (call) => {
  const loan = own(call)
  if (!isOneOf(loan.status, DRAFT, REJECTED)) refuse('只能删除待提交或已驳回的单据')
  dropInvoice(call.company, loan.invoiceId)
  loans.remove(call.company, loan)
  return reply('删除成功！')
})

post('/api/es/cancelLoanAll', ['es:otherpay:cancel', 'es:prepay:cancel'], (call) => {
  const { company, body } = call
  const loan = loans.get(company, body.loanId)
  if (loan.status !== UNPAID) refuse('只能取消未付款的单据')
  // An advance keeps its unpaid status while a payment order waits for approval, so the status
  // alone is not enough. The part taken by that order reveals it.
  if (takenAmount(company, loan.loanId, 'pay')) refuse(`${kindName(loan.billType)}正在付款，不能取消`)
  // Frees what the advance had reserved, so that the contract terms and receipts can be used by
  // another one.
  releaseParts(company, loan.loanId)
  loan.status = CANCELLED
  approval.note(call, loan, '取消')
  return reply('取消成功！')
})
