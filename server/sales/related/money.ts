/*
 * Shows the money side of a sales contract: receipts, payments and employee advances. Advances
 * have a table here, while receipts and payments are derived from the ledger on each request
 * through `moneyOn`, so there is no second copy to keep in step. Both routes split its rows by the
 * sign of the amount.
 */
import { cents, entries, inflow, moneyDocument, nameOf, nextNumber, now, post, sum, table, taken, type Company } from '../../core'
import type { Contract } from '../records'

const CONFIRMED = 1

interface Advance {
  loanId: number
  loanNo: string
  sellsOrderId: number
  userId: number
  amount: number
  /** What has not been written off. */
  open: number
  subject: string
  createTime: string
}

const advances = table<Advance>('loanId')

/**
 * Nothing is written off at the start, so `open` equals `amount`.
 */
export const advance = (company: Company, { sellsOrderId, suserId }: Contract, amount: number, subject: string) =>
  advances.add(company, {
    loanNo: nextNumber(company, 'YZSQ'), sellsOrderId, userId: suserId, amount, open: amount, subject, createTime: now(),
  })

/** Receipts and payments on a sales contract, with what each brought it; those taken back are gone. */
function moneyOn(company: Company, contractId: number) {
  const moved = entries(company, 'received', {}, { contractId })
  // A document can have several entries on the contract, so its id is taken once and its entries
  // are added up below.
  return [...new Set(moved.map(({ documentId }) => documentId!))].flatMap((id) => {
    const own = moved.filter(({ documentId }) => documentId === id)
    const amount = sum(own, (entry) => entry.amount)
    // Entries of 500 and -500 add up to 0, and the document is dropped. It is also dropped if
    // `moneyDocument` finds nothing for it.
    const document = moneyDocument(company, id)
    return document && amount ? { ...document, id, amount, time: own[0].date } : []
  })
}

post('/api/fs/omsk', ({ company, body }) => {
  const rows = moneyOn(company, Number(body.sellsOrderId)).map(({ id, documentNo, referNo = '', ...row }) => ({
    ...row, id, orderNo: documentNo, referNo, status: CONFIRMED,
  }))
  // Payments are negative in the ledger but shown as positive: -200 becomes a `subAmount` of 200.
  return {
    sk: rows.filter(({ amount }) => amount > 0).map(({ id, amount, time, partyName, orderNo, referNo, status }) => ({
      receivId: id, orderNo, referNo, status, relatedName: partyName, receivTime: time, receivAmount: amount,
    })),
    fk: rows.filter(({ amount }) => amount < 0).map(({ id, amount, time, partyName, orderNo, referNo, status }) => ({
      paymentId: id, orderNo, referNo, status, reciver: partyName, paymentDate: time, subAmount: -amount,
    })),
  }
})

const ADVANCE = 1
const RECEIPT = 2

/** The advances for a contract and the money received on it, each with what is not written off. */
post('/api/om/loanreceipt', ({ company, body }) => [
  ...advances.of(company).filter(({ sellsOrderId }) => sellsOrderId === Number(body.sellsOrderId)).map((row) => ({
    docCate: '预支申请', docCateType: ADVANCE, docType: '员工借款', docAmount: row.amount, nwoDocAmount: row.open,
    createDate: row.createTime, docNo: row.loanNo, relatedName: nameOf(row.userId), note: row.subject, relatedId: row.loanId,
  })),
  ...moneyOn(company, Number(body.sellsOrderId)).filter(({ amount }) => amount > 0).map((row) => {
    // The amount from `moneyOn` covers this contract only. Here the entries of the whole document
    // count, whatever their contract, because write-offs are looked up for the whole document too:
    // 1000 received with 400 written off leaves 600.
    const docAmount = sum(entries(company, inflow, {}, { documentId: row.id }), ({ amount }) => amount)
    return {
      docCate: '收款', docCateType: RECEIPT, docType: row.category, docAmount,
      nwoDocAmount: cents(docAmount - taken(company, row.id, 'writeOff')), createDate: row.time, docNo: row.documentNo,
      relatedName: row.partyName, note: row.note, receivId: row.id,
    }
  }),
])
