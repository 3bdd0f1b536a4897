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

/** The server fills one of two lists, depending on the contract, and leaves out others. */
const held = <Row>(...lists: unknown[]) => lists.map((list) => listOf<Row>(list)).find(({ length }) => length) ?? []

type View = { docType?: OmDocType; stock?: 1 | 2; settlement?: 2 | 3 }

/** A contract with all its lists. With `settlement` 2 its terms and lines say what is settled. */
export async function readContract(soId: Id, view: View = {}): Promise<Envelope<SellsOrder>> {
  const answer = await call<SellsOrder>('/api/om/sellsorderdetail', { soId, ...view }, { method: 'GET', quiet: true })
  const order = recordOf<SellsOrder>(answer.data)
  if (!order) return answer
  const files = held<Attachment>(order.attachs, order.fjList)
  const data = {
    ...order,
    definedList: held<DefinedField>(order.definedList),
    devo: held<SellsOrderDetail>(order.devo),
    sevo: held<SettlementCondition>(order.sevo, order.ses),
    attachs: files,
    fjList: files,
  }
  return { ...answer, data }
}

/**
 * Reads a contract for the screen of one kind. It shows no other: that one has other rights and buttons. A page leads on to
 * the contract's own one.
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
/** All rows of a contract's documents at once. */
export const whole = { status: 0, page: 0, rows: 0 }

export const linesOf = (sellsOrderId: Id, docType: OmDocType) =>
  call<LineTable>('/api/om/getSinglesellsService', { sellsOrderId, docType }, quiet)

/** How far a contract has been carried out, in amounts. */
export const figuresOf = <Figures>(sellsOrderId: Id) =>
  call<Figures>('/api/om/getSellsordercircle', { ...whole, sellsOrderId }, quiet)

export const invoicesOf = (sellsOrderId: Id) =>
  call<PageList<InvoiceRow>>('/api/tm/getInvoice', { ...whole, sellsOrderId }, quiet)

export const spendingOf = (sellsOrderId: Id, query: object = {}) =>
  call<PageList<SpendingRow>>('/api/es/listAdditionalRecord', { ...query, sellsOrderId }, quiet)

/** The fields that the company has given its contracts. */
export const contractForm = (docType: OmDocType) =>
  call<{ list: ContractForm }>('/api/sys/getSysUserDefinedForm', { status: 1, docType }, quiet)

/** The options of one of the company's own fields; nothing when they could not be had. */
export const fieldOptions = (fieldId: Id) =>
  askRows<{ id: number; value: string }>('/api/sysUserDefinedFormFieldOption/getOptions', { fieldId })

/** What this partner paid, or was paid, for the product last time, if there is such a contract. */
export const lastPrice = (relatedId: Id, serviceId: Id, docType: OmDocType) =>
  call<{ price?: number }>('/api/sys/getbeforePrice', { relatedId, serviceId, docType })
