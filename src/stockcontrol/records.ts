import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { AttributeRecord } from '@/kits/attributes/records'
import type { Statuses } from '@/shell/status'

export const TRANSFERRED = 1
export const TRANSFER_CANCELLED = 2
export const TRANSFER_WAITING = 3
export const TRANSFER_REJECTED = 4
export const TRANSFER_DRAFT = 5

export const transferStatuses: Statuses = {
  [TRANSFER_DRAFT]: { status: '待提交', meaning: 'waiting' },
  [TRANSFER_CANCELLED]: { status: '已取消', meaning: 'stopped' },
  [TRANSFER_REJECTED]: { status: '已驳回', meaning: 'refused' },
  [TRANSFER_WAITING]: { status: '审批中', meaning: 'waiting' },
  [TRANSFERRED]: { status: '已确认', meaning: 'done' },
}

export interface TransferLine {
  id?: number
  transferId?: number
  serviceId: number
  serviceNo: string
  serviceName: string
  specification: string
  serviceUnit: string
  openAttri: number
  transferQuantity: number
  transferPrice: number
  transferAmount: number
  attributeList?: AttributeRecord[]
  /** On hand where the goods arrive, and where they leave. */
  inStock?: number
  outStock?: number
}

/** Goods that change their warehouse, their project, or both. */
export interface StockTransfer extends Approvable {
  transferId: number
  transferNo: string
  transferDate: string
  status: number
  transferInWh: number
  inWhName: string
  transferOutWh: number
  outWhName: string
  inProjectId?: number
  inProjectName: string
  outProjectId?: number
  outProjectName: string
  /** Who moves the goods. */
  transferUser: number
  transfer: string
  transferAmount: number
  remarks: string
  attachments: Attachment[]
  createUser: number
  createUserName: string
  transferDetail: TransferLine[]
}

/** A transfer in the list. */
export interface TransferRow
  extends Pick<
    StockTransfer,
    | 'transferId' | 'transferNo' | 'transferDate' | 'inWhName' | 'outWhName' | 'transfer' | 'transferAmount' | 'status'
    | 'createUser'
  > {
  verifierUserId?: number | null
  verifierUserName: string
}
