/*
 * Moves submitted deliveries and returns on: they are confirmed, rejected, cancelled or deleted.
 * Each request checks the current status before it changes anything on that delivery. Confirming
 * first corrects the lines to what really arrived, and rejecting gives back the held goods and
 * ordered quantities. Rejected and cancelled deliveries can be edited or deleted again.
 */
import Decimal from 'decimal.js'
import { CONFIRMED, DRAFT, MONEY, REJECTED, TO_CONFIRM, WAITING } from '../../src/delivery/records'
import { docKinds } from '../../src/shell/docKinds'
import { isOneOf } from '../../src/shell/status'
import { attachments, cents, notify, post, refuse, reply, sameId, textOf, type Body, type Call } from '../core'
import { releaseGoods, releaseOrdered } from '../goods'
import { products } from '../masterdata'
import { makeVouchers } from '../vouchers'
import { approvalOf, confirmDelivery, deliveries, shareOf, takeBack, type StoredDelivery } from './deliveries'

const deliveryOf = ({ company, body }: Call) => deliveries.get(company, body.deliverId)

/** Adds a decision to the approval history, with the opinion and its attachments. */
function decide(call: Call, delivery: StoredDelivery, what: string) {
  const { company, body } = call
  const opinion = textOf(body.rejectReason)
  approvalOf(delivery).note(call, delivery, what, opinion, attachments(company, body.fjList))
  // An empty opinion keeps the previous reason on the delivery.
  if (opinion) delivery.rejectReason = opinion
}

/**
 * Corrects the lines if less was delivered than planned. Goods with attributes keep their quantity, since it has to match the
 * attribute rows.
 */
function correct({ company, can }: Call, delivery: StoredDelivery, rows: Body[] = []) {
  // Lines that the request does not mention keep their planned quantity and amount.
  for (const line of delivery.records) {
    const row = rows.find(({ recordId }) => sameId(line.recordId, recordId))
    if (!row) continue
    const { serviceName, openAttri } = products.get(company, line.serviceId)
    const [quantity, planned] = [Math.abs(Number(row.trueRecordUnit)), Math.abs(line.quantity)]
    // Written as a negation so that a missing or unreadable number is refused as well. With 5
    // planned, 3 is accepted, but 0 and 6 are not.
    if (!(quantity > 0 && quantity <= planned) || (openAttri && quantity !== planned)) refuse(`${serviceName}的确认数量不正确`)
    const whole = Math.abs(line.amount)
    const { trueRecordAmount: given = null } = row
    const share = shareOf({ quantity: planned, amount: whole }, quantity)
    // Without an entered amount, or without the right to see amounts, the amount shrinks with the
    // quantity.
    const amount = can(MONEY) && given !== null ? cents(new Decimal(Number(given) || 0).abs()) : share
    if (amount > whole) refuse(`${serviceName}的确认金额不正确`)
    // The checks above use positive numbers. A return line of -5 with 3 confirmed therefore
    // becomes -3.
    const sign = Math.sign(line.quantity)
    Object.assign(line, { quantity: quantity * sign, amount: amount * sign })
  }
}

post('/api/rs/confirmDeliver', 'rs:deliver:confirm', (call) => {
  const delivery = deliveryOf(call)
  if (delivery.status !== TO_CONFIRM) refuse('该单据不在待确认状态')
  // The lines have to be corrected before the confirmation, which would otherwise work with the
  // planned quantities.
  correct(call, delivery, call.body.records)
  confirmDelivery(call, delivery)
  decide(call, delivery, '确认')
  return reply('交付确认成功！')
})

post('/api/rs/rejectDeliver', 'rs:deliver:confirm', (call) => {
  const { company, body } = call
  for (const id of body.deliverIds ?? []) {
    const delivery = deliveries.get(company, id)
    if (delivery.status !== TO_CONFIRM) refuse('该单据不在待确认状态')
    // Gives back the goods and the ordered quantities, so that other deliveries can use them while
    // this one is being changed.
    releaseGoods(company, delivery.deliverId)
    releaseOrdered(company, delivery.deliverId)
    approvalOf(delivery).keep(call, delivery)
    delivery.status = REJECTED
    decide(call, delivery, '驳回')
    const { name, sources } = docKinds[delivery.referDeliverId ? 'reverseDelivery' : 'delivery']
    notify(company, [delivery.userId], {
      title: `您的${name}${delivery.sellsOrderNo}被驳回`, markdown: String(body.rejectReason ?? ''), source: sources?.[0],
      targetId: delivery.deliverId,
    })
  }
  return reply('驳回成功！')
})

/** Returns a delivery to its creator as a draft: withdraws it from approval, or reverses it if it is confirmed. */
post('/api/rs/cancelDeliver', 'rs:deliver:cancel', (call) => {
  const delivery = deliveryOf(call)
  if (delivery.status === WAITING) {
    approvalOf(delivery).withdraw(call, delivery)
  } else {
    // A delivery that is approved but not yet confirmed is refused here; rejectDeliver is the way
    // back for it.
    if (delivery.status !== CONFIRMED) refuse('当前状态的单据不能取消')
    takeBack(call, delivery)
    approvalOf(delivery).keep(call, delivery)
    approvalOf(delivery).note(call, delivery, '取消')
  }
  delivery.status = DRAFT
  return reply('取消成功！')
})

post('/api/rs/delDeliver', (call) => {
  const { company } = call
  const delivery = deliveryOf(call)
  approvalOf(delivery).own(call, delivery)
  if (!isOneOf(delivery.status, DRAFT, REJECTED)) refuse('当前状态的单据不能删除')
  // A draft can still have a booking day from an earlier confirmation. The vouchers are then made
  // while the delivery is still stored.
  if (delivery.bookedOn) makeVouchers(company)
  deliveries.remove(company, delivery)
  return reply('删除成功！')
})
