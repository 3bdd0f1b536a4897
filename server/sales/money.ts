/*
 * Nets the received and paid ledger entries of a contract for each money document and serves them
 * as two lists. The sign of the net amount decides the list: above 0 goes to `sk`, below 0 to
 * `fk`, where it is turned positive again.
 */
import { CONFIRMED } from '../../src/kits/money/records'
import { entries, moneyDocument, post, sum, type Company } from '../core'
import { readsContract } from './records'

/**
 * Receipts and payments on a contract; `amount` is above 0 for money received, below 0 for money paid. Cancelled documents are
 * left out, since their entries add up to 0.
 */
export function moneyOn(company: Company, contractId: number) {
  const moved = entries(company, ['received', 'paid'], {}, { contractId })
  return [...new Set(moved.map(({ documentId }) => documentId!))].flatMap((id) => {
    const own = moved.filter(({ documentId }) => documentId === id)
    // A document with 500 received and 200 paid on this contract nets to 300.
    const amount = sum(own, (entry) => (entry.kind === 'paid' ? -entry.amount : entry.amount))
    const document = moneyDocument(company, id)
    // `amount` comes after the spread, so the share of this contract replaces any total that the
    // document carries.
    return document && amount ? { ...document, id, amount, time: own[0].date } : []
  })
}

post('/api/fs/omsk', readsContract, ({ company, body }) => {
  const rows = moneyOn(company, Number(body.sellsOrderId)).map(({ id, documentNo, referNo = '', ...row }) => ({
    ...row, id, orderNo: documentNo, referNo, status: CONFIRMED,
  }))
  return {
    sk: rows.filter(({ amount }) => amount > 0).map(({ id, amount, time, partyName, orderNo, referNo, status }) => ({
      receivId: id, orderNo, referNo, status, relatedName: partyName, receivTime: time, receivAmount: amount,
    })),
    fk: rows.filter(({ amount }) => amount < 0).map(({ id, amount, time, partyName, orderNo, referNo, status }) => ({
      paymentId: id, orderNo, referNo, status, reciver: partyName, paymentDate: time, subAmount: -amount,
    })),
  }
})
