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

/** Types of sales contracts. The first one is the default for new contracts. */
export const omType = () => askRows<ContractType>('/api/om/omType', { status: 0, docType: SALES }, quiet)

export const sellsorderTB = (sellsOrderId: Id) =>
  call<DeliveryLine[]>('/api/om/sellsorderTB', { ...whole, sellsOrderId }, quiet)

/** Receipts of a contract, followed by its refunds. */
export async function omsk(sellsOrderId: Id) {
  const answer = await call<{ sk?: MoneyRow[]; fk?: MoneyRow[] }>('/api/fs/omsk', { ...whole, sellsOrderId }, quiet)
  return { ...answer, data: [...listOf<MoneyRow>(answer.data?.sk), ...listOf<MoneyRow>(answer.data?.fk)] }
}

export const sellsOrderPurchaseSituation = (sellsOrderId: Id) =>
  call<PurchaseLine[]>('/api/om/sellsOrderPurchaseSituation', { sellsOrderId }, quiet)

/** Production orders of a project. The server expects "-1" if the contract has no project. */
export const workOrders = (projectId?: Id | null) =>
  call<PageList<WorkOrder>>('/api/sys/whManufactureAll/list', { projectId: projectId || '-1' }, quiet)

export const listInvoiceForSaleOrder = (sellsOrderId: Id) =>
  call<IncomeInvoiceRow[]>('/api/tm/listInvoiceForSaleOrder', { sellsOrderId }, quiet)

export const loanreceipt = (sellsOrderId: Id) => call<RelatedDocument[]>('/api/om/loanreceipt', { sellsOrderId }, quiet)

/** Contracts of a partner that can be settled, or that allow a refund. */
export const settleable = pages<ContractRow>('/api/rs/getRecaiSellsOrderNo')
