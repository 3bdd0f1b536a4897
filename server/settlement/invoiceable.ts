import { FOR_SALES } from '../../src/kits/money/records'
import { cents, debts, entries, moneyText, partsOf, refuse, sameId, sum, takenAmount, type Company } from '../core'
import { PARTNER } from '../masterdata'
import { contracts, SALES } from '../sales'
import { openOf, receipts } from './receipts'
import { settlements } from './settlements'

/** The settled amount of a contract. It can be invoiced whether it is paid or not. */
export const settledOn = (company: Company, contractId: number) =>
  sum(entries(company, 'receivable', {}, { contractId }), ({ amount }) => amount)

/** The amount of a receipt that settlements in approval have reserved. */
const reserved = (company: Company, receivId: number) =>
  sum(partsOf(company, receivId, 'writeOff').filter(({ taker }) => settlements.find(company, taker)), ({ amount }) => amount)

/** Money received from a customer that is not written off against a settlement yet. */
export function paidAhead(company: Company, relatedId: number) {
  const loose = receipts.of(company).filter((row) =>
    row.reciverType === PARTNER && row.relatedId === relatedId && (row.skType || FOR_SALES) === FOR_SALES)
  return sum(loose, (row) => openOf(company, row) + reserved(company, row.receivId))
}

export const salesTo = (company: Company, relatedId: unknown) =>
  contracts.of(company).filter((row) => row.docType === SALES && row.signed > 0 && sameId(relatedId, row.relatedId))

/** The amount that a customer still has to pay on settlements. */
const owed = (company: Company, relatedId: number) =>
  -sum(debts(company, 'settlement').filter(({ partyId, amount }) => partyId === relatedId && amount < 0), ({ amount }) => amount)

/**
 * The amount that can still be invoiced to a customer, by contract and by amount together: all settled amounts and advance
 * payments, less the existing invoice applications. Advance payments only count as far as they exceed the unpaid settlements,
 * since the rest will be written off against those.
 */
export function customerLeft(company: Company, relatedId: number) {
  const own = salesTo(company, relatedId).map(({ sellsOrderId }) => sellsOrderId)
  const asked = sum([relatedId, ...own], (id) => takenAmount(company, id, 'invoice'))
  const beyond = Math.max(paidAhead(company, relatedId) - owed(company, relatedId), 0)
  return cents(sum(own, (id) => settledOn(company, id)) + beyond - asked)
}

/** Runs `takeBack`, which reduces the amount that can be invoiced. Refuses if the existing applications would exceed it. */
export function takeBackInvoiceable(company: Company, relatedId: number, takeBack: () => void) {
  const before = customerLeft(company, relatedId)
  takeBack()
  const left = customerLeft(company, relatedId)
  if (left < 0 && left < before) refuse(`该客户的开票金额将超出已结算和预收金额${moneyText(-left)}元，请先作废发票`)
}
