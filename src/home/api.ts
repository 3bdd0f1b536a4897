/*
 * Holds the requests behind Home: messages, favourites, companies and the monthly figures of the
 * cards. Reads pass `first` if they belong to the first screen and `quiet` if their errors are
 * shown in place. Most cards get their request function from `board`, whose signature of month
 * plus extra fields fits `useBoard`.
 */
import { monthOf } from '@/components/document/period'
import { sendDocument } from '@/components/document/send'
import { period } from '@/shell/format'
import { call, type Envelope } from '@/shell/http'
import type { LoginUser } from '@/shell/session'
import type {
  CompanyNewsletter, DmFavorite, DmFavoriteGroup, ErBoard, FinancialSummary, FlowBoard, ProfitBoard, ProjectBoard,
  PurchaseBoard, SalesBoard, StockBoard,
} from './records'

/** Each part of Home shows its own errors in place of an alert. */
const quiet = { quiet: true }
/** Options for requests of the first screen: the next start of the app prefetches them before any code has loaded. */
const first = { quiet: true, ahead: true }

/**
 * Each count is optional in the answer, so callers must cope with a missing one.
 */
export const unreadCounts = () =>
  call<{ business?: number; system?: number; upgrade?: number }>('/api/sys/getMessageCount', { getCount: true }, first)
export const approvalCount = () => call<{ unapprove?: number }>('/api/sys/getBillAll', { getCount: true }, first)
export const latestNotice = () =>
  call<{ title?: string; hasRead?: number }>('/api/sys/getmessage', { msgType: 99, page: 1, rows: 15 }, first)
/**
 * Requests here that alter data on the server, this one and `switchOrg`, are marked with
 * `changes`; the reads are not.
 */
export const deleteMessage = (msgId: unknown) => call('/api/sys/delMsg', { msgId }, { changes: true })

export const accountingPeriods = () => call<{ period: string }[]>('/api/sys/getacccoutp', {}, first)

export const myFavourites = () => call<DmFavorite[]>('/api/index/getMySysFavorite', {}, first)
export const menuGroups = (type: 1 | 2) => call<DmFavoriteGroup[]>('/api/index/getAllDmFavorite', { type }, quiet)
export const saveFavourites = (ids: unknown[]) => sendDocument('/api/index/updateSysFavorite', { ids })

export interface Membership {
  orgId: number
  orgAbbrName: string
  /** 0 active, 1 disabled, 2 left. */
  userStatus: number
  status: number
}

export const memberships = () => call('/api/sys/selectOrg', { status: 0 })
/**
 * The answer is the login user for the chosen company, so data held for the previous one no longer
 * applies.
 */
export const switchOrg = (orgId: unknown) => call<LoginUser>('/api/sys/switchOrg', { orgId }, { changes: true })
export const signedInCompany = () => call<{ orgId?: number }>('/api/sys/selectSignOrg', {}, quiet)

/** Creates the request function of a card, which takes the month and optional extra fields of the request. */
const board =
  <T>(path: string, keys: object = { type: 1, refresh: '1' }) =>
  (month: Date, extra: object = {}): Promise<Envelope<T>> =>
    call<T>(path, { period: period(month), ...keys, ...extra }, quiet)

/**
 * Written out instead of using `board` because the options depend on `extra`. Without it, this is
 * the request of the first screen and is prefetched at the next start. With it, the request is
 * left out of the prefetching. Even an empty object counts as `extra`.
 */
export const companyBoard = (month: Date, extra?: object) =>
  call<CompanyNewsletter>(
    '/api/index/getCompanyNewsletter',
    { period: period(month), type: 1, refresh: '1', ...extra },
    extra ? quiet : first,
  )
/**
 * Sends the period with type 1 and refresh '1' by default. Extra fields are spread last and win,
 * so { type: 2 } replaces the 1 and keeps the refresh.
 */
export const salesBoard = board<SalesBoard>('/api/index/getSalesBoard')
export const projectBoard = board<ProjectBoard>('/api/index/getProjectBoard')
export const purchaseBoard = board<PurchaseBoard>('/api/index/getPurchaseBoard')
export const flowBoard = board<FlowBoard>('/api/index/getFlowBoard')
export const profitBoard = board<ProfitBoard>('/api/index/getProfitBoard')
/**
 * The empty object replaces the default fields, so this request sends the period alone unless the
 * caller adds more.
 */
export const ownBoard = board<ErBoard>('/api/index/getErBoard', {})
export const stockBoard = board<StockBoard>('/api/index/getStockBoard')

/**
 * Renames the bounds of the month to the field names that the server expects, for requests that
 * take a date range instead of a period.
 */
export function monthRange(month: Date) {
  const { from, to } = monthOf(month)
  return { sDate: from, eDate: to }
}

export const fundsBoard = (month: Date) => call<FinancialSummary>('/api/sys/getFinancial', monthRange(month), quiet)
