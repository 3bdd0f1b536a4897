/*
 * Converts advances between the stored record, the form and the request. A form starts blank or
 * from `advanceOf` and `loanOf`, and `advanceOnWire` and `loanOnWire` build the request from it.
 * The loan functions extend the advance functions with the payment method and receipts. In the
 * request, a payee that is not an employee counts as a partner, and the status is `SUBMITTED` or
 * 1.
 */
import { editedFile, editedIn } from '@/components/document/conflicts'
import { editedPayee, newPayee, payMe, type Payee } from '@/components/document/payee'
import type { Attachment } from '@/components/files/attachment'
import { EMPLOYEE, PARTNER } from '@/components/pick/records'
import { editedReceipt, type ReceiptShare } from '@/kits/shares/receipts'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { useSession } from '@/shell/session'
import { isWaiting, SUBMITTED, type Advance } from './records'

type Id = number | string

/** Form data common to all advances. */
export interface AdvanceDraft {
  /**
   * Undefined for a new advance or a copy. The request then has an empty id.
   */
  loanId?: Id
  billType: Id
  subject: string
  amount: number | string
  applyTime: string
  repaymentTime: string
  payee: Payee
  projectId: Id
  projectName: string
  note: string
  fjList: Attachment[]
}

/** The form data of all advances except prepayments. */
export interface LoanDraft extends AdvanceDraft {
  paymentId: Id
  paymentMethod: string
  /** The receipts that are written off against the advance. */
  receipts: ReceiptShare[]
  /** The stored receipts, while the advance awaits approval. Their amounts count as open, since saving replaces them. */
  kept: ReceiptShare[]
}

/**
 * A new form field has to be added here as well if edits to it are to be noticed. The payee and
 * the files have their own functions, as they are not plain values.
 */
export const editedAdvance = editedIn<AdvanceDraft>(
  ['subject', 'amount', 'applyTime', 'repaymentTime', 'projectId', 'note'], { payee: editedPayee, fjList: editedFile },
)

const editedMoney = editedIn<LoanDraft>(['paymentId'], { receipts: editedReceipt })
/**
 * `kept` is in neither list, since it is not the user's input.
 */
export const editedLoan = (form: LoanDraft) => ({ ...editedAdvance(form), ...editedMoney(form) })

/**
 * The payee and the file list are created on each call, so forms do not share them.
 */
export const blankAdvance = (billType: Id): AdvanceDraft => ({
  billType, subject: '', amount: '', applyTime: timeNow(), repaymentTime: timeNow(), payee: newPayee(),
  projectId: '', projectName: '', note: '', fjList: [],
})

/** With `forMe`, the current user is the default payee. */
export const blankLoan = (billType: Id, forMe: boolean): LoanDraft =>
  ({ ...blankAdvance(billType), ...(forMe && { payee: payMe() }), paymentId: '', paymentMethod: '', receipts: [], kept: [] })

/** Converts a stored advance to form data. A copy has no id, subject, note or files. */
export function advanceOf(stored: Advance, copy: boolean): AdvanceDraft {
  const { loanId, billType, amount, applyTime, repaymentTime, projectId, projectName, subject, note, fjList } = stored
  // The record stores the payee in flat fields, while the form nests them in one object.
  const payee = newPayee({ kind: stored.reciverType, id: stored.reciverId, name: stored.reciver })
  const { relatedBankId, relatedBankName, relatedBankAccount, subId, subName } = stored
  // Added after `newPayee`, which is given only kind, id and name. Null or missing values become
  // empty strings.
  Object.assign(payee, {
    relatedBankId: relatedBankId ?? '', relatedBankName: relatedBankName ?? '', relatedBankAccount: relatedBankAccount ?? '',
    subId: subId ?? '', subName: subName ?? '',
  })
  // Both branches set `subject`, `note` and `fjList`, but only an edited advance gets its
  // `loanId`. A copy is thus sent with an empty id, while amount, times, payee and project carry
  // over.
  return {
    billType, amount, applyTime, repaymentTime, payee, projectId: projectId ?? '', projectName: projectName ?? '',
    ...(copy ? { subject: '', note: '', fjList: [] } : { loanId, subject, note: note ?? '', fjList: fjList ?? [] }),
  }
}

export function loanOf(stored: Advance, copy: boolean): LoanDraft {
  const { paymentId, paymentMethod, status } = stored
  // A record without receipts gives an empty list.
  const receipts = (stored.receiptsDetailList ?? []) as ReceiptShare[]
  // `receipts` is a new array, so adding or removing rows in the form leaves `kept` as it was. The
  // row objects are shared between the two, however. A copy takes over the receipts but has
  // nothing in `kept`, because saving it replaces no stored ones.
  return {
    ...advanceOf(stored, copy),
    paymentId: paymentId ?? '',
    paymentMethod: paymentMethod ?? '',
    receipts: [...receipts],
    kept: !copy && isWaiting(status) ? receipts : [],
  }
}

/** Request fields common to all advances. */
export const advanceOnWire = ({ payee, ...form }: AdvanceDraft, submit: boolean) => ({
  billType: form.billType,
  applyTime: dateFormat(form.applyTime, DATE_TIME),
  repaymentTime: dateFormat(form.repaymentTime, DATE_TIME),
  subject: form.subject,
  amount: form.amount,
  reciverId: payee.id,
  reciverType: payee.kind === EMPLOYEE ? EMPLOYEE : PARTNER,
  subId: payee.subId,
  relatedBankId: payee.relatedBankId,
  projectId: form.projectId,
  note: form.note,
  fjList: form.fjList,
  loanId: form.loanId ?? '',
  ownerId: useSession().userId,
  status: submit ? SUBMITTED : 1,
})

/**
 * Takes the loan's own fields out and leaves the rest to `advanceOnWire`. `kept` serves only the
 * form and is not sent. Each receipt is reduced to its id and the amount written off.
 */
export const loanOnWire = ({ paymentId, paymentMethod, receipts, kept: _kept, ...form }: LoanDraft, submit: boolean) => ({
  ...advanceOnWire(form, submit),
  paymentId,
  paymentMethod,
  tmq: true,
  receiptsDetailList: receipts.map(({ receivId, writeoffAmount }) => ({ receivId, writeoffAmount })),
})
