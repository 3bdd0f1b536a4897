import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { Statuses } from '@/shell/status'
import type { IncomeInvoice } from '../incoming/records'

export enum RecordStatus {
  PENDING = 1,
  CLAIMED = 2,
  CLAIMING = 3,
}
export const { PENDING, CLAIMED, CLAIMING } = RecordStatus

export const recordStatuses: Statuses<RecordStatus> = {
  [PENDING]: { status: '待报销', meaning: 'waiting' },
  [CLAIMING]: { status: '报销中', meaning: 'running' },
  [CLAIMED]: { status: '已报销', meaning: 'done' },
}

/** What was spent on one thing. Records stay loose until a document gathers them as its lines. */
export interface SpendingRecord {
  recordId: number
  recordNo: string
  amount: number
  price?: number | string
  quantity?: number | string
  expensesType: number
  typeName: string
  expensesDate: string
  deptId?: number
  deptName: string
  projectId?: number
  projectName: string
  serviceId?: number
  serviceName: string
  status: RecordStatus
  /** The status as a text. */
  zt: string
  /** Who wrote it. */
  userId: number
  realName: string
  /** Who is paid. */
  skrType: PartyKind
  skrId: number
  reciver: string
  /** Of a partner only. */
  relatedName: string
  subId?: number | string
  invoiceId?: number
  /** The kind of its invoice. */
  invoiceType: number
  /** 1 entered by hand, 2 imported. */
  source: number
  content: string
  fjList: Attachment[]
  createTime: string
  /** The document that holds it. */
  erId?: number
  /** The stock document that brought it about, or 0. */
  inventoryId: number
  /** The contract or the work order that it was spent on. */
  sellsOrderId?: number
  processId?: number
  /** The line of a purchase contract that it settles. Such a record belongs to its settlement alone. */
  detailId?: number
}

/** Its creator can change and delete it: nothing holds it yet. */
export const isLoose = ({ status, erId, inventoryId }: SpendingRecord) => status === PENDING && !erId && !inventoryId

/** A record as a form writes it: a new one has neither id nor status, and brings its invoice along. */
export type SpendingLine = Omit<Partial<SpendingRecord>, 'amount' | 'invoiceId'> & {
  amount?: number | string
  invoiceId?: number | string
  jxfp?: Partial<IncomeInvoice>
}

export const editedLine = editedIn<SpendingLine>([
  'amount', 'price', 'quantity', 'expensesDate', 'expensesType', 'projectId', 'deptId', 'serviceId', 'content', 'invoiceId',
], { fjList: editedFile }, 'recordId')
