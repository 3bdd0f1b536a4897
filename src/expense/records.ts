import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { OmDocType } from '@/kits/contract/records'
import type { SpendingRecord } from '@/kits/spending/records'
import type { VoucherRow } from '@/kits/vouchers/records'
import type { Statuses } from '@/shell/status'

/** Kinds of reports. Each from 8 on is one of the company's own, for whatever else it pays. */
export enum ReportKind {
  REIMBURSEMENT = 6,
  PURCHASE = 7,
  OTHER = 8,
}
export const { REIMBURSEMENT, PURCHASE, OTHER } = ReportKind

/** A report, or the refund of one. */
export enum ReportCategory {
  REPORT = 1,
  REFUND = 3,
}
export const { REPORT, REFUND } = ReportCategory

export enum ReportStatus {
  DRAFT = 1,
  SUBMITTED = 2,
  IN_APPROVAL = 3,
  REJECTED = 4,
  UNPAID = 5,
  PARTLY_PAID = 6,
  PAID = 7,
  CANCELLED = 8,
  ON_HOLD = 9,
}
export const { DRAFT, SUBMITTED, IN_APPROVAL, REJECTED, UNPAID, PARTLY_PAID, PAID, CANCELLED, ON_HOLD } = ReportStatus

/** It lies with its approvers. */
export const isWaiting = (status?: ReportStatus) => status === SUBMITTED || status === IN_APPROVAL

export const reportStatuses: Statuses<ReportStatus> = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [SUBMITTED]: { status: '已提交', meaning: 'waiting' },
  [IN_APPROVAL]: { status: '审批中', meaning: 'waiting' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
  [UNPAID]: { status: '未付款', meaning: 'running' },
  [PARTLY_PAID]: { status: '部分付款', meaning: 'running' },
  [PAID]: { status: '全额付款', meaning: 'done' },
  [CANCELLED]: { status: '已取消', meaning: 'stopped' },
  [ON_HOLD]: { status: '暂挂', meaning: 'stopped' },
}

/** What a settlement takes of a term of its contract's payment plan. */
export interface SettledTerm {
  settlementId: number
  settlementName: string
  typeName: string
  /** A fraction of the contract. */
  ratio: number
  /** What was left of the term, and what others had settled of it. */
  shouldAmount: number
  alreadyAmount: number
  amount: number
  settlementTime: string
  /** "true" where the settlement takes something; the other open terms stand beside it while it can be changed. */
  note: string
}

/** What the company is to pay to somebody: expenses of its staff, a purchase, or anything else. */
export interface ExpenseReport extends Approvable {
  erId: number
  erNo: string
  erType: ReportKind
  typeName: string
  /** 1 a report, 3 the refund of one. */
  erCategory: ReportCategory
  status: ReportStatus
  erSubject: string
  /** Who claims the money, or settles the purchase. Settlements name the person in `suserId`, all others in `userId`. */
  erName: string
  userId: number
  suserId: number
  deptId?: number
  deptName: string
  /** Who wrote it. */
  createrId: number
  createTime: string
  expectedPaymentTime: string
  payeeType: PartyKind
  payeeId: number
  payee: string
  subId?: number | string
  subName: string
  relatedBankId?: number | string
  relatedBankName: string
  relatedBankAccount: string
  paymentId?: number
  paymentMethod: string
  projectId?: number
  projectName: string
  explanation: string
  note: string
  amount: number
  fjList: Attachment[]
  /** 1 entered by hand, 2 imported. */
  source: number
  esDetails: { list: SpendingRecord[] }
  /** 2 where it settles a purchase contract. */
  docType?: OmDocType
  /** The purchase contract that it settles: its terms, and the prepayment that is written off. */
  sellOrderId?: number
  sellsOrderNo: string
  settlements: SettledTerm[]
  writeOffAmount: number
  journalList: VoucherRow[]
}

/** A report as lists show it. */
export type ReportRow = Omit<ExpenseReport, 'esDetails' | 'settlements' | 'fjList' | 'journalList'> & {
  /** The amount under the name that lists of other expenses know. */
  eramount: number
  verifierUserId?: number | null
  verifierUserName: string
  wfvtId?: number | null
  bankName: string
  bankAccount: string
}

/** A term of a purchase contract that is still to be settled. */
export interface OpenTerm {
  settlementId: number
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAbstract: string
  relatedName: string
  /** The purchaser. */
  realName: string
  /** 1: it is settled by itself on its day. */
  autoSettlement: number
  autoSettlementStr: string
  amount: number
}
