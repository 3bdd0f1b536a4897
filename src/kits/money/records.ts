import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'

/** What a receipt is written off against. Income categories have the code of their type, or their own id. */
export const [OF_SETTLEMENT, OF_ADVANCE] = [0, -1]

export interface WriteOff {
  /** Missing until the receipt is stored. */
  detailId?: number
  /** The settlement, the income category or the advance. */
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
  /** What is open of it, while it is being chosen. */
  open?: number
}

/** What a receipt was for. */
export const receiptTypes: Record<number, string> = {
  1: '销售回款',
  2: '押金',
  3: '保证金',
  4: '代收款项',
  5: '员工还款',
  6: '收外借款',
  7: '供应商退款',
  8: '投资款',
  9: '收回投资',
  10: '收到贷款',
  11: '其他款项',
  12: '冲减费用',
  13: '收回短期投资',
  14: '借入长期借款',
  100: '其他',
}

/** All of them, as they are offered. */
export const offeredTypes = Object.entries(receiptTypes).map(([value, text]) => ({ value: Number(value), text }))

/** A receipt: what somebody has paid to the company. */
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
  skType: number | ''
  referNo: string
  reciverType: PartyKind
  relatedId: number
  relatedName: string
  subId: number | ''
  subName: string
  /** Who handles it. */
  rluserId: number
  rluserName: string
  projectId?: number
  projectName: string
  notWriteOff: number
  note: string
  fjList: Attachment[]
  list: WriteOff[]
}

/** One payment order, with the documents that it pays. */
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
    /** What is still to be paid of the document. */
    wfje: number
    note: string
  }[]
  note: string
  fjList: Attachment[]
}

/** The payments of a document, or what came back of it, and what they come to. */
export interface Paid {
  paymentList: { paymentId?: number; orderNo: string; amount: number; status: number; paymentDate: string }[]
  payAmount: number
}

/** A part of an advance that was set against a document, with that document or, seen from there, with the advance. */
export interface WrittenOff {
  /** Missing where it cannot be taken back. */
  hxId?: number
  amount: number
  billId: number
  billNo: string
  /** What the user calls such a document. */
  billCategory: string
  writeOffDate: string
  createTime: string
}

export interface WriteOffs {
  writeOffList: WrittenOff[]
  writeOffAmount: number
}

/** Money that moves between two of the company's own accounts, once it is approved. */
export interface Transfer extends Approvable {
  transferId: number
  billNo: string
  status: TransferStatus
  userId: number
  applyTime: string
  reason: string
  amount: number
  /** The account that receives: its bank, its name and its number. */
  inId: number
  inAccount: string
  inAccountBank: string
  inAccountAccount: string
  /** The account that pays. */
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
