import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { OmDocType } from '@/kits/contract/records'
import type { SpendingRecord } from '@/kits/spending/records'
import type { VoucherRow } from '@/kits/vouchers/records'
import type { Statuses } from '@/shell/status'

/** Kinds of reports. Values from 8 on are other expenses, whose types each company defines itself. */
export enum ReportKind {
  REIMBURSEMENT = 6,
  PURCHASE = 7,
  OTHER = 8,
}
export const { REIMBURSEMENT, PURCHASE, OTHER } = ReportKind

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

/** True while the report awaits approval. */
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

/** A term of the payment plan, with the amount that a settlement settles on it. */
export interface SettledTerm {
  settlementId: number
  settlementName: string
  typeName: string
  /** Share of the contract amount, as a fraction. */
  ratio: number
  /** The open and the settled amount of the term before this settlement. */
  shouldAmount: number
  alreadyAmount: number
  amount: number
  settlementTime: string
  /** "true" for terms of this settlement. While it can be edited, the list also contains the other open terms. */
  note: string
}

/** A request for payment: of staff expenses, of a purchase or of other expenses. */
export interface ExpenseReport extends Approvable {
  erId: number
  erNo: string
  erType: ReportKind
  typeName: string
  erCategory: ReportCategory
  status: ReportStatus
  erSubject: string
  /** The employee who claims the money or settles the purchase. The id is in `suserId` for settlements, otherwise in `userId`. */
  erName: string
  userId: number
  suserId: number
  deptId?: number
  deptName: string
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
  /** 2 if the report settles a purchase contract. */
  docType?: OmDocType
  /** Only for settlements: the purchase contract, its terms, and the write-off of a prepayment. */
  sellOrderId?: number
  sellsOrderNo: string
  settlements: SettledTerm[]
  writeOffAmount: number
  journalList: VoucherRow[]
}

export type ReportRow = Omit<ExpenseReport, 'esDetails' | 'settlements' | 'fjList' | 'journalList'> & {
  /** The same as `amount`, for the list of other expenses. */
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
  /** 1 if the term is settled automatically on its date. */
  autoSettlement: number
  autoSettlementStr: string
  amount: number
}
