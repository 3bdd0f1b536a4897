/*
 * Records invoice applications for sales contracts and books them in the ledger. `invoice` stores
 * the application first, because the ledger entry refers to its `invoiceId`, and the route lists
 * the applications of one contract.
 */
import type { InvoiceRow } from '../../../src/components/contract/records'
import { book, nameOf, nextNumber, now, page, post, same, table, taxIn, type Company } from '../../core'
import type { Contract } from '../records'

/** An application for an invoice to the customer. */
interface InvoiceApply extends InvoiceRow {
  sellsOrderId: number
}

const applications = table<InvoiceApply>('invoiceId')

const SIGNED_FOR = 3
const STANDARD_RATE = 0.13

export function invoice(company: Company, { sellsOrderId, relatedId, relatedName, suserId, devo }: Contract, amount: number) {
  // The digits of the current time without the first two; the invoice number and the express
  // number both end in them.
  const number = now().replace(/\D/g, '').slice(2)
  const { invoiceId } = applications.add(company, {
    invoiceNo: nextNumber(company, 'KPSQ'), sellsOrderId, relatedName, createTime: now(), invoiceDate: now(),
    claimer: nameOf(suserId), invoiceMoney: amount, status: SIGNED_FOR, invoiceType: 1, invoiceNumber: `2433${number}`,
    expressCompany: '顺丰速运', expressNo: `SF10${number}`,
  })
  // The rate of the first line stands for the whole amount. A rate of 0 is kept, since `??`
  // replaces just a missing one.
  const tax = taxIn(amount, devo[0]?.taxRate ?? STANDARD_RATE)
  book(company, {
    kind: 'invoiceOut', amount, tax, partnerId: relatedId, employeeId: suserId, contractId: sellsOrderId, documentId: invoiceId,
  })
}

post('/api/tm/getInvoice', ({ company, body }) =>
  page(applications.of(company).filter(({ sellsOrderId }) => same(body.sellsOrderId, sellsOrderId)), body),
)
