import { whole } from '@/kits/contract/api'
import { PURCHASES } from '@/kits/contract/records'
import { typesInUse } from '@/masterdata/api'
import { askRows, call, listOf, askQuietly } from '@/shell/http'
import { useSession } from '@/shell/session'
import type { Material, PaymentRow, ReportRow, StockRow } from './records'

type Id = number | string

const quiet = { quiet: true }

/** The types of purchase contracts; a new one takes the first. */
export function contractTypes() {
  const userType = useSession().currentUser.roleName
  return typesInUse({ docType: PURCHASES, userType })
}

/** What the products on a contract are made of, as far as that is known. */
export const listMaterial = async (sellsOrderId: Id) =>
  listOf<Material>(await askQuietly('/api/om/listMaterial', { sellsOrderId }))

export const getCGFKDetail = (sellsOrderId: Id) =>
  call<PaymentRow[]>('/api/fs/getCGFKDetail', { ...whole, sellsOrderId }, quiet)

/** The server calls the contract differently here. */
export const getCGExpenditureList = (sellOrderId: Id) =>
  call<ReportRow[]>('/api/es/getCGExpenditureList', { sellOrderId }, quiet)

export async function warehousingSituation(sellsOrderId: Id) {
  const answer = await call<{ detail?: StockRow[] }>('/api/om/warehousingSituation', { sellsOrderId }, quiet)
  return { ...answer, data: listOf<StockRow>(answer.data?.detail) }
}

/** The prepayments of a contract that have not been paid yet. */
export const purchaseLoanNotPay = (sellsOrderId: Id) => askRows('/api/om/purchaseLoanNotPay', { sellsOrderId })
