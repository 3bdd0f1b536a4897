/*
 * Binds the addresses of the report endpoints to the row types in `records`. List endpoints go
 * through `pages`, which is given the address once, while the totals and the fund status are
 * single requests that take their parameters directly. Some addresses serve two exports with
 * different row types; there the type argument is a promise that the query has to keep, as the
 * compiler can't check it.
 */
import { pages, type Query } from '@/components/list/pagedList'
import { ask, call } from '@/shell/http'
import type {
  Achievement, AnalysedLine, AnalysisRow, Balance, ContractType, Execution, ExecutionGroup, Flow, InvoiceSum, Movement, Profit,
  ProfitSums, ReportDocument, StatementLine,
} from './records'

const quiet = { quiet: true }

/**
 * `receivableMovement` uses this address too, so the rows differ by the query alone. Payables have
 * a separate address for each of the two.
 */
export const receivables = pages<Balance>('/api/aa/receivableManagement')
export const payables = pages<Balance>('/api/sys/getOutputCurrentSituation')
/** Balance of one group, with its movements in a month. */
export const receivableMovement = pages<Movement>('/api/aa/receivableManagement')
export const payableMovement = pages<Movement>('/api/aa/copeWithManagement')
/**
 * `operation` comes from `documentLists`: "receivableManagementIncrease" gives
 * /api/aa/receivableManagementIncreaseDrilling.
 */
export const owedDocuments = (operation: string) => pages<ReportDocument>(`/api/aa/${operation}Drilling`)

export const inflow = pages<Flow>('/api/aa/fundAnalysisInner')
export const outflow = pages<Flow>('/api/aa/fundAnalysisOuter')
export const inflowDocuments = pages<ReportDocument>('/api/aa/fundAnalysisInnerList')
export const outflowDocuments = pages<ReportDocument>('/api/aa/fundAnalysisOuterList')
export const flowTotals = (query: Query) => ask<{ inAmount: number; outAmount: number }>('/api/aa/fundAnalysisTotal', query)
export const fundStatus = (sDate: string, eDate: string) =>
  call('/api/sys/getFinancial', { sDate, eDate, getFinancialDetails: true }, quiet)

export const outputInvoices = pages<InvoiceSum>('/api/sys/getOutputInvoiceSituation')
export const inputInvoices = pages<InvoiceSum>('/api/sys/getInputInvoiceSituation')

export const incomeStatement = pages<StatementLine>('/api/sys/getOperatingProfit')
export const profits = pages<Profit>('/api/sys/getGrossProfit')
export const income = pages<Profit>('/api/sys/getInTable')
export const spending = pages<Profit>('/api/sys/getOutTable')
export const profitSums = (query: Query) => ask<ProfitSums>('/api/sys/getGrossSum', query)

export const received = pages<Achievement>('/api/sys/getReceivAchievement')
export const delivered = pages<Achievement>('/api/sys/getChargeAchievement')
export const signed = pages<Achievement>('/api/sys/getSellsOrderAchievement')

export const contractTypes = pages<ContractType>('/api/aa/getOmAnalysisService')
export const analysis = pages<AnalysisRow>('/api/aa/getOmAnalysisMobile')
export const analysedLines = pages<AnalysedLine>('/api/aa/getOmAnalysisDetails')

/**
 * Groups and contracts share one address, so a change to it must be made in both lines.
 */
export const executionGroups = pages<ExecutionGroup>('/api/aa/omexecution')
export const executions = pages<Execution>('/api/aa/omexecution')
