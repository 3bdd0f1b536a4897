import type { OpenContract } from '../../src/invoice/records'
import { cents, entries, newestFirst, page, post, sameId, search, sum, taken, type Company } from '../core'
import { PARTNER } from '../masterdata'
import { contracts, typeName, type Contract } from '../sales'
import { openOf, receipts } from '../settlement'

/** What was settled on a contract may be invoiced, whether it was paid or not. */
export const settledOn = (company: Company, contractId: number) =>
  sum(entries(company, 'receivable', {}, { contractId }), ({ amount }) => amount)

export const rateOf = ({ devo }: Contract) => devo[0]?.taxRate ?? 0

/** The contracts of a customer with something left to invoice. */
function openContracts(company: Company, relatedId: unknown) {
  const own = contracts.of(company).filter((row) => row.docType === 1 && row.signed > 0 && sameId(relatedId, row.relatedId))
  return newestFirst(own, 'signTime').map((contract): OpenContract => {
    const { sellsOrderId, sellsOrderNo, sellsOrderAbstract, orderType, amount, devo } = contract
    return {
      sellsOrderId, sellsOrderNo, sellsOrderAbstract, orderType, amount, categoryName: typeName(company, contract),
      rsAmount: settledOn(company, sellsOrderId), invoiceAmount: taken(company, sellsOrderId, 'invoice'),
      omSellsOrderDeatils: devo.map(({ taxRate }) => ({ taxRate })),
    }
  }).filter(({ rsAmount, invoiceAmount }) => rsAmount > invoiceAmount)
}

const SALE = 1

/**
 * What a customer has paid and no application by contract has asked for: money on contracts beyond their invoices, and
 * money that belongs to no contract yet. Applications by amount take their parts of it.
 */
export function paidWithoutInvoice(company: Company, relatedId: number) {
  const byContract = new Map<number, number>()
  for (const { contractId = 0, amount } of entries(company, 'received', {}, { partnerId: relatedId })) {
    byContract.set(contractId, (byContract.get(contractId) ?? 0) + amount)
  }
  const onContracts = sum([...byContract], ([contractId, amount]) =>
    Math.max(amount - taken(company, contractId, 'invoice'), 0))
  const loose = receipts.of(company).filter((row) =>
    row.reciverType === PARTNER && row.relatedId === relatedId && Number(row.skType || SALE) === SALE)
  return cents(onContracts + sum(loose, (row) => openOf(company, row)))
}

post('/api/tm/getInvoiceSells', ['tm:apply:add', 'rs:sale:view'], ({ company, body }) => {
  const open = openContracts(company, body.relatedId)
  if (Number(body.kktag)) return sum(open, ({ rsAmount, invoiceAmount }) => rsAmount - invoiceAmount)
  const found = search(open, body.keyword, 'sellsOrderNo', 'sellsOrderAbstract')
  return body.pageFlag ? page(found, body) : found
})

post('/api/tm/getReceptsCanBeInvoiceMoney', 'tm:apply:add', ({ company, body }) => {
  const relatedId = Number(body.relatedId)
  return Math.max(cents(paidWithoutInvoice(company, relatedId) - taken(company, relatedId, 'invoice')), 0)
})
