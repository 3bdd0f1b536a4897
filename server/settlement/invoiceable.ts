import { FOR_SALES } from '../../src/kits/money/records'
import { cents, debts, entries, moneyText, partsOf, refuse, sameId, sum, taken, type Company } from '../core'
import { PARTNER } from '../masterdata'
import { contracts, SALES } from '../sales'
import { openOf, receipts } from './receipts'
import { settlements } from './settlements'

/** What was settled on a contract may be invoiced, whether it was paid or not. */
export const settledOn = (company: Company, contractId: number) =>
  sum(entries(company, 'receivable', {}, { contractId }), ({ amount }) => amount)

/** What settlements that wait for their approval want of a receipt. */
const wanted = (company: Company, receivId: number) =>
  sum(partsOf(company, receivId, 'writeOff').filter(({ taker }) => settlements.find(company, taker)), ({ amount }) => amount)

/** Money of a customer that belongs to no contract yet. */
export function paidAhead(company: Company, relatedId: number) {
  const loose = receipts.of(company).filter((row) =>
    row.reciverType === PARTNER && row.relatedId === relatedId && (row.skType || FOR_SALES) === FOR_SALES)
  return sum(loose, (row) => openOf(company, row) + wanted(company, row.receivId))
}

export const salesTo = (company: Company, relatedId: unknown) =>
  contracts.of(company).filter((row) => row.docType === SALES && row.signed > 0 && sameId(relatedId, row.relatedId))

/** What a customer has still to pay of the settlements. */
const owed = (company: Company, relatedId: number) =>
  -sum(debts(company, 'settlement').filter(({ partyId, amount }) => partyId === relatedId && amount < 0), ({ amount }) => amount)

/**
 * What all applications of a customer together may still ask for, by contract or by amount: what was settled, and what was
 * paid beyond that. Money that only waits to be written off against a settlement adds nothing to it.
 */
export function customerLeft(company: Company, relatedId: number) {
  const own = salesTo(company, relatedId).map(({ sellsOrderId }) => sellsOrderId)
  const asked = sum([relatedId, ...own], (id) => taken(company, id, 'invoice'))
  const beyond = Math.max(paidAhead(company, relatedId) - owed(company, relatedId), 0)
  return cents(sum(own, (id) => settledOn(company, id)) + beyond - asked)
}

/** Takes back what a customer was invoiced for, as long as the invoices stay within the rest. */
export function takeBackInvoiceable(company: Company, relatedId: number, takeBack: () => void) {
  const before = customerLeft(company, relatedId)
  takeBack()
  const left = customerLeft(company, relatedId)
  if (left < 0 && left < before) refuse(`该客户的开票金额将超出已结算和预收金额${moneyText(-left)}元，请先作废发票`)
}
