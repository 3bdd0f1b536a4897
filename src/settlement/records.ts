import type { Approvable } from '@/components/approval/useApproval'
import { editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { AdvanceKind } from '@/payments/records'
import type { Statuses } from '@/shell/status'
import { BORROWED, FOR_SALES, receiptTypes, type MoneyStatus, type ReceiptKind } from '../kits/money/records'

/** A receivable settlement makes terms of a sales contract due; a refund returns settled amounts to the customer. */
export enum SettlementKind {
  RECEIVABLE = 1,
  REFUND = 2,
}
export const { RECEIVABLE, REFUND } = SettlementKind

export const kindName = (jstype: unknown) => (Number(jstype) === RECEIVABLE ? '应收单' : '退款单')

export enum SettlementStatus {
  DRAFT = 0,
  /** The customer has not paid yet. Refunds have the status `UNPAID` instead. */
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

/** A term of a contract's payment plan, with its open and settled amounts. */
export interface Term {
  settlementId: number
  sellsOrderId: number
  termName: string
  /** A fraction of the contract's amount. */
  ration: number
  amount: number
  /** The amount still to be settled. */
  wjamount: number
  /** The amount settled so far, less refunds. */
  yjamount: number
}

/** A line of a settlement: a term with the amount to settle or refund. */
export interface SettlementLine extends Term {
  /** The id of the line. Missing until the settlement is stored. */
  objId?: number | ''
  /** The amount to settle or refund. Responses have negative amounts for refunds. */
  objSettledAmount: number
  /** The maximum for `objSettledAmount`. */
  total?: number
  /** The amount of the term that is settled by all settlements together, less refunds. */
  totalSettledAmount?: number
}

export const editedLine = editedIn<SettlementLine>(['settlementId', 'objSettledAmount'], {}, 'settlementId')

/** The part of an earlier receipt that is written off against a settlement. */
export interface SettledReceipt {
  receivId: number
  orderNo: string
  writeoffAmount: number
}

/** A receivable settlement or a refund of a sales contract. */
export interface Settlement extends Approvable {
  receivableId: number
  receivableNo: string
  jstype: SettlementKind
  status: SettlementStatus
  subject: string
  receivableDate: string
  /** The date on which the payment is expected. */
  arrivalDate: string
  sellsOrderId: number
  sellsOrderNo: string
  relatedId: number
  relatedName: string
  relatedType: PartyKind
  subId: number | string
  subName: string
  /** The id of the term from which the settlement was created. */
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
  /** 1: entered by hand, 2: imported. */
  source: number
  /** 1: settling the contract also delivers it, 2: it is delivered by hand. */
  autoDeliver: number
}

/** A settlement in the list. */
export interface SettlementRow
  extends Pick<
    Settlement,
    | 'receivableId' | 'receivableNo' | 'jstype' | 'status' | 'subject' | 'relatedId' | 'relatedName' | 'relatedType' | 'subId'
    | 'sellsOrderId' | 'sellsOrderNo' | 'receivableDate' | 'amount' | 'userId'
  > {
  /** The name of the salesperson. */
  realName: string
  verifierUserId?: number | null
  verifierUserName: string
  taxRate: number
  /** The basis for invoices of the contract: 1 its lines, 2 its amount. */
  invoiceBase: number
}

/** The value of `autoSettlement` in terms that are settled automatically on their date. */
export const AUTOMATIC = 1

/** An unsettled term of a payment plan, with data of its contract. */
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
  /** 3: the amount is shown as negative. */
  billCategory: number
}

/** A receipt or payment for a settlement. */
export interface FundRecord {
  sfId: number
  /** 1: a receipt, any other value: a payment. */
  payType: number
  orderNo: string
  sfAcount: number
  status: MoneyStatus
  sfTime: string
  relatedName: string
}

export interface FundRecords {
  sfList: FundRecord[]
  /** The amount received or paid so far. */
  sfAmount: number
  /** The open amount. */
  notSfAmount: number
}

/** The kind of document for which a payment is expected. */
export enum CollectionKind {
  FROM_SETTLEMENT = 1,
  FROM_REPORT = 2,
  FROM_PRE_RECEIPT = 3,
}
export const { FROM_SETTLEMENT, FROM_REPORT, FROM_PRE_RECEIPT } = CollectionKind

/** A payment that the company still has to collect (待收款项). */
export interface Collection {
  recordId: number | string
  billCategory: CollectionKind
  billId: number
  billNo: string
  billDate: string
  typeName: string
  categoryName: string
  /** The id and name of the term, if a settlement is collected. */
  settlementId?: number
  settlementName?: string
  relatedName: string
  /** Negative for expense reports, in which an employee returns money. */
  amount: number
  bankName?: string
  bankAccount?: string
}

/** The amount to collect, as a positive number. */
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

/** The text of a receipt type in pre-receipts and claims. The default is 销售回款. */
export const receiptType = (code: unknown) =>
  Number(code) === BORROWED ? '外借款' : (receiptTypes[Number(code)] ?? receiptTypes[FOR_SALES])

/** A pre-receipt (预收款单): a payment that is expected before anything is settled. */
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
  /** The name of the employee in charge (经手人). */
  realName: string
  projectId: number | ''
  projectName: string
  fjList: Attachment[]
  createrId: number
  /** The receipt, once the payment has arrived. */
  receiv?: {
    receivId?: number
    amount: number
    status: number | string
    receivTime: string
    orderNo: string
    received: number
  } | null
  /** The documents that the payment was written off against. */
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

/** An incoming payment that the bank reports. An employee claims it (认领) by entering who has paid and for what. */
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

/** A settled term that is not fully paid. */
export interface OpenLine {
  receivableId: number
  receivableNo: string
  settlementId: number
  termName: string
  /** The open amount. */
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

/** A paid advance that is neither fully repaid nor written off. */
export interface OpenAdvance {
  loanId: number
  loanNo: string
  subject: string
  billType: AdvanceKind
  /** The open amount. */
  amount: number
  repaymentTime: string
}
