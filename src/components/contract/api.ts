import { ask, call, listOf } from '@/shell/http'
import { pages } from '../list/pagedList'
import type { ContractForm, ContractRow, OmDocType, SellsOrder } from './records'

type Id = number | string

export const contracts = pages<ContractRow>('/api/om/sellsorder')

/** With `settlement` 2 its terms and lines say what is settled; with `docType` the plan also comes as `ses`. */
export const readContract = (soId: Id, view: { docType?: OmDocType; stock?: 1 | 2; settlement?: 2 | 3 } = {}) =>
  call<SellsOrder>('/api/om/sellsorderdetail', { soId, ...view }, { method: 'GET', quiet: true })

/** The fields that the company has given its contracts. */
export const contractForm = (docType: OmDocType) =>
  call<{ list: ContractForm }>('/api/sys/getSysUserDefinedForm', { status: 1, docType }, { quiet: true })

/** The options of one of the company's own fields. */
export const fieldOptions = async (fieldId: Id) =>
  listOf<{ id: number; value: string }>(await ask('/api/sysUserDefinedFormFieldOption/getOptions', { fieldId }))

/** What this partner paid, or was paid, for the product last time; null where there is no such contract. */
export const getbeforePrice = (relatedId: Id, serviceId: Id, docType: OmDocType) =>
  call<{ price: number | null }>('/api/sys/getbeforePrice', { relatedId, serviceId, docType })
