import type { ContractStatus } from '@/kits/contract/records'

/** Receivables or payables of one employee, department, partner or project. */
export interface Balance {
  /** Id of the employee, department, partner or project; -1 for documents without one. */
  rowId: number
  rowName?: string
  relatedName?: string
  deptName?: string
  realName?: string
  projectName?: string
  amount?: number
  endReceivable?: number
  /** Share of the total, as a fraction. */
  ratio: number
  relatedType?: number
  /** Payables have the id of the group in one of these fields. */
  relatedId?: number
  projectId?: number
  deptId?: number
  userId?: number
}

/** Movements of one group's balance in a month, and its ageing. */
export interface Movement {
  rowName?: string
  [figure: string]: number | string | undefined
}

/** A document that is part of a reported amount. */
export interface ReportDocument {
  rowId: number
  rowName: string
  categoryName: string
  orderNo: string
  businessDate: string
  amount: number
}

/** Inflow or outflow of one group. */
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

/** Inflow, outflow and balance of one company account in a period. */
export interface AccountFlow {
  bankName: string
  openingBank: string
  /** Account number, not an id. */
  bankId: string
  receivAmount: number
  payAmount: number
  amount: number
  /** Balance according to the company's journal. */
  companyBalance: number
  /** 2 if the journal differs from the bank statement. */
  isDiff: number
}

export interface FundStatus {
  balance: number
  lr: number
  lc: number
  details?: AccountFlow[]
}

/** Invoice totals of one partner. Amounts still to be invoiced exist only for customers. */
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
  /** A fraction. */
  grossProfitRate?: number
  /** Share of the total, as a fraction. */
  ratio?: number
}

export interface ProfitSums {
  in: number
  out: number
  profit: number
}

/** Amount received, delivered or signed by one group. The server always calls it `receivAmount`. */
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
  /** Share of the total, in percent. */
  proportion: number
  recordAmount: number
}

/** A contract line that is part of an `AnalysisRow`. */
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

/** Progress of a contract. */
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
