import { pages } from '../list/pagedList'
import { pickFrom } from '../pick/pick'
import type { SellsOrder } from './records'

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
