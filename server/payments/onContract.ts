/*
 * Answers a lookup for one contract with a single list in which advances come first and incoming
 * money second, each row carrying its full amount and what is left of it after write-offs.
 */
import { CANCELLED, kindName, DRAFT, REJECTED } from '../../src/payments/records'
import { isOneOf } from '../../src/shell/status'
import { cents, entries, inflow, post, sum, takenAmount } from '../core'
import { partyName } from '../masterdata'
import { contracts, moneyOn, PURCHASES, readsContract } from '../sales'
import { loans } from './loans'

/** The advances for a purchase contract, or for the project of a sales contract, and the money received on it. */
post('/api/om/loanreceipt', readsContract, ({ company, body }) => {
  const { sellsOrderId, docType, projectId } = contracts.get(company, body.sellsOrderId)
  // For other contracts the link is the project, and an advance that names a contract of its own
  // is left out. Without a project the result is empty.
  const advances = loans.of(company).filter((loan) =>
    docType === PURCHASES ? loan.sellOrderId === sellsOrderId : projectId && !loan.sellOrderId && loan.projectId === projectId)
  return [
    ...advances.filter(({ status }) => !isOneOf(status, DRAFT, REJECTED, CANCELLED)).map((loan) => ({
      docCate: '预支申请', docCateType: 1, docType: kindName(loan.billType), docAmount: loan.amount,
      nwoDocAmount: cents(loan.amount - takenAmount(company, loan.loanId, 'writeOff')), createDate: loan.createTime,
      docNo: loan.loanNo, relatedName: partyName(company, loan.reciverType, loan.reciverId), note: loan.subject,
      relatedId: loan.loanId,
    })),
    ...moneyOn(company, sellsOrderId).filter(({ amount }) => amount > 0).map((row) => {
      // The amount is summed from the booked inflow entries of this document, and the write-offs
      // are subtracted from that sum, not from the amount of the row.
      const docAmount = sum(entries(company, inflow, {}, { documentId: row.id }), ({ amount }) => amount)
      return {
        docCate: '收款', docCateType: 2, docType: row.category, docAmount,
        nwoDocAmount: cents(docAmount - takenAmount(company, row.id, 'writeOff')), createDate: row.time, docNo: row.documentNo,
        relatedName: row.partyName, note: row.note, receivId: row.id,
      }
    }),
  ]
})
