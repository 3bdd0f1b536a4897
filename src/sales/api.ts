import { pages } from '@/components/list/pagedList'
import { whole } from '@/kits/contract/api'
import type { ContractRow } from '@/kits/contract/records'
import { SALES } from '@/kits/contract/records'
import { askRows, call, listOf, type PageList } from '@/shell/http'
import type {
  ContractType, DeliveryLine, IncomeInvoiceRow, MoneyRow, PurchaseLine, RelatedDocument, WorkOrder,
} from './records'

type Id = number | string

const quiet = { quiet: true }

/** The types of sales contracts; a new one takes the first. */
export const omType = () => askRows<ContractType>('/api/om/omType', { status: 0, docType: SALES }, quiet)

export const sellsorderTB = (sellsOrderId: Id) =>
  call<DeliveryLine[]>('/api/om/sellsorderTB', { ...whole, sellsOrderId }, quiet)

/** What came in for a contract, then what was paid back. */
export async function omsk(sellsOrderId: Id) {
  const answer = await call<{ sk?: MoneyRow[]; fk?: MoneyRow[] }>('/api/fs/omsk', { ...whole, sellsOrderId }, quiet)
  return { ...answer, data: [...listOf<MoneyRow>(answer.data?.sk), ...listOf<MoneyRow>(answer.data?.fk)] }
}

export const sellsOrderPurchaseSituation = (sellsOrderId: Id) =>
  call<PurchaseLine[]>('/api/om/sellsOrderPurchaseSituation', { sellsOrderId }, quiet)

/** The work orders of a project; "-1" stands for none. */
export const workOrders = (projectId?: Id | null) =>
  call<PageList<WorkOrder>>('/api/sys/whManufactureAll/list', { projectId: projectId || '-1' }, quiet)

export const listInvoiceForSaleOrder = (sellsOrderId: Id) =>
  call<IncomeInvoiceRow[]>('/api/tm/listInvoiceForSaleOrder', { sellsOrderId }, quiet)

export const loanreceipt = (sellsOrderId: Id) => call<RelatedDocument[]>('/api/om/loanreceipt', { sellsOrderId }, quiet)

/** The contracts of a partner that something can be settled on, or refunded. */
export const settleable = pages<ContractRow>('/api/rs/getRecaiSellsOrderNo')
