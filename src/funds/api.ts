import { sendDocument } from '@/components/document/send'
import { pages } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type { AccountingPeriod, BankName, CompanyAccount, Subject } from './records'

/** Those of the year that stands as `keyword`. */
export const periods = pages<AccountingPeriod>('/api/sys/getAccountingPeriod')
export const changePeriod = (periodId: number, status: 0 | 1) =>
  call('/api/sys/updateAccountingPeriod', { periodId, status }, { changes: true })

const allAccounts = pages<CompanyAccount>('/api/sys/selectSBS')
export const accounts: typeof allAccounts = ({ keyword, ...query }) => allAccounts({ ...query, keyword: keyword || undefined })
export const readAccount = (bankId: unknown) => call<CompanyAccount>('/api/sys/selectSBS', { bankId }, { quiet: true })
export const deleteAccount = (value: number) => sendDocument('/api/sys/delData', { value, sourceTable: 'sys_bank' })

export const subjects = pages<Subject>('/api/sys/acountd')
export const banks = pages<BankName>('/api/public/bankName')
