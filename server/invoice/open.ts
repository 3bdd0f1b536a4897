/*
 * Works out how much can still be invoiced, for a contract and for a customer. Two limits apply
 * together: the settled amount of the contract or the uninvoiced payments, less what applications
 * have taken, and the total that customerLeft allows for the customer. The endpoints offer these
 * figures to the editor, and refuseOverInvoiced enforces the customer limit for other modules.
 */
import type { OpenContract } from '../../src/invoice/records'
import { cents, entries, moneyText, newestFirst, page, post, refuse, search, sum, takenAmount, type Company } from '../core'
import { typeName, type Contract } from '../sales'
import { customerLeft, paidAhead, salesTo, settledOn } from '../settlement'

/**
 * Checks the state at the time of the call, so a change is only covered if it is made before.
 * Exactly 0 left is accepted.
 */
export function refuseOverInvoiced(company: Company, relatedId: number) {
  const left = customerLeft(company, relatedId)
  if (left < 0) refuse(`开票金额超过该客户的已结算和预收金额，多出${moneyText(-left)}元`)
}

/** The part of the settled amount of a contract that can no longer be invoiced. */
export function invoicedOn(company: Company, { sellsOrderId, relatedId }: Contract) {
  const settled = settledOn(company, sellsOrderId)
  // The customer limit can be tighter than the contract. With 1,000 settled, 200 taken and 500
  // left for the customer, min(800, 500) leaves 500, so 500 is returned as no longer available. A
  // negative customer limit counts as 0, which closes the contract.
  const left = Math.min(settled - takenAmount(company, sellsOrderId, 'invoice'), Math.max(customerLeft(company, relatedId), 0))
  return cents(settled - left)
}

/** The contracts of a customer that can still be invoiced. */
const openContracts = (company: Company, relatedId: unknown) =>
  newestFirst(salesTo(company, relatedId), 'signTime').map((contract): OpenContract => {
    const { sellsOrderId, sellsOrderNo, sellsOrderAbstract, orderType, amount, devo } = contract
    // A contract without lines in devo stands in as its own single line, so the list of tax rates
    // is not empty.
    return {
      sellsOrderId, sellsOrderNo, sellsOrderAbstract, orderType, amount, categoryName: typeName(company, contract),
      rsAmount: settledOn(company, sellsOrderId), invoiceAmount: invoicedOn(company, contract),
      omSellsOrderDeatils: (devo.length ? devo : [contract]).map(({ taxRate = 0 }) => ({ taxRate })),
    }
  }).filter(({ rsAmount, invoiceAmount }) => rsAmount > invoiceAmount)

/**
 * The money of a customer that can be invoiced by amount: payments on contracts beyond their applications by contract, and
 * advance payments. Existing applications by amount are not subtracted.
 */
export function paidWithoutInvoice(company: Company, relatedId: number) {
  const byContract = new Map<number, number>()
  for (const { contractId = 0, amount } of entries(company, 'received', {}, { partnerId: relatedId })) {
    byContract.set(contractId, (byContract.get(contractId) ?? 0) + amount)
  }
  // The floor of 0 applies to each contract, so excess invoices on one do not eat up payments on
  // another. Received 500 with 200 taken, and received 100 with 400 taken, give 300 + 0 and not 0.
  const onContracts = sum([...byContract], ([contractId, amount]) =>
    Math.max(amount - takenAmount(company, contractId, 'invoice'), 0))
  return cents(onContracts + paidAhead(company, relatedId))
}

post('/api/tm/getInvoiceSells', ['tm:apply:add', 'rs:sale:view'], ({ company, body }) => {
  const open = openContracts(company, body.relatedId)
  if (Number(body.kktag)) {
    const all = sum(open, ({ rsAmount, invoiceAmount }) => rsAmount - invoiceAmount)
    // Each contract was capped by the same customer limit, so their sum can exceed it and is
    // capped once more. Two contracts with 500 each under a limit of 500 give 500.
    return open.length ? Math.min(all, customerLeft(company, Number(body.relatedId))) : 0
  }
  const found = search(open, body.keyword, 'sellsOrderNo', 'sellsOrderAbstract')
  return body.pageFlag ? page(found, body) : found
})

post('/api/tm/getReceptsCanBeInvoiceMoney', 'tm:apply:add', ({ company, body }) => {
  const relatedId = Number(body.relatedId)
  // takenAmount gets the customer id here and a contract id elsewhere, because applications by
  // amount are held against the customer.
  const paid = cents(paidWithoutInvoice(company, relatedId) - takenAmount(company, relatedId, 'invoice'))
  return Math.max(Math.min(paid, customerLeft(company, relatedId)), 0)
})
