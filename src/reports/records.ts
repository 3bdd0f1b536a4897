import type { ContractStatus } from '@/kits/contract/records'

/** What customers owe the company, or it owes its suppliers, by one of four groups. */
export interface Balance {
  /** The employee, department, partner or project; -1 where the documents name none. */
  rowId: number
  rowName?: string
  relatedName?: string
  deptName?: string
  realName?: string
  projectName?: string
  amount?: number
  endReceivable?: number
  /** As a fraction of the whole. */
  ratio: number
  relatedType?: number
  /** What the company owes names its group in a field of its own. */
  relatedId?: number
  projectId?: number
  deptId?: number
  userId?: number
}

/** How the balance of one group came about in a month, and how old it is. */
export interface Movement {
  rowName?: string
  [figure: string]: number | string | undefined
}

/** A document behind a figure. */
export interface ReportDocument {
  rowId: number
  rowName: string
  categoryName: string
  orderNo: string
  businessDate: string
  amount: number
}

/** What came in or went out for one group. */
export interface Flow {
  rowId: number | string
  categoryName?: string
  userName?: string
  deptName?: string
  projectName?: string
  relatedName?: string
  amount: number
  ratio: number
}

/** An account of the company in a time. */
export interface AccountFlow {
  bankName: string
  openingBank: string
  /** The number of the account. */
  bankId: string
  receivAmount: number
  payAmount: number
  amount: number
  /** What the journal knows of it. */
  companyBalance: number
  /** 2 where the journal and the bank disagree. */
  isDiff: number
}

export interface FundStatus {
  balance: number
  lr: number
  lc: number
  details?: AccountFlow[]
}

/** Invoices of one partner; what is still to be invoiced is known of customers only. */
export interface InvoiceSum {
  relatedName: string
  tax: number
  amount: number
  unInvoiceTax?: number
  unInvoiceAmount?: number
}

/** A line of the company's income statement. */
export interface StatementLine {
  typeName: string
  amountMonth: number
  amountYear: number
}

/** Income, spending and profit of one group. */
export interface Profit {
  serviceName?: string
  specification?: string
  deptName?: string
  realName?: string
  relatedName?: string
  projectName?: string
  expenseTypeName?: string
  inAmount?: number
  outAmount?: number
  grossProfit?: number
  /** As fractions. */
  grossProfitRate?: number
  ratio?: number
}

export interface ProfitSums {
  in: number
  out: number
  profit: number
}

/** What was received, delivered or signed by one group: always under the same name. */
export interface Achievement {
  realName?: string
  deptName?: string
  relatedName?: string
  receivAmount: number
  ratio: number
}

export interface AnalysisRow {
  rowId: number
  rowName: string
  specification?: string
  recordCount: number
  /** In per cent. */
  proportion: number
  recordAmount: number
}

/** A line of a contract behind such a row. */
export interface AnalysedLine {
  serviceName: string
  specification: string
  sellsOrderNo: string
  orderTime: string
  categoryName: string
  unit: string
  price: number
  amount: number
  taxRate: number
  tax: number
  projectName: string
  sellMan: string
  relatedName: string
}

export interface ContractType {
  groupId: number | string
  groupName: string
}

/** Contracts of one project group. */
export interface ExecutionGroup {
  groupId: number
  groupName: string
  projectNo: string
  orderNum: number
  amount: number
}

/** How far a contract has been carried out. */
export interface Execution {
  projectName: string
  signTime: string
  projectNo: string
  sellMan: string
  amount: number
  status: ContractStatus
  settleAmount: number
  unsettleAmount: number
  deliverAmount: number
  undeliverAmount: number
  invoiceAmount: number
  uninvoiceAmount: number
  receiveAmount: number
  unreceiveAmount: number
  reimburseAmount: number
  unreimburseAmount: number
  inbInvoiceAmount: number
  unInbInvoiceAmount: number
  payAmount: number
  unpayAmount: number
  profitDeliverAmount: number
  cashAmount: number
}
