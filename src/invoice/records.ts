import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import { isOneOf, statusOf, type Statuses } from '@/shell/status'

/** An application is for amounts of certain sales contracts, or for an amount without contracts. */
export enum ApplicationKind {
  BY_CONTRACT = 1,
  BY_AMOUNT = 2,
}
export const { BY_CONTRACT, BY_AMOUNT } = ApplicationKind

/** Special invoices (专票) require the buyer's address, phone, bank and account. */
export enum InvoiceType {
  PAPER_SPECIAL = 1,
  PAPER_PLAIN = 2,
  ELECTRONIC_PLAIN = 3,
  ELECTRONIC_SPECIAL = 4,
}
export const { PAPER_SPECIAL, PAPER_PLAIN, ELECTRONIC_PLAIN, ELECTRONIC_SPECIAL } = InvoiceType

export const invoiceTypes = [
  { value: PAPER_SPECIAL, text: '纸质专票' },
  { value: ELECTRONIC_SPECIAL, text: '电子专票' },
  { value: PAPER_PLAIN, text: '纸质普票' },
  { value: ELECTRONIC_PLAIN, text: '电子普票' },
]
export const typeText = (code: unknown) => invoiceTypes.find(({ value }) => value === Number(code))?.text
/** Options of the list filter. */
export const typeOptions = [
  { label: '全部', value: '' },
  { label: '纸质专票', value: '1' },
  { label: '纸质普票', value: '2' },
  { label: '电子普票', value: '3' },
]

export const isSpecial = (type: unknown) => isOneOf(Number(type), PAPER_SPECIAL, ELECTRONIC_SPECIAL)
export const isElectronic = (type: unknown) => isOneOf(Number(type), ELECTRONIC_PLAIN, ELECTRONIC_SPECIAL)

export enum ApplicationStatus {
  APPROVED = 0,
  INVOICED = 1,
  SENT = 2,
  RECEIVED = 3,
  COMPLETED = 4,
  DRAFT = 7,
  CANCELLED = 9,
  INVOICING = 10,
  WAITING = 11,
  REJECTED = 12,
}
export const {
  APPROVED, INVOICED, SENT, RECEIVED, COMPLETED, DRAFT, CANCELLED, INVOICING, WAITING, REJECTED,
} = ApplicationStatus

/** Statuses in which the creator can edit or delete the application. */
export const CHANGEABLE = [DRAFT, WAITING, REJECTED]

const statuses: Statuses<ApplicationStatus> = {
  [APPROVED]: { status: '待开票', meaning: 'running' },
  [INVOICED]: { status: '已开票', meaning: 'done' },
  [SENT]: { status: '已快递', meaning: 'done' },
  [RECEIVED]: { status: '已签收', meaning: 'done' },
  [COMPLETED]: { status: '已完成', meaning: 'done' },
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [CANCELLED]: { status: '已取消', meaning: 'stopped' },
  [INVOICING]: { status: '开票中', meaning: 'running' },
  [WAITING]: { status: '待审批', meaning: 'waiting' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
}

/** An application cancelled after the invoice was issued is shown as 已作废 (void). */
export const applicationStatus = ({ status, invoiceDate }: Pick<Application, 'status' | 'invoiceDate'>) => ({
  ...statusOf(statuses, status), ...(status === CANCELLED && invoiceDate && { status: '已作废' }),
})

/** Registration uses other labels for some statuses. */
export const registrationStatuses: Partial<Statuses<ApplicationStatus>> = {
  [APPROVED]: { status: '已提交', meaning: 'waiting' },
  [INVOICED]: { status: '已开票', meaning: 'done' },
  [SENT]: { status: '已快递', meaning: 'done' },
  [RECEIVED]: { status: '已签收', meaning: 'done' },
  [CANCELLED]: { status: '已作废', meaning: 'stopped' },
  [INVOICING]: { status: '开票中', meaning: 'running' },
}

/** The amount invoiced for one contract. */
export interface ApplicationLine {
  sellsOrderId: number
  sellsOrderNo: string
  /** The amount in this application. */
  currentInvoice: number
  /** The name of the contract type, which the invoice shows as its subject. */
  content: string
  categoryName: string
  /** The settled amount of the contract, and the amount in all applications so far. */
  amount: number
  invoiceAmount: number
  /** The amount in earlier applications. If missing, `invoiceAmount` is shown. */
  yk?: number
}

export interface Application extends Approvable {
  invoiceId: number
  invoiceNo: string
  status: ApplicationStatus
  invoiceType: InvoiceType
  invoiceBase: ApplicationKind
  /** 0 standard, anything else urgent. */
  isurgent: number | string
  /** 1 by express, 2 handed over in person. */
  expressFlag: number | string
  userId: number
  relatedId: number
  /** The buyer's details on the invoice. */
  orelatedName: string
  orelatedNsrsbh: string
  orelatedLocation: string
  orelatedPhone: string
  orelatedBankName: string
  orelatedBankAccount: string
  invoiceMoney: number
  /** The tax rate as a fraction; null for applications by amount. */
  rate: number | null
  tax: number | string | null
  tia: ApplicationLine[] | null
  /** The recipient of the invoice. */
  username: string
  location: string
  postcode: string
  phone: string
  email: string
  content: string
  fjList: Attachment[]
  /** The issued invoice. */
  invoiceDate?: string
  invoiceCode?: string
  invoceNumber?: string
}

export interface ApplicationRow
  extends Pick<Application, 'invoiceId' | 'invoiceNo' | 'invoiceMoney' | 'status' | 'invoiceDate' | 'userId'> {
  createTime: string
  /** The applicant. */
  claimer: string
  verifierUserId?: number | null
}

export type RegistrationRow = Pick<
  Application, 'invoiceId' | 'invoiceNo' | 'invoiceMoney' | 'status' | 'invoiceType' | 'orelatedName' | 'orelatedNsrsbh'
> & { claimer: string }

/** A contract that is not fully invoiced. */
export interface OpenContract {
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAbstract: string
  /** The settled amount, and the amount in all applications so far. */
  rsAmount: number
  invoiceAmount: number
  amount: number
  orderType?: number
  categoryName: string
  omSellsOrderDeatils: { taxRate: number }[]
}
