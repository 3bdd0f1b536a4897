import { editedIn } from '@/components/document/conflicts'
import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { AdvanceKind } from '@/payments/records'
import type { Statuses } from '@/shell/status'
import { BORROWED, FOR_SALES, receiptTypes, type MoneyStatus, type ReceiptKind } from '../kits/money/records'

/** A settlement makes terms of a sales contract due, or gives back what was settled on them. */
export enum SettlementKind {
  RECEIVABLE = 1,
  REFUND = 2,
}
export const { RECEIVABLE, REFUND } = SettlementKind

export const kindName = (jstype: unknown) => (Number(jstype) === RECEIVABLE ? '应收单' : '退款单')

export enum SettlementStatus {
  DRAFT = 0,
  /** A receivable waits for its money, a refund to be paid. */
  UNRECEIVED = 1,
  PARTLY_RECEIVED = 2,
  RECEIVED = 3,
  IN_APPROVAL = 4,
  UNPAID = 5,
  PAID = 6,
  REJECTED = 7,
}
export const { DRAFT, UNRECEIVED, PARTLY_RECEIVED, RECEIVED, IN_APPROVAL, UNPAID, PAID, REJECTED } = SettlementStatus

export const settlementStatuses: Statuses<SettlementStatus> = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [UNRECEIVED]: { status: '未收款', meaning: 'running' },
  [PARTLY_RECEIVED]: { status: '部分收款', meaning: 'running' },
  [RECEIVED]: { status: '全部收款', meaning: 'done' },
  [IN_APPROVAL]: { status: '审批中', meaning: 'waiting' },
  [UNPAID]: { status: '未付款', meaning: 'running' },
  [PAID]: { status: '已付款', meaning: 'done' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
}

/** A term of a contract's payment plan, with what is left of it. */
export interface Term {
  settlementId: number
  sellsOrderId: number
  termName: string
  /** A fraction of the contract's amount. */
  ration: number
  amount: number
  /** Still to be settled, and settled so far. */
  wjamount: number
  yjamount: number
}

/** What a settlement settles of a term or, with a minus on the wire, gives back. */
export interface SettlementLine extends Term {
  /** Missing until the settlement is stored. */
  objId?: number | ''
  objSettledAmount: number
  /** The most that this settlement could take. */
  total?: number
  totalSettledAmount?: number
}

export const editedLine = editedIn<SettlementLine>(['settlementId', 'objSettledAmount'], {}, 'settlementId')

/** What a settlement takes of a receipt that came in before. */
export interface SettledReceipt {
  receivId: number
  orderNo: string
  writeoffAmount: number
}

export interface Settlement extends Approvable {
  receivableId: number
  receivableNo: string
  jstype: SettlementKind
  status: SettlementStatus
  subject: string
  receivableDate: string
  /** When the money is expected. */
  arrivalDate: string
  sellsOrderId: number
  sellsOrderNo: string
  relatedId: number
  relatedName: string
  relatedType: PartyKind
  subId: number | string
  subName: string
  settlementId?: number
  settlementList: SettlementLine[]
  amount: number
  paymentId?: number
  paymentMethod: string
  note: string
  projectId?: number
  projectName: string
  fjList: Attachment[]
  receiptsDetailList: SettledReceipt[]
  userId: number
  /** 1 entered by hand, 2 imported. */
  source: number
  /** 1: settling delivers the contract, 2: it is delivered by hand. */
  autoDeliver: number
}

/** A settlement in the list. */
export interface SettlementRow
  extends Pick<
    Settlement,
    | 'receivableId' | 'receivableNo' | 'jstype' | 'status' | 'subject' | 'relatedId' | 'relatedName' | 'relatedType' | 'subId'
    | 'sellsOrderId' | 'sellsOrderNo' | 'receivableDate' | 'amount' | 'userId'
  > {
  /** The salesperson. */
  realName: string
  verifierUserId?: number | null
  verifierUserName: string
  taxRate: number
  /** What the contract is invoiced by: 1 its lines, 2 the amount. */
  invoiceBase: number
}

/** A term with this mark is settled by itself on its day. */
export const AUTOMATIC = 1

/** A term that waits to be settled, with its contract. */
export interface OpenPlan extends Pick<Term, 'settlementId' | 'sellsOrderId' | 'termName' | 'amount'> {
  sellsOrderAbstract: string
  sellsOrderNo: string
  settlementDate: string
  relatedId: number
  relatedName: string
  subId?: number
  subName: string
  realName: string
  autoSettlement: number
  autoSettlementStr: string
  /** 3: the amount counts negative. */
  billCategory: number
}

/** A receipt or payment on a settlement. */
export interface FundRecord {
  sfId: number
  /** 1 a receipt, anything else a payment. */
  payType: number
  orderNo: string
  sfAcount: number
  status: MoneyStatus
  sfTime: string
  relatedName: string
}

export interface FundRecords {
  sfList: FundRecord[]
  sfAmount: number
  notSfAmount: number
}

/** How what is to be received came about. */
export enum CollectionKind {
  FROM_SETTLEMENT = 1,
  FROM_REPORT = 2,
  FROM_PRE_RECEIPT = 3,
}
export const { FROM_SETTLEMENT, FROM_REPORT, FROM_PRE_RECEIPT } = CollectionKind

/** Something that the company still has to receive. */
export interface Collection {
  recordId: number | string
  billCategory: CollectionKind
  billId: number
  billNo: string
  billDate: string
  typeName: string
  categoryName: string
  settlementId?: number
  settlementName?: string
  relatedName: string
  /** Below 0 where an expense report gives money back. */
  amount: number
  bankName?: string
  bankAccount?: string
}

/** What comes in, whatever its sign on the way. */
export const toReceive = ({ billCategory, amount }: Collection) => (billCategory === FROM_REPORT ? -amount : amount)

export enum PreReceiptStatus {
  PRE_DRAFT = 0,
  PRE_REJECTED = 1,
  PRE_IN_APPROVAL = 2,
  PRE_UNRECEIVED = 3,
  PRE_RECEIVED = 4,
  PRE_PARTLY_USED = 5,
  PRE_USED = 6,
}
export const {
  PRE_DRAFT, PRE_REJECTED, PRE_IN_APPROVAL, PRE_UNRECEIVED, PRE_RECEIVED, PRE_PARTLY_USED, PRE_USED,
} = PreReceiptStatus

export const preReceiptStatuses: Statuses<PreReceiptStatus> = {
  [PRE_DRAFT]: { status: '待提交', meaning: 'waiting' },
  [PRE_REJECTED]: { status: '已驳回', meaning: 'refused' },
  [PRE_IN_APPROVAL]: { status: '审批中', meaning: 'waiting' },
  [PRE_UNRECEIVED]: { status: '未收款', meaning: 'running' },
  [PRE_RECEIVED]: { status: '未核销', meaning: 'running' },
  [PRE_PARTLY_USED]: { status: '部分核销', meaning: 'running' },
  [PRE_USED]: { status: '全部核销', meaning: 'done' },
}

/** What expected or claimed money is for, in the words of those screens; without a type it is for sales. */
export const receiptType = (code: unknown) =>
  Number(code) === BORROWED ? '外借款' : (receiptTypes[Number(code)] ?? receiptTypes[FOR_SALES])

/** Money that somebody is to pay before anything is settled. */
export interface PreReceipt extends Approvable {
  prepaidId: number
  prepaidNo: string
  status: PreReceiptStatus
  receivTime: string
  bankId: number
  accountName: string
  bankAccount: string
  receivAmount: number
  paymentId?: number
  paymentMethod: string
  skType?: ReceiptKind
  skTypeName: string
  referNo: string
  note: string
  relatedId: number | ''
  relatedName: string
  reciverType?: PartyKind
  subId: number | string
  subName: string
  rluserId: number
  /** Who handles it. */
  realName: string
  projectId: number | ''
  projectName: string
  fjList: Attachment[]
  createrId: number
  /** The money, once it is there. */
  receiv?: {
    receivId?: number
    amount: number
    status: number | string
    receivTime: string
    orderNo: string
    received: number
  } | null
  list?: {
    detailName: string
    writeoffAmount: number
    writeoffDate: string
    receivableNo?: string
    loanNo?: string
    sellsOrderAbstract?: string
    subject?: string
  }[]
}

export interface PreReceiptRow
  extends Pick<
    PreReceipt, 'prepaidId' | 'prepaidNo' | 'status' | 'skType' | 'receivTime' | 'relatedName' | 'note' | 'receivAmount'
  > {
  createUser: number
  verifierUserId?: number | null
  verifierUserName: string
}

export enum ClaimStatus {
  UNCLAIMED = 2,
  CLAIMED = 3,
  ADJUSTED = 6,
}
export const { UNCLAIMED, CLAIMED, ADJUSTED } = ClaimStatus

export const claimStatuses: Statuses<ClaimStatus> = {
  [UNCLAIMED]: { status: '待认领', meaning: 'waiting' },
  [CLAIMED]: { status: '已认领', meaning: 'done' },
  [ADJUSTED]: { status: '已认领调节', meaning: 'done' },
}

/** Money that the bank reports, until somebody says whose it is. */
export interface BankEntry {
  bjournalId: number
  inoutAmount: number
  journalTime: string
  referNo: string
  status: ClaimStatus
  relatedAccountname: string
  relatedBankname: string
  relatedBankaccount: string
  companyAccountname: string
  companyBankid: number
}

/** A settled term that still waits for money. */
export interface OpenLine {
  receivableId: number
  receivableNo: string
  settlementId: number
  termName: string
  /** What is open. */
  objSettledAmount: number
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAbstract: string
}

export interface IncomeCategory {
  categoryId: number
  categoryName: string
  categoryType: number
  accountingName: string
  categoryDescprition: string
}

/** An advance that was paid and is neither given back nor written off. */
export interface OpenAdvance {
  loanId: number
  loanNo: string
  subject: string
  billType: AdvanceKind
  /** What is open. */
  amount: number
  repaymentTime: string
}
