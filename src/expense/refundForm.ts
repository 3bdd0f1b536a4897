import { difference, product, round, sum } from '@/components/decimal'
import type { Needs } from '@/components/document/lacking'
import type { Attachment } from '@/components/files/attachment'
import { missingTerms, termsOfReport, type TermShare } from '@/kits/shares/terms'
import { totalOf } from '@/kits/spending/lines'
import type { SpendingRecord } from '@/kits/spending/records'
import { amountOf, DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { sameId, useSession } from '@/shell/session'
import { OTHER, REFUND, SUBMITTED, type ExpenseReport } from './records'

/** Lines of refunds have the project in `projectid`, an older spelling of the server. */
export type RefundLine = SpendingRecord & { projectid?: number }

/** The form data of a refund. `source` is the refunded report. */
export interface RefundDraft {
  source?: ExpenseReport
  erSubject: string
  createTime: string
  expectedPaymentTime: string
  note: string
  details: RefundLine[]
  terms: TermShare[]
  fjList: Attachment[]
}

export const blankRefund = (): RefundDraft => ({
  erSubject: '', createTime: timeNow(), expectedPaymentTime: timeNow(), note: '', details: [], terms: [], fjList: [],
})

const settledTerms = ({ settlements }: ExpenseReport) => (settlements ?? []).filter(({ amount }) => Number(amount))

export const refundOf = (source: ExpenseReport): Partial<RefundDraft> => ({
  source,
  erSubject: source.erSubject ? `${source.erSubject} 退款` : '',
  expectedPaymentTime: source.expectedPaymentTime || timeNow(),
  note: source.note ?? '',
  details: source.esDetails?.list ?? [],
  terms: settledTerms(source).map((term) => ({ ...term, termName: term.settlementName, inputAmount: term.amount })),
})

/** The amount settled on terms. The rest was a prepayment, which is refunded without terms. */
export const settledOnTerms = (source: ExpenseReport) => sum(settledTerms(source).map(({ amount }) => amount))

/** Loads the terms of a report. The refund of a term cannot exceed the amount that the report has settled on it. */
export const refundableTerms = (erId: number) => async () => {
  const answer = await termsOfReport(erId)()
  const settled = answer.data.filter(({ amount }) => Number(amount))
  return { ...answer, data: settled.map((term) => ({ ...term, wjamount: term.amount })) }
}

/** The original amount of a line, regardless of the refunded amount. */
export const spentOn = ({ esDetails }: ExpenseReport, line: RefundLine) =>
  sum([(esDetails.list.find(({ recordId }) => sameId(recordId, line.recordId)) ?? line).amount])

export const refundedTerms = ({ terms }: RefundDraft) => sum(terms.map(({ inputAmount }) => inputAmount))

export function refundFault({ details }: RefundDraft) {
  if (!details.length) return '退款记录不能为空！'
  return details.some(({ amount }) => !(amountOf(amount) > 0)) && '退款金额必须大于0'
}

/** The amount of a refund that must still be linked to terms of the contract. The prepaid part needs no terms. */
export function termsToLink(form: RefundDraft): Needs {
  const { source, details } = form
  if (!source?.sellOrderId) return {}
  const withoutTerms = difference(totalOf(details), refundedTerms(form))
  const prepaid = difference(totalOf(source.esDetails.list), settledOnTerms(source))
  return missingTerms(withoutTerms < 0 ? withoutTerms : Math.max(difference(withoutTerms, prepaid), 0))
}

const negative = (amount: unknown) => -Math.abs(round(amountOf(amount)))

export function refundOnWire({ source, details, terms, ...form }: RefundDraft, ccList: object[]) {
  const { erId, erType, payee, payeeType, payeeId, subId, deptId, projectId, explanation, sellOrderId } = source!
  return {
    status: SUBMITTED,
    erCategory: REFUND,
    erType: erType >= OTHER ? '8' : erType,
    erSubject: form.erSubject,
    erName: useSession().currentUser.realName,
    payee, payeeType, payeeId, subId, deptId, projectId, explanation,
    note: form.note,
    source: 1,
    sourceSystem: 'Quorvel',
    createTime: dateFormat(form.createTime, DATE_TIME),
    expectedPaymentTime: dateFormat(form.expectedPaymentTime, DATE_TIME),
    referErId: erId,
    recordMode: 1,
    details: details.map((line) => ({
      serviceId: line.serviceId,
      content: line.content,
      expensesDate: line.expensesDate,
      expensesType: line.expensesType,
      amount: negative(line.amount),
      isChanged: '1',
      invoiceId: line.invoiceId,
      status: line.status,
      projectid: line.projectid ?? line.projectId,
      deptId: line.deptId,
      referRecordId: line.recordId,
      source: 1,
      price: line.price,
      quantity: line.quantity,
    })),
    amount: product(-1, totalOf(details)),
    ...(sellOrderId && { settlements: terms.map((term) => ({ ...term, amount: negative(term.inputAmount), objId: null })) }),
    fjList: form.fjList,
    ccList,
  }
}
