import { pages, type Query } from '@/components/list/pagedList'
import { PARTNER } from '@/components/pick/records'
import type { PartnerBank } from '@/masterdata/records'
import { ask, call, listOf } from '@/shell/http'
import { can } from '@/shell/session'
import { buyerOf, type Customer } from './application'
import { APPROVED, SENT, type Application, type ApplicationRow, type OpenContract, type RegistrationRow } from './records'

type Id = number | string

const quiet = { quiet: true }

const applicationPages = pages<ApplicationRow>('/api/tm/selectInvoice')
export const applications = (query: Query) => applicationPages({ ...query, sjiashuije: query.sjiashuije || 0 })
export const readApplication = (invoiceId: Id) => call<Application>('/api/tm/selectTMOne', { invoiceId }, quiet)
/** The path that cancels an approved application or the delivery of a sent invoice, if the user has the permission. */
export function cancelPath(status: unknown) {
  if (Number(status) === APPROVED && can('tm:apply:cancel')) return '/api/tm/zfkp'
  return Number(status) === SENT && can('tm:express:cancel') ? '/api/tm/cancelExpress' : undefined
}

/** Contracts of a customer that are not fully invoiced. */
const openPages = pages<OpenContract>('/api/tm/getInvoiceSells')
export const openContracts = (relatedId: Id) => (query: object) =>
  openPages({ ...query, relatedId, isFiltrate: 1, pageFlag: true, status: 1, cjsj: 2 })
export const allOpenContracts = async (relatedId: Id) =>
  listOf<OpenContract>(await ask('/api/tm/getInvoiceSells', { relatedId, isFiltrate: '1' }))
/** The maximum for applications by amount: the payments of the customer that are not invoiced yet. */
export const mostByAmount = (relatedId: Id) =>
  ask<number>('/api/tm/getReceptsCanBeInvoiceMoney', { relatedId, kktag: 1 })

/** Loads the defaults for a customer from its master data and active bank accounts. */
export async function readCustomer(relatedId: Id) {
  const [customer, banks] = await Promise.all([
    ask<Customer>('/api/sys/rcbyId', { relatedId }),
    ask('/api/sysRelatedBank/list', { relatedId, type: PARTNER, status: 1 }),
  ])
  return customer && buyerOf(customer, listOf<PartnerBank>(banks))
}

const registrationPages = pages<RegistrationRow>('/api/tm/selectRegister')
/** The server requires `dateStyle`: T with a date range, F without one. Empty dates and keywords are left out. */
export const registrations = ({ keyword, sDate, eDate, ...query }: Query) => registrationPages({
  ...query, keyword: keyword || undefined, ...(sDate ? { dateStyle: 'T', sDate, eDate } : { dateStyle: 'F' }),
})

/** The user's role in the external invoice service; 2 for administrators. */
export const invoiceRole = () => ask<{ appRoleId?: Id }>('/api/sys/app/getQbxRole')
