import { pages } from '@/components/list/pagedList'
import { pickFrom } from '@/components/pick/pick'
import { openCover } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import { can } from '@/shell/session'
import { contracts } from './api'
import type { ContractRow, OmDocType, SellsOrder } from './records'
import { PURCHASES, RUNNING } from './records'

const TermPicker = lazy(() => import('./TermPicker.vue'))

/** Lets the user choose settlement conditions for a payment plan. */
export const pickTerms = (docType: OmDocType) => openCover(TermPicker, { docType }, '选择结算条件')

/** A sales contract that is not fully delivered. */
type DeliverableContract = SellsOrder & { sellsOrderAmount: number }

const deliverable = pages<DeliverableContract>('/api/rs/getDeliverSellsOrders')

/** Lets the user choose the sales contract for a delivery. */
export const pickDeliveryContract = () =>
  pickFrom<DeliverableContract>('选择销售合同', {
    source: deliverable,
    placeholder: '搜索销售合同号',
    interval: 10,
    item: ({ sellsOrderNo, sellsOrderAmount, projectName }) => ({
      title: sellsOrderNo,
      lines: [['金额', can('data:deliver:money:view') ? `${sellsOrderAmount ?? 0} 元` : '***'], ['项目名称', projectName]],
    }),
  })

/**
 * Lets the user choose a purchase contract in execution: for a prepayment (`isHaveAmount` 1) or a settlement (2), of one
 * supplier or of all, or for a stock-in (`stock` 1) or a stock-out (2).
 */
export function pickPurchaseContract(query: { isHaveAmount: 1 | 2; relatedId?: number | string } | { stock: 1 | 2 }) {
  const goods = 'stock' in query
  return pickFrom<ContractRow>('选择采购合同', {
    source: goods ? contracts : ({ keyword, ...rest }) => contracts({ ...rest, keyword: keyword || undefined }),
    query: { docType: PURCHASES, status: RUNNING, ...(goods && { page: 0, rows: 0, cjsj: 2 }), ...query },
    whole: true,
    placeholder: '搜索采购合同号',
    interval: 10,
    item: ({ sellsOrderNo, relatedName, sellsOrderAbstract }) => ({
      title: sellsOrderNo, lines: [...(goods ? [] : [['客户', relatedName] as const]), ['摘要', sellsOrderAbstract]],
    }),
  })
}
