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
/** What cancels an application in this state, for whoever may: the application itself, or only its delivery. */
export function cancelPath(status: unknown) {
  if (Number(status) === APPROVED && can('tm:apply:cancel')) return '/api/tm/zfkp'
  return Number(status) === SENT && can('tm:express:cancel') ? '/api/tm/cancelExpress' : undefined
}

/** The contracts of a customer with something left to invoice. */
const openPages = pages<OpenContract>('/api/tm/getInvoiceSells')
export const openContracts = (relatedId: Id) => (query: object) =>
  openPages({ ...query, relatedId, isFiltrate: 1, pageFlag: true, status: 1, cjsj: 2 })
export const allOpenContracts = async (relatedId: Id) =>
  listOf<OpenContract>(await ask('/api/tm/getInvoiceSells', { relatedId, isFiltrate: '1' }))
/** What a customer has paid without an invoice for it. */
export const mostByAmount = (relatedId: Id) =>
  ask<number>('/api/tm/getReceptsCanBeInvoiceMoney', { relatedId, kktag: 1 })

/** A customer with the accounts that it uses. */
export async function readCustomer(relatedId: Id) {
  const [customer, banks] = await Promise.all([
    ask<Customer>('/api/sys/rcbyId', { relatedId }),
    ask('/api/sysRelatedBank/list', { relatedId, type: PARTNER, status: 1 }),
  ])
  return customer && buyerOf(customer, listOf<PartnerBank>(banks))
}

const registrationPages = pages<RegistrationRow>('/api/tm/selectRegister')
/** The server wants to be told whether days were chosen, and nothing of those that were not. */
export const registrations = ({ keyword, sDate, eDate, ...query }: Query) => registrationPages({
  ...query, keyword: keyword || undefined, ...(sDate ? { dateStyle: 'T', sDate, eDate } : { dateStyle: 'F' }),
})

/** 2 administers the company in the outside invoice service. */
export const invoiceRole = () => ask<{ appRoleId?: Id }>('/api/sys/app/getQbxRole')
