import { pages } from '@/components/list/pagedList'
import type { Attachment } from '@/components/files/attachment'
import { askRows, call, listOf, recordOf, type Envelope, type PageList } from '@/shell/http'
import { replace } from '@/shell/nav'
import { staleGuard } from '@/shell/visits'
import type {
  ContractForm, ContractRow, DefinedField, InvoiceRow, LineTable, OmDocType, SellsOrder, SellsOrderDetail, SettlementCondition,
  SpendingRow,
} from './records'
import { PURCHASES } from './records'

type Id = number | string

export const contracts = pages<ContractRow>('/api/om/sellsorder')

/** Returns the list that has rows: the server fills one of two lists, depending on the contract, or leaves both out. */
const filledList = <Row>(...lists: unknown[]) => lists.map((list) => listOf<Row>(list)).find(({ length }) => length) ?? []

type View = {
  docType?: OmDocType
  /** Limits the lines to goods that can still be stocked in (1) or returned to the supplier (2). */
  stock?: 1 | 2
  /** Limits the payment plan to unsettled terms: 2 without, 3 with those that are settled automatically. */
  settlement?: 2 | 3
}

/** Loads a contract. Lists that are missing in the response are empty in the result. */
export async function readContract(soId: Id, view: View = {}): Promise<Envelope<SellsOrder>> {
  const answer = await call<SellsOrder>('/api/om/sellsorderdetail', { soId, ...view }, { method: 'GET', quiet: true })
  const order = recordOf<SellsOrder>(answer.data)
  if (!order) return answer
  const files = filledList<Attachment>(order.attachs, order.fjList)
  const data = {
    ...order,
    definedList: filledList<DefinedField>(order.definedList),
    devo: filledList<SellsOrderDetail>(order.devo),
    sevo: filledList<SettlementCondition>(order.sevo, order.ses),
    attachs: files,
    fjList: files,
  }
  return { ...answer, data }
}

/**
 * Loads a contract for the detail screen of one kind. A contract of the other kind is not returned, since it has other
 * permissions and buttons: a page redirects to the right screen, a panel shows an error.
 */
export async function readOfKind(docType: OmDocType, soId: Id, panel: boolean): Promise<Envelope<SellsOrder>> {
  const isCurrent = staleGuard()
  const answer = await readContract(soId, docType === PURCHASES ? { docType } : {})
  const found = recordOf<SellsOrder>(answer.data)?.docType
  if (answer.status !== 200 || !found || found === docType) return answer
  if (!panel && isCurrent()) replace(found === PURCHASES ? 'procurementInfo' : 'orderInfo', { id: soId })
  return { ...answer, data: undefined as never }
}

const quiet = { quiet: true }
/** Query parameters that return all related documents of a contract on one page. */
export const whole = { status: 0, page: 0, rows: 0 }

export const linesOf = (sellsOrderId: Id, docType: OmDocType) =>
  call<LineTable>('/api/om/getSinglesellsService', { sellsOrderId, docType }, quiet)

/** The progress of a contract, in amounts: settled, delivered, invoiced, paid and so on. */
export const figuresOf = <Figures>(sellsOrderId: Id) =>
  call<Figures>('/api/om/getSellsordercircle', { ...whole, sellsOrderId }, quiet)

export const invoicesOf = (sellsOrderId: Id) =>
  call<PageList<InvoiceRow>>('/api/tm/getInvoice', { ...whole, sellsOrderId }, quiet)

export const spendingOf = (sellsOrderId: Id, query: object = {}) =>
  call<PageList<SpendingRow>>('/api/es/listAdditionalRecord', { ...query, sellsOrderId }, quiet)

export const contractForm = (docType: OmDocType) =>
  call<{ list: ContractForm }>('/api/sys/getSysUserDefinedForm', { status: 1, docType }, quiet)

/** Returns the options of a custom field, or undefined if the request fails. */
export const fieldOptions = (fieldId: Id) =>
  askRows<{ id: number; value: string }>('/api/sysUserDefinedFormFieldOption/getOptions', { fieldId })

/** Returns the price of the product in the last contract with this partner, if there is one. */
export const lastPrice = (relatedId: Id, serviceId: Id, docType: OmDocType) =>
  call<{ price?: number }>('/api/sys/getbeforePrice', { relatedId, serviceId, docType })
