import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import { isOneOf, type Statuses } from '@/shell/status'
import { AWAITING, REFUSED, TAKEN_BACK, type MoneyStatus } from '../kits/money/records'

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

export const advanceKinds = Object.entries(names).map(([value, text]) => ({ text, value: Number(value) as AdvanceKind }))

export const kindName = (billType: unknown) => names[Number(billType) as AdvanceKind] ?? '其他'

/** Prefix of the permissions for a kind of advance. */
export const rightsOf = (billType: unknown) =>
  Number(billType) === LOAN ? 'er:loan' : Number(billType) === PREPAYMENT ? 'es:prepay' : 'es:otherpay'

/** The `billType` of the list for all kinds that have no separate list. */
export const OTHERS = '0'

/** Returns true if a list contains advances of a kind. The list may be for one kind, for `OTHERS` or for all kinds. */
export function listHolds(list: unknown, billType: unknown) {
  const wanted = String(list ?? '')
  return !wanted || wanted === String(billType) || (wanted === OTHERS && !isOneOf(Number(billType), LOAN, PREPAYMENT))
}

const forEveryone = advanceKinds.slice(3, 7)
const forFinance = advanceKinds.slice(3)

/** The kinds that can be created from the list of other payments. Only finance roles can create capital movements. */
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

/** True while the advance awaits approval. */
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

/** A term of the purchase contract, with the amount that a prepayment pays on it. */
export interface PrepaidTerm {
  settlementId: number
  termName: string
  /** Share of the contract amount, as a fraction. */
  ration: number
  amount: number
  /** The open and the settled amount of the term before this prepayment. */
  shallBeAmount: number
  yjAmount: number
  settlementTime: string
  /** "true" for terms of this prepayment. */
  note: string
}

/** A receipt that is written off against the advance. */
interface ReturnedReceipt {
  receivId: number
  writeoffAmount: number
  orderNo?: string
}

/** A request to pay money before or without a settlement: loans, prepayments, deposits and others. */
export interface Advance extends Approvable {
  loanId: number
  loanNo: string
  billType: AdvanceKind
  /** The name of the kind. */
  djlx: string
  docType: number
  subject: string
  amount: number
  /** The paid amount that has neither been paid back nor written off. */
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

export interface AdvanceRow
  extends Pick<
    Advance,
    | 'loanId' | 'loanNo' | 'billType' | 'subject' | 'amount' | 'status' | 'createTime' | 'ownerId' | 'ownerName' | 'reciverId'
    | 'reciverType' | 'reciver'
  > {
  createrId: number
  /** The payee, if it is a partner. */
  relatedId: number | ''
  bankName: string
  bankAccount: string
  relatedBankId: number | ''
  verifierUserId?: number | null
  verifierUserName: string
}

/** `billCategory` of a write-off against a receipt. */
export const RECEIPT = '收款单'

/** Kinds of documents that can be paid. */
export enum PayableKind {
  REPORT = 1,
  ADVANCE = 2,
  SALES_REFUND = 3,
}
export const { REPORT, ADVANCE, SALES_REFUND } = PayableKind

/** A document that is not fully paid. */
export interface Payable {
  recordId: number
  billCategory: PayableKind
  billId: number
  billNo: string
  billDate: string
  typeName: string
  categoryName: string
  /** Negative for refunds to customers. */
  amount: number
  reciverType: PartyKind
  reciverId: number
  reciver: string
  userName: string
  bankName: string
  bankAccount: string
  relatedBankId: number | ''
}

/** Status labels of payment orders. Paid orders have none, since they are the normal case in that list. */
export const orderStatuses: Partial<Statuses<MoneyStatus>> = {
  [AWAITING]: { status: '待审批', meaning: 'waiting' },
  [REFUSED]: { status: '已驳回', meaning: 'refused' },
  [TAKEN_BACK]: { status: '已取消', meaning: 'stopped' },
}

/** A row in the list of payment orders. */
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
  /** The first document that the order pays. */
  billId: number
  billCategory: PayableKind
}
