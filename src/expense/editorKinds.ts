import type { ChainSettings } from '@/components/approval/useApproverChain'
import { PURCHASE, REIMBURSEMENT, OTHER, type ReportKind } from './records'

/** What is different about a kind of reports in its editor. */
export interface EditorKind {
  approvers: Omit<ChainSettings, 'kind'>
  erType: ReportKind
  typeName: string
  /** What its date and its person are called. */
  date: string
  person: string
  /** Whoever writes it is that person. */
  ownPerson?: boolean
  /** Under which name that person travels. */
  personField: 'userId' | 'suserId'
  project: string
  /** The user claims the money for himself unless somebody else is chosen. */
  forMe?: boolean
  /** It says how it will be paid. */
  method?: boolean
  /** Without a line nothing can be saved. */
  needsLines?: boolean
  /** Records that wait to be claimed can be taken over. */
  importable?: boolean
  /** Sellers of invoices from the pool are one-off units unless the user says otherwise. */
  oneOffSellers?: boolean
  /** The most characters of its subject. */
  subjectLength?: number
  /** It settles a contract, which says who is paid for what. */
  byContract?: boolean
  /** The older forms are submitted with a number and a date in an open month, and tell whose turn it is. */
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

/** Its terms follow in a step of their own. */
export const steppedReport: EditorKind = { ...purchaseByContract, ...older }

export const steppedSettlement: EditorKind = { ...steppedReport, date: '报销日期', person: '报销人', ownPerson: false }
