import { whole } from '@/kits/contract/api'
import { PURCHASES } from '@/kits/contract/records'
import { typesInUse } from '@/masterdata/api'
import { askQuietly, askRows, call, listOf } from '@/shell/http'
import { useSession } from '@/shell/session'
import type { Material, PaymentRow, ReportRow, StockRow } from './records'

type Id = number | string

const quiet = { quiet: true }

/** Types of purchase contracts. The first one is the default for new contracts. */
export function contractTypes() {
  const userType = useSession().currentUser.roleName
  return typesInUse({ docType: PURCHASES, userType })
}

/** Materials of the products in a contract. Empty if they cannot be loaded. */
export const listMaterial = async (sellsOrderId: Id) =>
  listOf<Material>(await askQuietly('/api/om/listMaterial', { sellsOrderId }))

export const getCGFKDetail = (sellsOrderId: Id) =>
  call<PaymentRow[]>('/api/fs/getCGFKDetail', { ...whole, sellsOrderId }, quiet)

/** The server calls this key `sellOrderId` here, and `sellsOrderId` everywhere else. */
export const getCGExpenditureList = (sellOrderId: Id) =>
  call<ReportRow[]>('/api/es/getCGExpenditureList', { sellOrderId }, quiet)

export async function warehousingSituation(sellsOrderId: Id) {
  const answer = await call<{ detail?: StockRow[] }>('/api/om/warehousingSituation', { sellsOrderId }, quiet)
  return { ...answer, data: listOf<StockRow>(answer.data?.detail) }
}

/** Prepayments of a contract that are not paid yet. */
export const purchaseLoanNotPay = (sellsOrderId: Id) => askRows('/api/om/purchaseLoanNotPay', { sellsOrderId })
