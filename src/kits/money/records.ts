import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'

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
