import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { Statuses } from '@/shell/status'
import type { IncomeInvoice } from '../incoming/records'
import { editedInvoice } from '../incoming/rules'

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

/** A single expense. It is independent until a document, such as an expense report, includes it as a line. */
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
  /** The creator. */
  userId: number
  realName: string
  /** The payee. */
  skrType: PartyKind
  skrId: number
  reciver: string
  /** Name of the payee, only if that is a partner. */
  relatedName: string
  subId?: number | string
  invoiceId?: number
  invoiceType: number
  /** 1 entered by hand, 2 imported. */
  source: number
  content: string
  fjList: Attachment[]
  createTime: string
  /** The document that includes it as a line. */
  erId?: number
  /** The stock document that created it, or 0. */
  inventoryId: number
  /** The contract or the production order that bears the cost. */
  sellsOrderId?: number
  processId?: number
  /** The purchase contract line that it settles. Such a record only exists as a line of its settlement. */
  detailId?: number
}

/** True for a record that is not part of a document and was not created by one: its creator can edit and delete it. */
export const isLoose = ({ status, erId, inventoryId }: SpendingRecord) => status === PENDING && !erId && !inventoryId

/** A spending record in a form. A new one has no id and no status yet. `jxfp` is its invoice, which is sent with it. */
export type SpendingLine = Omit<Partial<SpendingRecord>, 'amount' | 'invoiceId'> & {
  amount?: number | string
  invoiceId?: number | string
  jxfp?: Partial<IncomeInvoice>
}

export const editedLine = editedIn<SpendingLine>([
  'amount', 'price', 'quantity', 'expensesDate', 'expensesType', 'projectId', 'deptId', 'serviceId', 'content', 'invoiceId',
], { jxfp: editedInvoice, fjList: editedFile }, 'recordId')
