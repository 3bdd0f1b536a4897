import { pages } from '@/components/list/pagedList'
import { pickFrom } from '@/components/pick/pick'
import type { SettlementTerm } from '@/masterdata/records'
import { openCover } from '@/shell/covers'
import { late } from '@/shell/late'
import type { OmDocType, SellsOrder } from './records'

const TermPicker = late(() => import('./TermPicker.vue'))

/** Terms for the payment plan of a contract. */
export const pickTerms = (docType: OmDocType) => openCover<SettlementTerm[]>(TermPicker, { docType }, '选择结算条件')

/** A sales contract with something left to deliver. */
export type DeliverableContract = SellsOrder & { sellsOrderAmount: number }

const deliverable = pages<DeliverableContract>('/api/rs/getDeliverSellsOrders')

/** The sales contract that a delivery is made for. */
export const pickDeliveryContract = () =>
  pickFrom<DeliverableContract>('选择销售合同', {
    source: deliverable,
    placeholder: '搜索销售合同号',
    interval: 10,
    item: ({ sellsOrderNo, sellsOrderAmount, projectName }) => ({
      title: sellsOrderNo,
      lines: [['金额', `${sellsOrderAmount} 元`], ['项目名称', projectName]],
    }),
  })
