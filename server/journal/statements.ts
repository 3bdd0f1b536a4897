/*
 * Puts together a bank statement for one account out of journal rows and bank entries that nobody
 * has claimed. Both are brought into the same shape, with a positive amount and a word for the
 * direction, so that one set of filters, one search and one sort order serve them all. Nothing is
 * stored, and the statement follows the journal.
 */
import { PAYMENT, type StatementLine } from '../../src/funds/records'
import { TRANSFERRED } from '../../src/kits/money/records'
import { between, matches, newestFirst, page, post, search } from '../core'
import { accounts } from '../funds'
import { unclaimedEntries } from '../settlement'
import { moneyRows, onAccount, transferRows } from './journal'
import { transfers } from './transfers'

/** The bank statement of an account: its receipts, payments and transfers, and bank entries that are not claimed yet. */
post('/api/fs/getFsBankJournalByAnyField', 'fs:biz:view', ({ company, body }) => {
  // The journal also lists transfers that are waiting or rejected, but those have not touched the
  // bank account.
  const moved = transferRows(company).filter(({ transferId }) => transfers.find(company, transferId)?.status === TRANSFERRED)
  // Payments have positive amounts and are known by their type, whereas transfers are known by
  // their sign: -3,000 becomes an outgoing line of 3,000.
  const known = onAccount(company, [...moneyRows(company), ...moved], body.companyAccountname).map((row): StatementLine => ({
    lx: row.sfType === PAYMENT || row.sfAcount < 0 ? '付款' : '收款', referNo: row.referNo, relatedAccountname: row.relatedName,
    journalTime: row.sfTime, note: row.note || row.lx, inoutAmount: Math.abs(row.sfAcount),
  }))
  const account = accounts.of(company).find(({ accountName }) => accountName === body.companyAccountname)
  // Unclaimed entries have no document yet, so the journal cannot contain them. They are listed as
  // incoming money.
  const unclaimed = unclaimedEntries(company)
    .filter(({ companyBankid }) => companyBankid === account?.bankId)
    .map(({ referNo, relatedAccountname, journalTime, inoutAmount }): StatementLine => ({
      lx: '收款', referNo, relatedAccountname, journalTime, inoutAmount, note: '待认领',
    }))
  const types: Record<string, string> = { 1: '收款', 2: '付款' }
  // Amounts are already positive here, so the limits work alike for both directions.
  const rows = [...known, ...unclaimed].filter((row) =>
    matches(types[body.billType], row.lx) && between(row.journalTime, body.jsDate, body.jeDate) &&
    between(row.inoutAmount, body.samount, body.eamount))
  return page(newestFirst(search(rows, body.keyword, 'referNo', 'relatedAccountname'), 'journalTime'), body)
})
