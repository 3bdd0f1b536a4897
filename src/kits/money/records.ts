import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'

/** Status of receipts and payments. */
export enum MoneyStatus {
  CONFIRMED = 1,
  ADJUSTED = 2,
  TAKEN_BACK = 3,
  AWAITING = 4,
  UNSENT = 5,
  REFUSED = 6,
}
export const { CONFIRMED, TAKEN_BACK, AWAITING, REFUSED } = MoneyStatus

export const moneyStatuses: Record<number, string> = {
  [CONFIRMED]: '已经确认',
  [MoneyStatus.ADJUSTED]: '已经调节',
  [TAKEN_BACK]: '已经取消',
  [AWAITING]: '未确认',
  [MoneyStatus.UNSENT]: '待提交',
  [REFUSED]: '已驳回',
}

/** Values of `isRecaiv` for write-offs. Any other value is an income category: its type or, in claims, its id. */
export const [OF_SETTLEMENT, OF_ADVANCE] = [0, -1]

export interface WriteOff {
  /** Missing until the receipt is stored. */
  detailId?: number
  /** Id of the settlement, income category or advance that the receipt is written off against. */
  receivableId: number
  settlementId?: number
  isRecaiv: number
  detailName: string
  reciverType: PartyKind
  writeoffAmount: number
  writeoffDate: string
  termName: string
  sellsOrderNo?: string
  receivableNo?: string
  billType?: number
  /** Open amount, only while the user chooses what to write off. */
  open?: number
}

/** Purpose of a receipt. */
export enum ReceiptKind {
  FOR_SALES = 1,
  DEPOSIT = 2,
  GUARANTEE = 3,
  FOR_OTHERS = 4,
  FROM_STAFF = 5,
  BORROWED = 6,
  FROM_SUPPLIER = 7,
  CAPITAL = 8,
  INVESTMENT_BACK = 9,
  BANK_LOAN = 10,
  OTHER = 11,
  LOWER_COSTS = 12,
  SHORT_INVESTMENT_BACK = 13,
  LONG_LOAN = 14,
  UNNAMED = 100,
}
export const { FOR_SALES, FROM_STAFF, BORROWED, FROM_SUPPLIER } = ReceiptKind

export const receiptTypes: Record<number, string> = {
  [FOR_SALES]: '销售回款',
  [ReceiptKind.DEPOSIT]: '押金',
  [ReceiptKind.GUARANTEE]: '保证金',
  [ReceiptKind.FOR_OTHERS]: '代收款项',
  [FROM_STAFF]: '员工还款',
  [BORROWED]: '收外借款',
  [FROM_SUPPLIER]: '供应商退款',
  [ReceiptKind.CAPITAL]: '投资款',
  [ReceiptKind.INVESTMENT_BACK]: '收回投资',
  [ReceiptKind.BANK_LOAN]: '收到贷款',
  [ReceiptKind.OTHER]: '其他款项',
  [ReceiptKind.LOWER_COSTS]: '冲减费用',
  [ReceiptKind.SHORT_INVESTMENT_BACK]: '收回短期投资',
  [ReceiptKind.LONG_LOAN]: '借入长期借款',
  [ReceiptKind.UNNAMED]: '其他',
}

/** All purposes, as items of a picker. */
export const offeredTypes = Object.entries(receiptTypes).map(([value, text]) => ({ value: Number(value) as ReceiptKind, text }))

/** Money that the company has received. */
export interface Receipt {
  receivId: number
  orderNo: string
  receivTime: string
  receivAmount: number
  paymentId?: number
  paymentMethod: string
  bankId: number
  accountName: string
  bankAccount: string
  skType: ReceiptKind | ''
  referNo: string
  reciverType: PartyKind
  relatedId: number
  relatedName: string
  subId: number | ''
  subName: string
  /** The employee who handles it. */
  rluserId: number
  rluserName: string
  projectId?: number
  projectName: string
  notWriteOff: number
  note: string
  fjList: Attachment[]
  list: WriteOff[]
}

/** A payment, with the documents that it pays. */
export interface Payment extends Approvable {
  paymentId: number | string
  userId?: number
  relatedName: string
  amount: number
  paymentMethod: string
  paymentDate: string
  openingBank: string
  bankAccount: string
  referNo: string
  orderNo: string
  subName: string
  list: {
    orderNo: string
    source: number
    targetId: number
    subAmount: number
    /** Unpaid amount of the document. */
    wfje: number
    note: string
  }[]
  note: string
  fjList: Attachment[]
}

/** The payments or receipts of a document, with their total. */
export interface Paid {
  paymentList: { paymentId?: number; orderNo: string; amount: number; status: number; paymentDate: string }[]
  payAmount: number
}

/** A write-off between an advance and a document. The `bill…` fields describe the other side: the document, or the advance. */
export interface WrittenOff {
  /** Id of the write-off; missing if it cannot be cancelled. */
  hxId?: number
  amount: number
  billId: number
  billNo: string
  /** Name of the kind of document. */
  billCategory: string
  writeOffDate: string
  createTime: string
}

export interface WriteOffs {
  writeOffList: WrittenOff[]
  writeOffAmount: number
}

/** A transfer between two accounts of the company. It takes effect once it is approved. */
export interface Transfer extends Approvable {
  transferId: number
  billNo: string
  status: TransferStatus
  userId: number
  applyTime: string
  reason: string
  amount: number
  /** The receiving account: id, bank (`inAccount`), name (`inAccountBank`) and number. */
  inId: number
  inAccount: string
  inAccountBank: string
  inAccountAccount: string
  /** The paying account. */
  outId: number
  outAccount: string
  outAccountBank: string
  outAccountAccount: string
  note: string
  fjList: Attachment[]
}

export enum TransferStatus {
  TRANSFER_DRAFT = 0,
  TRANSFER_WAITING = 2,
  TRANSFERRED = 3,
  TRANSFER_REJECTED = 5,
}
export const { TRANSFER_DRAFT, TRANSFER_WAITING, TRANSFERRED, TRANSFER_REJECTED } = TransferStatus
