import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { Statuses } from '@/shell/status'

export const LOAN = 1
export const PREPAYMENT = 2
export const GUARANTEE = 4

const names = [
  '员工借款', '预付款', '押金', '保证金', '代垫款项', '客户退款', '外借款', '减资', '股权投资', '归还贷款', '其他款项', '短期投资', '归还长期借款',
]

/** The kinds of advances, by their codes from 1 on. */
export const advanceKinds = names.map((text, index) => ({ text, value: index + 1 }))

/** What an advance is for. */
export const kindName = (billType: unknown) => names[Number(billType) - 1] ?? '其他'

/** The rights to advances of a kind. */
export const rightsOf = (billType: unknown) =>
  Number(billType) === LOAN ? 'er:loan' : Number(billType) === PREPAYMENT ? 'es:prepay' : 'es:otherpay'

/** What the list of all kinds without a list of their own is asked for by. */
export const OTHERS = '0'

/** Whether the list of a kind, of the others or of all has advances of that kind. */
export function listHolds(list: unknown, billType: unknown) {
  const wanted = String(list ?? '')
  return !wanted || wanted === String(billType) || (wanted === OTHERS && ![LOAN, PREPAYMENT].includes(Number(billType)))
}

const forEveryone = advanceKinds.slice(3, 7)
const forFinance = advanceKinds.slice(3)

/** The kinds that the list of other payments offers for a new request. Capital movements are left to the finance roles. */
export const offeredKinds = (inFinance: boolean) => (inFinance ? forFinance : forEveryone)

export const DRAFT = 1
export const SUBMITTED = 2
export const IN_APPROVAL = 3
export const UNPAID = 4
export const PAID = 5
export const WRITTEN_OFF = 6
export const PARTLY_WRITTEN_OFF = 7
export const REJECTED = 8
export const CANCELLED = 10

/** It lies with its approvers. */
export const isWaiting = (status: unknown) => [SUBMITTED, IN_APPROVAL].includes(Number(status))

export const advanceStatuses: Statuses = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [SUBMITTED]: { status: '已提交', meaning: 'waiting' },
  [IN_APPROVAL]: { status: '审批中', meaning: 'waiting' },
  [UNPAID]: { status: '未付款', meaning: 'running' },
  [PAID]: { status: '全额付款', meaning: 'running' },
  [WRITTEN_OFF]: { status: '全部核销', meaning: 'done' },
  [PARTLY_WRITTEN_OFF]: { status: '部分核销', meaning: 'running' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
  9: { status: '已删除', meaning: 'stopped' },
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
  billType: number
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
  /** 1 an employee, 2 a partner. */
  reciverType: number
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
  status: number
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
export const REPORT = 1
export const ADVANCE = 2
export const SALES_REFUND = 3

/** A document with something still to be paid. */
export interface Payable {
  recordId: number
  billCategory: number
  billId: number
  billNo: string
  billDate: string
  typeName: string
  categoryName: string
  /** A refund to a customer comes with a minus. */
  amount: number
  /** 1 an employee, 2 a partner. */
  reciverType: number
  reciverId: number
  reciver: string
  userName: string
  bankName: string
  bankAccount: string
  relatedBankId: number | ''
}

/** Codes that payments and receipts share. */
export const CONFIRMED = 1
export const TAKEN_BACK = 3
export const AWAITING = 4
export const REFUSED = 6

/** What was paid needs no word in its list. */
export const orderStatuses: Statuses = {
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
  status: number
  verifierUserName: string
  userId: number
  /** The first of the documents that it pays. */
  billId: number
  billCategory: number
}
