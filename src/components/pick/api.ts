import { moneyFormat } from '@/shell/format'
import { askRows, listOf } from '@/shell/http'
import { inFinance } from '@/shell/session'
import { pages, type Source } from '../list/pagedList'
import {
  DISABLED, type CompanyBank, type Employee, type PartnerRow, type PartyKind, type PayeeAccount, type Project, type ProjectGroup,
} from './records'

export const staff = pages<Employee>('/api/sys/userList')
/** The users who can decide in an approval step. */
export const approverUsers = pages<Employee>('/api/sys/getVerifierUser')
export const partners = pages<PartnerRow>('/api/public/selectRelated')
export const projectGroups = pages<ProjectGroup>('/api/sys/getAllProjectGroup')

const allProjects = pages<Project>('/api/sys/selectErProject')
export const projects: Source<Project> = ({ keyword, groupId, ...query }) =>
  allProjects({ ...query, keyword: keyword || undefined, groupId: groupId || undefined })

/** Accounts in use. The balance is masked for users outside the finance department. */
export const companyBanks: Source<CompanyBank> = async (query) => {
  const answer = await pages('/api/sys/selectSBS')(query)
  const sees = inFinance()
  const list = listOf<CompanyBank>(answer.data)
    .filter(({ status }) => status !== DISABLED)
    .map((bank) => ({ ...bank, amount: sees ? moneyFormat(bank.amount) : '**' }))
  return { ...answer, data: { list, isLastPage: true } }
}

export interface AccountHolder {
  type?: PartyKind
  relatedId?: number | string
}

/** The server uses different field names for the accounts of employees and partners. */
interface StoredAccount extends Partial<PayeeAccount> {
  id?: number
  openingBank?: string
  bankAccount?: string
}

/** The accounts of a payee, the preferred one first. Returns nothing if the request fails, after showing the error. */
export async function payeeAccounts(holder: AccountHolder): Promise<PayeeAccount[] | undefined> {
  const accounts = await askRows<StoredAccount>('/api/sysRelatedBank/list', { ...holder, status: 1 }, { quiet: true })
  return accounts?.map((account) => ({
    relatedBankId: account.id ?? account.relatedBankId ?? '',
    relatedBankName: account.openingBank || account.relatedBankName || '',
    relatedBankAccount: account.bankAccount || account.relatedBankAccount || '',
  }))
}
