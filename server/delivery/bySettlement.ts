import Decimal from 'decimal.js'
import { CONFIRMED, WAREHOUSE_STOCK } from '../../src/delivery/records'
import { cents, newId, now, type Company } from '../core'
import { takeOrdered } from '../goods'
import { products } from '../masterdata'
import type { Contract } from '../sales'
import { bookDelivery, deliveries, openOf, type StoredLine } from './deliveries'

/** Where settling delivers: hands over as much as was settled, line by line, without approval and without goods. */
export function deliverUpTo(company: Company, contract: Contract, settled: number) {
  let left = settled
  const records = contract.devo.flatMap(({ detailId, serviceId, amount: whole, quantity: ordered }): StoredLine[] => {
    const open = openOf(company, detailId)
    const amount = Math.min(left, open.amount)
    if (amount <= 0) return []
    left = cents(left - amount)
    const part = new Decimal(amount).div(whole).times(ordered).toDecimalPlaces(6)
    const quantity = amount === open.amount ? open.quantity : Math.min(part.toNumber(), open.quantity)
    const { cost } = products.get(company, serviceId)
    return [{
      recordId: newId(), detailId, serviceId, quantity, amount,
      cost: cents(cost ? new Decimal(cost).times(quantity) : amount * 0.6),
    }]
  })
  if (!records.length) return
  const { sellsOrderId, sellsOrderNo, relatedName, suserId } = contract
  const delivery = deliveries.add(company, {
    sellsOrderId, sellsOrderNo, relatedName, records, status: CONFIRMED, userId: suserId, oparateTime: now(), createTime: now(),
    bookedOn: now(), note: '随结算自动交付', rejectReason: '', fjList: [], selectCount: WAREHOUSE_STOCK,
  })
  takeOrdered(company, delivery.deliverId, records, true)
  bookDelivery(company, delivery)
}
