import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'

export interface Receipt {
  receivId: number
  relatedName: string
  receivAmount: number
  paymentMethod: string
  receivTime: string
  accountName: string
  bankAccount: string
  referNo: string
  orderNo: string
  subName: string
  skType: number | ''
  rluserName: string
  projectName: string
  notWriteOff: number
  /** What it has been written off against. */
  list?: {
    detailName: string
    writeoffAmount: number
    writeoffDate: string
    /** 0 a settlement, -1 an advance; everything else is income without a document. */
    isRecaiv?: number
    receivableId?: number
    receivableNo?: string
    termName: string
  }[]
  note: string
  fjList?: Attachment[]
}

/** One payment order, with the documents that it pays. */
export interface Payment extends Approvable {
  paymentId: number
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
  list?: {
    orderNo: string
    source: number
    targetId: number
    subAmount: number
    /** What is still to be paid of the document. */
    wfje: number
    note: string
  }[]
  note: string
  fjList?: Attachment[]
}

/** Money that moves between two of the company's own accounts, once it is approved. */
export interface Transfer extends Approvable {
  transferId: number
  billNo: string
  status: number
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

export const TRANSFER_WAITING = 2
export const TRANSFERRED = 3
export const TRANSFER_REJECTED = 5
