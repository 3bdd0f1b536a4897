import type { ReportStatus } from '@/expense/records'
import { codes, contractStatuses, DONE } from '@/kits/contract/records'
import type { MoneyStatus } from '@/kits/money/records'

/** How far a purchase contract has been carried out: what has been done and what is left of it. */
export interface PurchaseFigures {
  /** Settled; booked as expenses. */
  yjs: number
  wjs: number
  ybx: number
  dbx: number
  /** In stock, of what is due to come. */
  yrk: number
  osa?: number
  /** Invoiced; paid. */
  ykp: number
  wkp: number
  ysk: number
  wsk: number
}

/** A term of the payment plan with the documents that settled it or paid it ahead. */
export interface SettledTerm {
  erId?: number | null
  loanId?: number | null
  /** Which of the numbers are expense reports; the others are advances. */
  isErNoList?: { billNo: string; isErNo: boolean }[] | null
}

/** Money paid for the contract, or given back by the supplier. */
export interface PaymentRow {
  orderNo: string
  subAmount: number
  paymentDate: string
  /** The document that it was paid for: 1 a payment, 2 an expense report, 3 an advance. */
  referNo: string
  referType: number
  referId: number
  status: MoneyStatus
  isPay: boolean
  receivPayId: number
}

export interface ReportRow {
  erId: number
  erNo: string
  typeName: string
  amount: number
  createTime: string
  status: ReportStatus
  realName: string
}

export interface StockRow {
  serviceName: string
  specification: string
  /** In stock, and still to come. */
  quantity: number
  unQuantity: number
  price: number
  amount: number
}

/** A material of the products on a contract. */
export interface Material {
  serviceId: number
  serviceName: string
  serviceNo: string
  specification: string
  /** How much of it is needed. */
  dosage: number
  cost: number
  taxRate: number
  unit: string
  note1?: number
  createTime?: string
}

/** A purchase contract that is through counts as closed, a sales contract as completed. */
export const purchaseStatuses: typeof contractStatuses = { ...contractStatuses, [DONE]: { status: '已完结', meaning: 'done' } }

export const reportStatus = codes({
  1: '待提交', 2: '已提交', 3: '审批中', 4: '已驳回', 5: '已审批', 6: '部分付款', 7: '全额付款', 8: '已取消', 9: '暂挂',
})
export const paymentStatus = codes({ 1: '已经确认', 2: '已经调节', 3: '已经取消' })
export const invoiceProgress = codes({
  1: '已提交', 2: '已开票', 3: '已快递', 4: '已签收', 5: '已登记', 6: '已认证', 7: '取消签收', 8: '取消认证', 9: '作废',
  10: '开票中',
})
