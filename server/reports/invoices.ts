/** Invoices by partner. */
import type { InvoiceSum } from '../../src/reports/records'
import { entries, page, post, search, sum, taxIn, type Call, type Company, type Entry } from '../core'
import { contracts, rateOf } from '../sales'
import { grouped } from './groups'
import { monthOf } from './spans'

/**
 * Either a booked invoice, with its amount and tax, or the open part of a contract, with the two
 * uninvoiced fields. The report adds up both sorts together.
 */
type Part = Pick<Entry, 'partnerId'> & Partial<Omit<InvoiceSum, 'relatedName'>>

/** The amounts that were settled on contracts until a date, but are not invoiced. */
function notInvoiced(company: Company, to: string): Part[] {
  // By contract, what was settled less what was invoiced: 1000 receivable and 400 invoiced leave
  // 600. Entries without a contract are left out.
  const open = new Map<number, number>()
  for (const { kind, contractId, amount } of entries(company, ['receivable', 'invoiceOut'], { to })) {
    if (contractId) open.set(contractId, (open.get(contractId) ?? 0) + (kind === 'receivable' ? amount : -amount))
  }
  return contracts.of(company).flatMap((contract) => {
    const { sellsOrderId, relatedId: partnerId } = contract
    const amount = sum([open.get(sellsOrderId)], (one) => one)
    // A contract invoiced in full or beyond gives no part, so its excess does not reduce what is
    // open on another contract of the same partner.
    return amount > 0 ? [{ partnerId, unInvoiceAmount: amount, unInvoiceTax: taxIn(amount, rateOf(contract)) }] : []
  })
}

function report(company: Company, kind: 'invoiceOut' | 'invoiceIn', period: unknown): InvoiceSum[] {
  const { from, to } = monthOf(period)
  const parts: Part[] = entries(company, kind, { from, to })
  // These amounts reach back before the month, because notInvoiced gets its end but no start.
  const open = kind === 'invoiceOut' ? notInvoiced(company, to) : []
  // Grouping both sorts in one list gives a row even to a partner that has open amounts but no
  // invoice in the month.
  const rows = grouped(company, 'partner', [...parts, ...open], (part) => part).map(({ rowName: relatedName, rows: own }) => {
    const total = (key: keyof Omit<InvoiceSum, 'relatedName'>) => sum(own, (part) => part[key])
    return {
      relatedName, tax: total('tax'), amount: total('amount'),
      ...(kind === 'invoiceOut' && { unInvoiceTax: total('unInvoiceTax'), unInvoiceAmount: total('unInvoiceAmount') }),
    }
  })
  const whole = ({ amount, unInvoiceAmount = 0 }: InvoiceSum) => amount + unInvoiceAmount
  return rows.filter(whole).sort((a, b) => whole(b) - whole(a))
}

const invoiceReport = (kind: 'invoiceOut' | 'invoiceIn') => ({ company, body }: Call) =>
  page(search(report(company, kind, body.period), body.keyword, 'relatedName'), {})

post('/api/sys/getOutputInvoiceSituation', 'rpt:invoice:bal:view', invoiceReport('invoiceOut'))
post('/api/sys/getInputInvoiceSituation', 'tm:inbound:view', invoiceReport('invoiceIn'))
