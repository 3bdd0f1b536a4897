import { pages } from '@/components/list/pagedList'
import type { ContractRow } from '@/kits/contract/records'
import { unlimited } from '@/kits/money/api'
import { ask, call, listOf, recordOf, type Envelope } from '@/shell/http'
import type {
  BankEntry, Collection, FundRecords, IncomeCategory, OpenAdvance, OpenLine, OpenPlan, PreReceipt, PreReceiptRow,
  Settlement, SettlementKind, SettlementRow, Term,
} from './records'

type Id = number | string

const quiet = { quiet: true }

export const settlements = pages<SettlementRow>('/api/rs/getRecaiByAnyField')
export const openPlans = pages<OpenPlan>('/api/rs/getUnReceivableList')

/** Loads a settlement by its number if that is given, otherwise by its id. */
export async function readSettlement(receivableId?: Id | null, receivableNo?: string): Promise<Envelope<Settlement>> {
  const named = receivableNo ? { receivableId: null, receivableNo } : { receivableId }
  const answer = await call<Settlement>('/api/rs/getRecai', named, quiet)
  const stored = recordOf<Settlement>(answer.data)
  return stored ? { ...answer, data: { ...stored, settlementList: listOf(stored.settlementList) } } : answer
}

export const fundRecords = (receivableId: Id) =>
  call<FundRecords>('/api/rs/getRecaiOfReceiptAndPayment', { receivableId }, quiet)

export interface TermQuery {
  jstype: SettlementKind
  sellsOrderId: Id
  /** Includes terms with automatic settlement, which can be settled early. */
  advanceAccount?: boolean
  /** The term to return first. */
  settlementId?: Id
}

/** The terms of a contract that can be settled or refunded. */
export const settleableTerms = (query: TermQuery) => call<Term[]>('/api/rs/getRecaiSettleDetail', query, quiet)

/** The contracts with terms that can be settled or refunded. */
const contracts = pages<ContractRow>('/api/rs/getRecaiSellsOrderNo')
export const settleableContracts: typeof contracts = ({ keyword: _searched, ...query }) => contracts(query)

export const monthTotals = (sDate: string, eDate: string) =>
  ask<{ settled: number; receipt: number; unReceipt: number }>('/api/sys/getSellsSettleTotal', { sDate, eDate })

const allCollections = pages<Collection>('/api/fs/getCollectionsByAnyFiled')
export const collections: typeof allCollections = (query) => allCollections({ ...unlimited, ...query })

/** Settled terms with an open amount, which a receipt can be written off against. */
export const openLines = pages<OpenLine>('/api/fs/fsrhxdx')
export const openAdvances = pages<OpenAdvance>('/api/fs/fsrhxdxqtfkd')
export const incomeCategories = pages<IncomeCategory>('/api/sys/selectIncomeCategory')

const allPreReceipts = pages<PreReceiptRow>('/api/fs/prepaid/selectByList')
export const preReceipts: typeof allPreReceipts = ({ reciverType, ...query }) =>
  allPreReceipts({ ...query, reciverType: reciverType || undefined })
export const readPreReceipt = (prepaidId: Id) => call<PreReceipt>('/api/fs/prepaid/selectByInfo', { prepaidId }, quiet)

const allBankEntries = pages<BankEntry>('/api/fs/getrllist')
export const bankEntries: typeof allBankEntries = ({ projectId, ...query }) =>
  allBankEntries({ ...query, projectId: projectId || undefined })
