import { book, cents, now, optionOn, post, sum, table, type Company } from '../../core'
import { products } from '../../masterdata'
import { contracts, readsContract, type Contract, type Line } from '../records'

/** What has been delivered of a line. */
interface Delivery {
  deliverId: number
  sellsOrderId: number
  detailId: number
  quantity: number
  amount: number
  time: string
}

const deliveries = table<Delivery>('deliverId')

export function deliver(company: Company, contract: Contract, line: Line, quantity = line.quantity) {
  const { sellsOrderId, relatedId, suserId, projectId } = contract
  const amount = cents((line.amount / line.quantity) * quantity)
  const { deliverId } = deliveries.add(company, {
    sellsOrderId, detailId: line.detailId, quantity, amount, time: now(),
  })
  const common = {
    partnerId: relatedId, employeeId: suserId, projectId, contractId: sellsOrderId, documentId: deliverId,
    serviceId: line.serviceId,
  }
  book(company, { ...common, kind: 'delivered', amount })
  const cost = (products.find(company, line.serviceId)?.cost ?? 0) * quantity
  // What is sold below cost is rare; products without a cost are services.
  book(company, { ...common, kind: 'expense', amount: cost || amount * 0.6, type: '销售成本' })
}

const done = (company: Company, { detailId }: Line) => deliveries.of(company).filter((one) => one.detailId === detailId)

/** How much of a line has not been delivered. */
export const undelivered = (company: Company, line: Line) =>
  cents(line.quantity - sum(done(company, line), ({ quantity }) => quantity))

const WITH_SETTLEMENT = 4
/** Whether the company has delivered what it settles. */
export const deliversWith = (company: Company) => optionOn(company, WITH_SETTLEMENT)

/** Delivers for this amount, line by line, what has not been delivered. */
export function deliverUpTo(company: Company, contract: Contract, amount: number) {
  let left = amount
  for (const line of contract.devo) {
    const part = Math.min(left, cents(line.amount - sum(done(company, line), (one) => one.amount)))
    if (part <= 0) continue
    deliver(company, contract, line, (part / line.amount) * line.quantity)
    left = cents(left - part)
  }
}

/** Delivered and due, line by line. */
post('/api/om/sellsorderTB', readsContract, ({ company, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  return contract.devo.map((line) => {
    const rows = done(company, line)
    const [quantity, amount] = [sum(rows, (one) => one.quantity), sum(rows, (one) => one.amount)]
    return {
      serviceName: line.serviceName,
      specification: line.specification,
      recordUnit: line.quantity,
      recordAmount: line.amount,
      trueRecordUnit: quantity,
      trueRecordAmount: amount,
      recordUndeliverUnit: cents(line.quantity - quantity),
      recordUndeliverAmount: cents(line.amount - amount),
    }
  })
})
