import { codes } from '@/kits/contract/records'
import type { MoneyStatus } from '@/kits/money/records'
import type { OrderStatus } from '@/production/records'

export interface ContractType {
  categoryId: number
  categoryName: string
}

/** Progress of a sales contract: pairs of an amount that is done and an amount that is left. */
export interface SaleFigures {
  /** Settled, and not yet settled. */
  yjs: number
  wjs: number
  /** Delivered, and not yet delivered. */
  yjf: number | null
  wjf: number
  /** Invoiced, and not yet invoiced. */
  ykp: number
  wkp: number
  /** Received, and not yet received (less refunds to be paid). */
  ysk: number
  wsk: number
  /** Received, less refunds already paid. */
  yskinfo: number
  /** Spending on its project: booked, and not yet booked. */
  ybx: number
  dbx: number
  /** Payments for its purchases: paid, and not yet paid. */
  yfk: number
  wfk: number
  /** Incoming invoices of its purchases: received, and not yet received. */
  ysp: number
  wsp: number
  /** The tax rate, a fraction. */
  sl?: number
}

export interface DeliveryLine {
  serviceName: string
  specification: string
  /** Delivered quantity and amount. */
  trueRecordUnit: number
  trueRecordAmount: number
  /** Quantity and amount to be delivered in total. */
  recordUnit: number
  recordAmount: number
  /** Quantity and amount not yet delivered. */
  recordUndeliverUnit: number
  recordUndeliverAmount: number
}

/** A receipt from the customer, or a refund to the customer. */
export interface MoneyRow {
  orderNo: string
  referNo: string
  status: MoneyStatus
  relatedName?: string
  receivTime?: string
  receivAmount?: number
  relatedId?: number
  receivId?: number
  reciver?: string
  paymentDate?: string
  subAmount?: number
}

export interface PurchaseLine {
  serviceName: string
  specification: string
  /** Number of the purchase contract. */
  sellsOrderNo: string
  sellsOrderId: number
  price: number
  quantity: number
  amount: number
  unSettlementAmount: number
  settlementAmount: number
}

export interface WorkOrder {
  processId: number
  processNo: string
  processTime: string
  processSummary: string
  serviceNo: string
  serviceName: string
  specification: string
  plannedQuantity: number
  actualQuantity?: number | null
  status: OrderStatus
}

export interface IncomeInvoiceRow {
  invoiceNo: string
  orelatedName: string
  invoiceMoney: number
  rate: number
  invoiceDate: string
  status: number
}

/** An advance or a receipt that belongs to the contract. */
export interface RelatedDocument {
  docCate: string
  /** 1 for an advance, any other value for a receipt. */
  docCateType: number
  docAmount: number
  nwoDocAmount: number
  createDate: string
  docType: string
  docNo: string
  relatedName: string
  note: string
  relatedId?: number
  receivId?: number
}

export const moneyStatus = codes({ 1: '已经确认', 2: '已经调节', 3: '已经取消', 4: '未确认' })
export const invoiceStatus = codes({
  0: '已提交', 1: '已开票', 2: '已快递', 3: '已签收', 4: '已登记', 5: '已收票', 6: '已认证', 7: '待提交', 8: '取消认证',
  9: '已作废', 10: '开票中',
})
export const incomeInvoiceStatus = codes({ 4: '已登记', 5: '已收票', 6: '已认证' })
export const workOrderStatus = codes({
  [-1]: '待提交', 0: '审批中', 1: '生产中', 2: '待完工', 3: '已完工', 4: '已驳回', 5: '待返工', 7: '已驳回', 99: '已取消',
})
