/*
 * Wraps the server requests for periods, accounts, subjects, the journal, bank statements and
 * vouchers. Lists are built with `pages`, most single reads use `call`, and changes go through
 * `sendDocument`. Two of the lists have a wrapper that normalises empty filters before the query
 * is sent.
 */
import { sendDocument } from '@/components/document/send'
import { pages, type Query } from '@/components/list/pagedList'
import type { Voucher, VoucherRow } from '@/kits/vouchers/records'
import { ask, call } from '@/shell/http'
import type {
  AccountingPeriod, BankName, CompanyAccount, JournalEntry, StatementLine, Subject,
} from './records'

/** Accounting periods of a year, which is sent as `keyword`. */
export const periods = pages<AccountingPeriod>('/api/sys/getAccountingPeriod')
/**
 * 0 opens the period and 1 closes it, as in `PeriodStatus`.
 */
export const changePeriod = (periodId: number, status: 0 | 1) =>
  sendDocument('/api/sys/updateAccountingPeriod', { periodId, status })

const allAccounts = pages<CompanyAccount>('/api/sys/selectSBS')
/**
 * An emptied search field gives '', which is sent as undefined so that it does not act as a
 * filter. The other fields pass through unchanged.
 */
export const accounts: typeof allAccounts = ({ keyword, ...query }) => allAccounts({ ...query, keyword: keyword || undefined })
/**
 * Uses the same path as the list, narrowed by `bankId`.
 */
export const readAccount = (bankId: unknown) => call<CompanyAccount>('/api/sys/selectSBS', { bankId }, { quiet: true })

export const subjects = pages<Subject>('/api/sys/acountd')
export const banks = pages<BankName>('/api/public/bankName')

/** Receipts, payments and transfers of the company's accounts. */
export const journal = pages<JournalEntry>('/api/fs/getEnterpriseBill')
export const flowOf = (sDate: string, eDate: string) =>
  ask<{ inAmount: number; outAmount: number }>('/api/aa/fundAnalysisTotal', { sDate, eDate })
export const cancelTransfer = (transferId: unknown) => sendDocument('/api/fs/delCaptransferAll', { transferId })

export const statement = pages<StatementLine>('/api/fs/getFsBankJournalByAnyField')

/**
 * Called through `vouchers`, which turns any falsy limit into null. A limit of 0 therefore counts
 * as not set, while 500 is sent as it is.
 */
const voucherPages = pages<VoucherRow>('/api/aa/getAaJournalList')
/** The server expects null for amount limits that are not set. */
export const vouchers = ({ keyword, samount, eamount, ...query }: Query) =>
  voucherPages({ ...query, keyword: keyword || undefined, samount: samount || null, eamount: eamount || null })
export const readVoucher = (voucherId: unknown) =>
  call<Voucher>('/api/aa/getAaJournalAndDetailList', { voucherId }, { quiet: true })
/**
 * The server takes a list of ids, so the single voucher is wrapped in an array.
 */
export const postVoucher = (voucherId: number, status: 1 | 2) =>
  sendDocument('/api/aa/updateZzJournal', { idList: [voucherId], status })
export const renumber = (period: string) => sendDocument('/api/public/manualSortCode', { period })
