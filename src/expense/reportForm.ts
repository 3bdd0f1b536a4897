import { difference, fixed } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import { editedPayee, newPayee, payMe, type Payee } from '@/components/document/payee'
import type { Attachment } from '@/components/files/attachment'
import { EMPLOYEE, type Project } from '@/components/pick/records'
import type { InvoiceApplyOption } from '@/kits/incoming/records'
import { editedTerm, type TermShare } from '@/kits/shares/terms'
import { copiedLines, totalOf } from '@/kits/spending/lines'
import { editedLine, type SpendingLine } from '@/kits/spending/records'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { sameId, useSession } from '@/shell/session'
import type { EditorKind } from './editorKinds'
import type { ExpenseReport, ReportKind } from './records'

type Id = number | string

/** The form data of the report editor. */
export interface ReportDraft {
  erType: ReportKind
  typeName: string
  erNo: string
  erSubject: string
  createTime: string
  expectedPaymentTime: string
  /** The employee who claims the money or settles the purchase. */
  personId?: Id
  erName?: string
  deptId?: Id
  deptName?: string
  payee: Payee
  paymentId?: Id
  paymentMethod?: string
  projectId?: Id
  projectName?: string
  details: SpendingLine[]
  explanation: string
  note: string
  fjList: Attachment[]
  invoiceApplyOption?: InvoiceApplyOption
  /** Only for settlements of a contract: the contract, the amounts settled on its terms, and the write-off of a prepayment. */
  sellOrderId?: Id
  sellOrderNo?: string
  settlements: TermShare[]
  writeOffAmount: number
  /** Upper limits: for the write-off, and for the amount of each contract line by its `detailId`. */
  prepaid: number
  openLines: Record<string, number>
  /** The report as it was loaded. Fields that the form does not show are sent back unchanged. */
  stored: Partial<ExpenseReport>
}

export const editedReport = editedIn<ReportDraft>([
  'erType', 'erNo', 'erSubject', 'createTime', 'expectedPaymentTime', 'personId', 'deptId', 'paymentId', 'projectId',
  'explanation', 'note', 'sellOrderId',
], { payee: editedPayee, details: editedLine, settlements: editedTerm, fjList: editedFile })

const today = () => dateFormat(new Date())

export function blankReport({ erType, typeName, forMe }: EditorKind): ReportDraft {
  const { id, realName, deptId, deptName } = useSession().currentUser
  return {
    erType, typeName, erNo: '', erSubject: '', createTime: today(), expectedPaymentTime: today(), personId: id, erName: realName,
    deptId, deptName, payee: forMe ? payMe() : newPayee(), projectId: '', projectName: '', details: [], explanation: '', note: '',
    fjList: [], settlements: [], writeOffAmount: 0, prepaid: 0, openLines: {}, stored: {},
  }
}

function payeeOf({ payeeType, payeeId, payee, ...report }: ExpenseReport): Payee {
  const { subId, subName, relatedBankId, relatedBankName, relatedBankAccount } = report
  return Object.assign(newPayee({ kind: payeeType, id: payeeId || undefined, name: payee }), {
    subId: subId ? String(subId) : '', subName, relatedBankId, relatedBankName, relatedBankAccount,
  })
}

/** Converts a stored report to form data. A copy has no number, subject, note, files or contract. */
export function reportOf(stored: ExpenseReport, { personField }: EditorKind, copy = false): Partial<ReportDraft> {
  const lines = stored.esDetails?.list ?? []
  const settled = (stored.settlements ?? []).filter(({ amount }) => Number(amount))
  const { erType, typeName, erName, deptId, deptName, paymentId, paymentMethod, projectId, projectName, explanation } = stored
  const draft = {
    erType, typeName, erName, deptId, deptName, paymentId, paymentMethod, projectId, projectName,
    personId: stored[personField] ?? stored.userId, explanation: explanation ?? '',
    createTime: stored.createTime, expectedPaymentTime: stored.expectedPaymentTime,
    payee: payeeOf(stored),
  }
  if (copy) return { ...draft, details: copiedLines(lines) }
  return {
    ...draft,
    erNo: stored.erNo,
    erSubject: stored.erSubject,
    note: stored.note ?? '',
    fjList: stored.fjList ?? [],
    details: lines,
    sellOrderId: stored.sellOrderId,
    sellOrderNo: stored.sellsOrderNo,
    settlements: settled.map((term) => ({ ...term, termName: term.settlementName, inputAmount: term.amount })),
    // The amount not covered by terms is the write-off of a prepayment. If lines were deleted later, the terms exceed the
    // total: the write-off is 0 then, and the user has to link the terms again.
    writeOffAmount: stored.sellOrderId ? Math.max(difference(totalOf(lines), ...settled.map(({ amount }) => amount)), 0) : 0,
    prepaid: 0,
    openLines: {},
    stored,
  }
}

const contentOf = ({ amount, expensesType, expensesDate, projectId, content }: SpendingLine) =>
  [Number(amount), expensesType, dateFormat(expensesDate), projectId || '', content?.trim() ?? ''].join()

/**
 * Adds the ids of stored lines to new ones. After a lost answer, the server may have stored the new lines of the request, `sent`,
 * and would store them twice otherwise. A line that the user has corrected since gets the id of its first version.
 */
export function matchStoredLines(lines: SpendingLine[], sent: SpendingLine[], { esDetails }: ExpenseReport) {
  const saved = (esDetails?.list ?? []).filter((one) =>
    sent.some((line) => !line.recordId && contentOf(line) === contentOf(one)) &&
    !lines.some(({ recordId }) => sameId(recordId, one.recordId)))
  function withStoredId(line: SpendingLine, isSame: (one: SpendingLine) => boolean) {
    const stored = line.recordId ? undefined : saved.find(isSame)
    if (!stored) return line
    saved.splice(saved.indexOf(stored), 1)
    return { ...line, recordId: stored.recordId, erId: stored.erId }
  }
  // First the unchanged lines, so that only first versions of corrected lines are left.
  return lines
    .map((line) => withStoredId(line, (one) => contentOf(one) === contentOf(line)))
    .map((line) => withStoredId(line, () => true))
}

/** Moves the lines to the new project of the report, except lines with a different project, a contract or a work order. */
export const movedLines = ({ details, projectId: previous }: Pick<ReportDraft, 'details' | 'projectId'>, to: Project) =>
  details.map((line) => {
    const stays = line.sellsOrderId || line.processId || !sameId(line.projectId || 0, previous || 0)
    return stays ? line : { ...line, projectId: Number(to.projectId), projectName: to.projectName }
  })

/** Fields of a new report that the form does not show. */
const hiddenFields = {
  sellsOrderAbstract: '', relatedId: '', relatedName: '', relatedType: '', bz: '', taxRate: 0, userPermissions: [], esDetails: [],
  sevo: [],
}

export function reportOnWire(form: ReportDraft, kind: EditorKind, submit: boolean, ccList: object[]) {
  const {
    personId, payee, stored, createTime, expectedPaymentTime, settlements, writeOffAmount, prepaid: _most, openLines: _open,
    sellOrderId, sellOrderNo, ...rest
  } = form
  const total = totalOf(form.details)
  return {
    ...(stored.erId ? stored : hiddenFields),
    ...rest,
    userId: kind.personField === 'userId' ? personId : useSession().userId,
    [kind.personField]: personId,
    createTime: dateFormat(createTime, DATE_TIME),
    expectedPaymentTime: dateFormat(expectedPaymentTime, DATE_TIME),
    payee: payee.name ?? '',
    payeeId: payee.id ?? '',
    payeeType: payee.kind ?? '',
    subId: payee.kind === EMPLOYEE ? '' : payee.subId,
    subName: payee.subName,
    relatedBankId: payee.relatedBankId,
    relatedBankName: payee.relatedBankName,
    relatedBankAccount: payee.relatedBankAccount,
    amount: total ? fixed(total) : '0',
    ccList,
    ...(kind.byContract && {
      sellOrderId, sellOrderNo, writeOffAmount,
      settlements: settlements.map((term) => ({ ...term, amount: term.inputAmount, checked: true })),
    }),
    status: submit ? 2 : 1,
    source: 1,
    sourceSystem: 'Quorvel',
    documentTypeCode: 'QVL-ZCJL',
    ...(kind.older && { tmq: true }),
  }
}
