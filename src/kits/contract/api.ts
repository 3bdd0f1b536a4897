import { pages } from '@/components/list/pagedList'
import { ask, call, listOf, type PageList } from '@/shell/http'
import type { ContractForm, ContractRow, InvoiceRow, LineTable, OmDocType, SellsOrder, SpendingRow } from './records'

type Id = number | string

export const contracts = pages<ContractRow>('/api/om/sellsorder')

/** With `settlement` 2 its terms and lines say what is settled; with `docType` the plan also comes as `ses`. */
export const readContract = (soId: Id, view: { docType?: OmDocType; stock?: 1 | 2; settlement?: 2 | 3 } = {}) =>
  call<SellsOrder>('/api/om/sellsorderdetail', { soId, ...view }, { method: 'GET', quiet: true })

const quiet = { quiet: true }
/** All rows of a contract's documents at once. */
export const whole = { status: 0, page: 0, rows: 0 }

export const getSinglesellsService = (sellsOrderId: Id, docType: OmDocType) =>
  call<LineTable>('/api/om/getSinglesellsService', { sellsOrderId, docType }, quiet)

/** How far a contract has been carried out, in amounts. */
export const getSellsordercircle = <Figures>(sellsOrderId: Id) =>
  call<Figures>('/api/om/getSellsordercircle', { ...whole, sellsOrderId }, quiet)

export const getInvoice = (sellsOrderId: Id) =>
  call<PageList<InvoiceRow>>('/api/tm/getInvoice', { ...whole, sellsOrderId }, quiet)

export const listAdditionalRecord = (sellsOrderId: Id, query: object = {}) =>
  call<PageList<SpendingRow>>('/api/es/listAdditionalRecord', { ...query, sellsOrderId }, quiet)

/** The fields that the company has given its contracts. */
export const contractForm = (docType: OmDocType) =>
  call<{ list: ContractForm }>('/api/sys/getSysUserDefinedForm', { status: 1, docType }, quiet)

/** The options of one of the company's own fields; nothing when they could not be had. */
export async function fieldOptions(fieldId: Id) {
  const options = await ask('/api/sysUserDefinedFormFieldOption/getOptions', { fieldId })
  return options ? listOf<{ id: number; value: string }>(options) : undefined
}

/** What this partner paid, or was paid, for the product last time; null where there is no such contract. */
export const getbeforePrice = (relatedId: Id, serviceId: Id, docType: OmDocType) =>
  call<{ price: number | null }>('/api/sys/getbeforePrice', { relatedId, serviceId, docType })
