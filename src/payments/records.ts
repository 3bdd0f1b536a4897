import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import { isOneOf, type Statuses } from '@/shell/status'
import { AWAITING, REFUSED, TAKEN_BACK, type MoneyStatus } from '../kits/money/records'

/** What an advance is for. */
export enum AdvanceKind {
  LOAN = 1,
  PREPAYMENT = 2,
  DEPOSIT = 3,
  GUARANTEE = 4,
  PAID_FOR_OTHERS = 5,
  CUSTOMER_REFUND = 6,
  LENT = 7,
  CAPITAL_REDUCTION = 8,
  SHAREHOLDING = 9,
  LOAN_REPAYMENT = 10,
  OTHER = 11,
  SHORT_INVESTMENT = 12,
  LONG_LOAN_REPAYMENT = 13,
}
export const { LOAN, PREPAYMENT, GUARANTEE } = AdvanceKind

const names: Record<AdvanceKind, string> = {
  [LOAN]: '员工借款',
  [PREPAYMENT]: '预付款',
  [AdvanceKind.DEPOSIT]: '押金',
  [GUARANTEE]: '保证金',
  [AdvanceKind.PAID_FOR_OTHERS]: '代垫款项',
  [AdvanceKind.CUSTOMER_REFUND]: '客户退款',
  [AdvanceKind.LENT]: '外借款',
  [AdvanceKind.CAPITAL_REDUCTION]: '减资',
  [AdvanceKind.SHAREHOLDING]: '股权投资',
  [AdvanceKind.LOAN_REPAYMENT]: '归还贷款',
  [AdvanceKind.OTHER]: '其他款项',
  [AdvanceKind.SHORT_INVESTMENT]: '短期投资',
  [AdvanceKind.LONG_LOAN_REPAYMENT]: '归还长期借款',
}

/** The kinds of advances, in the order of their codes. */
export const advanceKinds = Object.entries(names).map(([value, text]) => ({ text, value: Number(value) as AdvanceKind }))

export const kindName = (billType: unknown) => names[Number(billType) as AdvanceKind] ?? '其他'

/** The rights to advances of a kind. */
export const rightsOf = (billType: unknown) =>
  Number(billType) === LOAN ? 'er:loan' : Number(billType) === PREPAYMENT ? 'es:prepay' : 'es:otherpay'

/** What the list of all kinds without a list of their own is asked for by. */
export const OTHERS = '0'

/** Whether the list of a kind, of the others or of all has advances of that kind. */
export function listHolds(list: unknown, billType: unknown) {
  const wanted = String(list ?? '')
  return !wanted || wanted === String(billType) || (wanted === OTHERS && !isOneOf(Number(billType), LOAN, PREPAYMENT))
}

const forEveryone = advanceKinds.slice(3, 7)
const forFinance = advanceKinds.slice(3)

/** The kinds that the list of other payments offers for a new request. Capital movements are left to the finance roles. */
export const offeredKinds = (inFinance: boolean) => (inFinance ? forFinance : forEveryone)

export enum AdvanceStatus {
  DRAFT = 1,
  SUBMITTED = 2,
  IN_APPROVAL = 3,
  UNPAID = 4,
  PAID = 5,
  WRITTEN_OFF = 6,
  PARTLY_WRITTEN_OFF = 7,
  REJECTED = 8,
  DELETED = 9,
  CANCELLED = 10,
}
export const {
  DRAFT, SUBMITTED, IN_APPROVAL, UNPAID, PAID, WRITTEN_OFF, PARTLY_WRITTEN_OFF, REJECTED, DELETED, CANCELLED,
} = AdvanceStatus

/** It lies with its approvers. */
export const isWaiting = (status?: AdvanceStatus) => status === SUBMITTED || status === IN_APPROVAL

export const advanceStatuses: Statuses<AdvanceStatus> = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [SUBMITTED]: { status: '已提交', meaning: 'waiting' },
  [IN_APPROVAL]: { status: '审批中', meaning: 'waiting' },
  [UNPAID]: { status: '未付款', meaning: 'running' },
  [PAID]: { status: '全额付款', meaning: 'running' },
  [WRITTEN_OFF]: { status: '全部核销', meaning: 'done' },
  [PARTLY_WRITTEN_OFF]: { status: '部分核销', meaning: 'running' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
  [DELETED]: { status: '已删除', meaning: 'stopped' },
  [CANCELLED]: { status: '已取消', meaning: 'stopped' },
}

/** What a prepayment takes of a term of its purchase contract. */
export interface PrepaidTerm {
  settlementId: number
  termName: string
  /** A fraction of the contract. */
  ration: number
  amount: number
  /** What was left of the term, and what others had settled of it. */
  shallBeAmount: number
  yjAmount: number
  settlementTime: string
  /** "true": the prepayment takes something of it. */
  note: string
}

/** A receipt that the money goes back against. */
interface ReturnedReceipt {
  receivId: number
  writeoffAmount: number
  orderNo?: string
}

/** A request for money ahead of a settlement, or outside one. */
export interface Advance extends Approvable {
  loanId: number
  loanNo: string
  billType: AdvanceKind
  /** The name of its kind. */
  djlx: string
  docType: number
  subject: string
  amount: number
  /** What was paid and has neither come back nor been written off. */
  nwoAmount: number
  applyTime: string
  repaymentTime: string
  createTime: string
  ownerId: number
  ownerName: string
  reciverType: PartyKind
  reciverId: number
  reciver: string
  subId: number | ''
  subName: string
  relatedBankId: number | ''
  relatedBankName: string
  relatedBankAccount: string
  paymentId: number | ''
  paymentMethod: string
  projectId: number | ''
  projectName: string
  sellOrderId?: number
  sellOrderNO: string
  settlementVO: PrepaidTerm[]
  receiptsDetailList: ReturnedReceipt[]
  invoiceId?: number
  note: string
  status: AdvanceStatus
  fjList: Attachment[]
}

/** An advance as lists show it. */
export interface AdvanceRow
  extends Pick<
    Advance,
    | 'loanId' | 'loanNo' | 'billType' | 'subject' | 'amount' | 'status' | 'createTime' | 'ownerId' | 'ownerName' | 'reciverId'
    | 'reciverType' | 'reciver'
  > {
  createrId: number
  /** The payee, where it is a partner. */
  relatedId: number | ''
  bankName: string
  bankAccount: string
  /** The account behind them. */
  relatedBankId: number | ''
  verifierUserId?: number | null
  verifierUserName: string
}

/** The category of what an advance was written off against, where money came in. */
export const RECEIPT = '收款单'

/** Kinds of documents that are paid. */
export enum PayableKind {
  REPORT = 1,
  ADVANCE = 2,
  SALES_REFUND = 3,
}
export const { REPORT, ADVANCE, SALES_REFUND } = PayableKind

/** A document with something still to be paid. */
export interface Payable {
  recordId: number
  billCategory: PayableKind
  billId: number
  billNo: string
  billDate: string
  typeName: string
  categoryName: string
  /** A refund to a customer comes with a minus. */
  amount: number
  reciverType: PartyKind
  reciverId: number
  reciver: string
  userName: string
  bankName: string
  bankAccount: string
  relatedBankId: number | ''
}

/** What was paid needs no word in its list. */
export const orderStatuses: Partial<Statuses<MoneyStatus>> = {
  [AWAITING]: { status: '待审批', meaning: 'waiting' },
  [REFUSED]: { status: '已驳回', meaning: 'refused' },
  [TAKEN_BACK]: { status: '已取消', meaning: 'stopped' },
}

/** A payment order as lists show it. */
export interface PaymentRow {
  sfId: number
  orderNo: string
  relatedName: string
  sfTime: string
  username: string
  sfAcount: number
  status: MoneyStatus
  verifierUserName: string
  userId: number
  /** The first of the documents that it pays. */
  billId: number
  billCategory: PayableKind
}
