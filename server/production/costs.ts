/*
 * Adds up what a production order costs and keeps those costs fixed outside production. `costsOf`
 * computes the amounts afresh from materials, spending, wages and overhead, and `costsShown`
 * shapes them by the user's rights. `refuseUnlessRunning` is the common guard, used here by the
 * hooks for spending and for material documents.
 */
import Decimal from 'decimal.js'
import { stockKinds } from '../../src/kits/goods/kindTable'
import {
  BOOKED, BY_HOURS, BY_MATERIAL, BY_PIECES, inProduction, type OverheadShare, type ShareType,
} from '../../src/production/records'
import { book, cents, refuse, sum, type Call, type Company } from '../core'
import { guardGoods, materialsOf, stockDocuments } from '../goods'
import { onCost, spentOnOrder } from '../spending'
import { bookings, orders, overheads, wagesOf, type Order } from './records'

const shareTypes: Record<ShareType, string> = { [BY_HOURS]: '按工时', [BY_PIECES]: '按数量', [BY_MATERIAL]: '按材料金额' }

/** The recorded costs of an order. `pieces` is the finished quantity, on which a part of the overhead depends. */
export function costsOf(company: Company, { processId, actualQuantity }: Order, pieces = actualQuantity) {
  const materials = sum(materialsOf(company, processId), ({ amount }) => amount)
  const spending = sum(spentOnOrder(company, processId), ({ amount }) => amount)
  const work = wagesOf(company, processId)
  // Hours in drafts, in approval or in cancelled bookings don't count.
  const hours = sum(bookings.of(company).filter((one) => one.processId === processId && one.status === BOOKED),
    ({ userTime }) => userTime)
  const shares = overheads.of(company).map(({ typeName, shareType, shareUnit }): OverheadShare => {
    // The share type picks the base that `shareUnit` is multiplied by. A unit of 5 by hours gives
    // 62.5 for 12.5 hours; a unit of 0.1 by material gives 200 for materials of 2000.
    const quantiy = shareType === BY_HOURS ? hours : shareType === BY_PIECES ? pieces : materials
    return { typeName, shareType, shareTypeName: shareTypes[shareType], shareUnit, quantiy, amount: cents(shareUnit * quantiy) }
  })
  const overhead = sum(shares, ({ amount }) => amount)
  return { materials, spending, work, shares, total: cents(materials + spending + work + overhead) }
}

const MONEY = ['data:wh:money:view', 'data:wh:money:menu'] as const

/** The costs in the format of the app. Users who may not see amounts only get the wages. */
export function costsShown({ company, can }: Call, order: Order) {
  const { materials, spending, work, shares, total } = costsOf(company, order)
  // One of the two rights is enough. Without either, the shares keep their names and bases but
  // lose their amounts.
  if (!MONEY.some(can)) {
    return {
      materialCosts: null, costOfCost: null, personCost: work, sumCost: null, unitCost: null,
      whCost: shares.map((share) => ({ ...share, amount: null })),
    }
  }
  // The unit cost divides by the planned quantity as long as nothing is finished, which avoids a
  // division by zero. A total of 1000 for 3 pieces gives 333.3333.
  return {
    materialCosts: materials, costOfCost: spending, personCost: work, sumCost: total, whCost: shares,
    unitCost: new Decimal(total).div(order.actualQuantity || order.plannedQuantity).toDecimalPlaces(4).toNumber(),
  }
}

/** Costs can only change during production, since the finished goods enter the stock at these costs. */
export function refuseUnlessRunning(company: Company, processId: unknown) {
  const order = orders.find(company, processId)
  // An unknown order passes, as does one with `inForce` content even when its status is not in
  // production.
  if (order && !inProduction(order.status) && !order.inForce) refuse(`加工单${order.processNo}不在生产中`)
}

onCost((company, processId, amount, date) => {
  // Must come before `book`, so that a refused cost leaves no entry behind. The returned value
  // tells the caller whether the id belongs to an order.
  refuseUnlessRunning(company, processId)
  const order = orders.find(company, processId)
  if (order) book(company, { kind: 'productionIn', amount, documentId: processId, projectId: order.projectId, date })
  return !!order
})
guardGoods((company, _place, { documentId }) => {
  const document = stockDocuments.find(company, documentId)
  // Other stock documents, such as those without a material role in production, pass unchecked.
  if (document && stockKinds[document.type].production === 'material') {
    refuseUnlessRunning(company, orders.get(company, document.processId).processId)
  }
})
