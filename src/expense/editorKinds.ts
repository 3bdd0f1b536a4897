import type { ChainSettings } from '@/components/approval/useApproverChain'
import { PURCHASE, REIMBURSEMENT, OTHER, type ReportKind } from './records'

/** Configures the editor for a kind of report. */
export interface EditorKind {
  approvers: Omit<ChainSettings, 'kind'>
  erType: ReportKind
  typeName: string
  /** Labels of the date and the person. */
  date: string
  person: string
  /** The person is always the creator. */
  ownPerson?: boolean
  /** The request field for the id of the person. */
  personField: 'userId' | 'suserId'
  project: string
  /** The current user is the default payee. */
  forMe?: boolean
  /** Shows the payment method. */
  method?: boolean
  /** At least one line is required. */
  needsLines?: boolean
  /** Existing records can be imported as lines. */
  importable?: boolean
  /** For invoices from the pool, 一次性单位 is the default choice for the seller. */
  oneOffSellers?: boolean
  /** Maximum length of the subject. */
  subjectLength?: number
  /** Settles a contract, which determines the payee and the lines. */
  byContract?: boolean
  /** An older form: checks number and accounting period before saving, and offers to notify the approvers afterwards. */
  older?: boolean
}

const expense = {
  date: '报销日期', person: '报销人', personField: 'userId', project: '关联项目',
  approvers: { addedFirst: true, keepsCopies: true }, forMe: true, method: true, needsLines: true, importable: true,
} as const

export const reimbursement: EditorKind = { ...expense, erType: REIMBURSEMENT, typeName: '费用报销' }

export const otherExpense: EditorKind = { ...expense, erType: OTHER, typeName: '', oneOffSellers: true }

const purchase = {
  approvers: { addedFirst: true }, erType: PURCHASE, typeName: '采购',
  date: '结算日期', person: '结算人', personField: 'suserId', subjectLength: 14,
} as const

export const purchaseWithoutContract: EditorKind = { ...purchase, project: '归属项目' }

export const purchaseByContract: EditorKind = { ...purchase, project: '关联项目', byContract: true, ownPerson: true }

const older = {
  approvers: { fixedApprovers: true }, subjectLength: 14, older: true, needsLines: false, method: false, ownPerson: true,
} as const

export const olderReport: EditorKind = { ...reimbursement, ...older }

export const olderSettlement: EditorKind = { ...purchaseWithoutContract, ...older, forMe: true, importable: true }

/** The terms are linked in a second step. */
export const steppedReport: EditorKind = { ...purchaseByContract, ...older }

export const steppedSettlement: EditorKind = { ...steppedReport, date: '报销日期', person: '报销人', ownPerson: false }
