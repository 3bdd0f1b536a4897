import type { ReportStatus } from '@/expense/records'
import { codes, contractStatuses, DONE } from '@/kits/contract/records'
import type { MoneyStatus } from '@/kits/money/records'

/** Progress of a purchase contract: pairs of an amount that is done and an amount that is left. */
export interface PurchaseFigures {
  /** Settled, and not yet settled. */
  yjs: number
  wjs: number
  /** Booked as expenses, and not yet booked. */
  ybx: number
  dbx: number
  /** Amount of the goods stocked in so far. */
  yrk: number
  /** Amount of all goods of the contract. */
  osa?: number
  /** Invoiced, and not yet invoiced. */
  ykp: number
  wkp: number
  /** Paid, and not yet paid. */
  ysk: number
  wsk: number
}

/** A plan term, with the expense reports that settle it and the advances that prepay it. */
export interface SettledTerm {
  erId?: number | null
  loanId?: number | null
  /** Document numbers. `isErNo` is true for expense reports and false for advances. */
  isErNoList?: { billNo: string; isErNo: boolean }[] | null
}

/** A payment for the contract, or a refund from the supplier. */
export interface PaymentRow {
  orderNo: string
  subAmount: number
  paymentDate: string
  /** Number of the document that was paid. */
  referNo: string
  /** Type of that document: 1 a payment, 2 an expense report, 3 an advance. */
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
  /** Quantity stocked in so far. */
  quantity: number
  /** Quantity not yet stocked in. */
  unQuantity: number
  price: number
  amount: number
}

/** A material of the products in a contract. */
export interface Material {
  serviceId: number
  serviceName: string
  serviceNo: string
  specification: string
  /** Required quantity. */
  dosage: number
  cost: number
  taxRate: number
  unit: string
  note1?: number
  createTime?: string
}

/** Same as for sales contracts, except that a finished purchase contract is called 已完结 instead of 已完成. */
export const purchaseStatuses: typeof contractStatuses = { ...contractStatuses, [DONE]: { status: '已完结', meaning: 'done' } }

export const reportStatus = codes({
  1: '待提交', 2: '已提交', 3: '审批中', 4: '已驳回', 5: '已审批', 6: '部分付款', 7: '全额付款', 8: '已取消', 9: '暂挂',
})
export const paymentStatus = codes({ 1: '已经确认', 2: '已经调节', 3: '已经取消' })
export const invoiceProgress = codes({
  1: '已提交', 2: '已开票', 3: '已快递', 4: '已签收', 5: '已登记', 6: '已认证', 7: '取消签收', 8: '取消认证', 9: '作废',
  10: '开票中',
})
