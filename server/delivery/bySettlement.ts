/*
 * Keeps deliveries in step with settlements: settled money turns into confirmed deliveries, and
 * cancelling a settlement removes them again. Both directions find these deliveries by their
 * `receivableId`, so an amount that is already delivered is not counted twice. Contract quantities
 * and ledger entries go through the same functions as for other deliveries.
 */
import Decimal from 'decimal.js'
import { CONFIRMED, WAREHOUSE_STOCK } from '../../src/delivery/records'
import type { Settlement } from '../../src/settlement/records'
import { bookingDate, cents, newId, now, sum, type Company, type Who } from '../core'
import { reserveOrdered } from '../goods'
import { products } from '../masterdata'
import { progressOf, type Contract } from '../sales'
import { makeVouchers } from '../vouchers'
import { bookDelivery, deliveries, openOf, takeBack, type StoredDelivery, type StoredLine } from './deliveries'

type Settled = Pick<Settlement, 'receivableId' | 'amount' | 'receivableDate'>

const amountOf = (made: StoredDelivery[]) => sum(made.flatMap(({ records }) => records), (line) => line.amount)

/** Deliveries that were created by settlements. */
const madeBySettling = (company: Company) =>
  deliveries.of(company).filter(({ receivableId, status }) => receivableId && status === CONFIRMED)

/**
 * For companies that deliver with the settlement: creates a confirmed delivery for the settled amount, line by line, without
 * approval and without moving goods. Refunded amounts stay delivered, so they are not delivered again with their next settlement.
 */
export function deliverSettled(company: Company, contract: Contract, settlement: Settled) {
  const { receivableId } = settlement
  const made = madeBySettling(company).filter((one) => one.sellsOrderId === contract.sellsOrderId)
  // The second limit keeps the sum of these deliveries within what the contract has settled. After
  // a refund it can be zero or negative; then no line gets a share and nothing is created.
  let left = cents(Math.min(
    settlement.amount - amountOf(made.filter((one) => one.receivableId === receivableId)),
    progressOf(company, contract).settled - amountOf(made),
  ))
  // Lines are filled in contract order. With 50 to deliver and open amounts of 30 and 100, the
  // first line takes 30 and the second 20. If the second was ordered as 10 pieces for 100, that
  // makes 2 pieces.
  const records = contract.devo.flatMap(({ detailId, serviceId, amount: whole, quantity: ordered }): StoredLine[] => {
    const open = openOf(company, detailId)
    const amount = Math.min(left, open.amount)
    if (amount <= 0) return []
    left = cents(left - amount)
    const part = new Decimal(amount).div(whole).times(ordered).toDecimalPlaces(6)
    // Taking the whole open amount also takes the exact open quantity, so that rounding to six
    // places leaves no remainder.
    const quantity = amount === open.amount ? open.quantity : Math.min(part.toNumber(), open.quantity)
    const { cost } = products.get(company, serviceId)
    return [{ recordId: newId(), detailId, serviceId, quantity, amount, cost: cents(new Decimal(cost).times(quantity)) }]
  })
  if (!records.length) return
  const { sellsOrderId, sellsOrderNo, relatedName, suserId } = contract
  const bookedOn = bookingDate(company, settlement.receivableDate)
  const delivery = deliveries.add(company, {
    sellsOrderId, sellsOrderNo, relatedName, receivableId, records, status: CONFIRMED, userId: suserId, oparateTime: bookedOn,
    createTime: now(), bookedOn, note: '随结算自动交付', rejectReason: '', fjList: [], selectCount: WAREHOUSE_STOCK,
  })
  reserveOrdered(company, delivery.deliverId, records, true)
  bookDelivery(company, delivery)
}

/** Reverses and deletes the deliveries of a settlement that is cancelled. */
export function takeBackSettled(who: Who, receivableId: number) {
  const { company } = who
  // `takeBack` has to come first: it refuses if there are returns or the period is closed, and the
  // record must then stay.
  for (const made of madeBySettling(company).filter((one) => one.receivableId === receivableId)) {
    takeBack(who, made)
    makeVouchers(company)
    deliveries.remove(company, made)
  }
}
