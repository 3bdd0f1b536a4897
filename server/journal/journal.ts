/*
 * Builds the money journal on request from two sources instead of storing it. Receipts and
 * payments come from ledger entries grouped by document, and transfers come from their own table,
 * where each gives two rows. The list, the period totals and the bank statements all read these
 * rows, so a cancelled document disappears from them together. The cancel endpoints change the
 * ledger, and the next request shows the result.
 */
import type { PartyKind } from '../../src/components/pick/records'
import { PAYMENT, RECEIPT, TRANSFER, type EntryKind, type JournalEntry } from '../../src/funds/records'
import { TRANSFER_REJECTED, TRANSFER_WAITING } from '../../src/kits/money/records'
import {
  between, byKey, cancelMoney, entries, inflow, matches, moneyDocument, moneyInto, newestFirst, outflow, page, post, refuse,
  reply, search, sum, type Company, type Entry, type MoneyDocument,
} from '../core'
import { accounts } from '../funds'
import { PARTNER } from '../masterdata'
import { takeBackInvoiceable } from '../settlement'
import { makeVouchers } from '../vouchers'
import { transfers } from './transfers'

/**
 * The added fields serve filtering on the server; the list endpoint removes most of them before it
 * answers.
 */
interface Row extends JournalEntry {
  accountId: number
  referNo: string
  partyType?: PartyKind
  partyId?: number
  /**
   * A document can concern several parties, which are then found here and not in partyType and
   * partyId.
   */
  debts?: MoneyDocument['debts']
}

const CANCELLABLE_RECEIPT = 1
const CANCELLABLE_TRANSFER = 2

/** The journal row of a receipt or payment, or undefined if it was cancelled. */
function rowOf(company: Company, booked: Entry[]): Row | undefined {
  // Entries that cancel each other out add up to 0, which is how a cancelled document is
  // recognised.
  const amount = sum(booked, moneyInto)
  // Entries without an account count for the first account of the company.
  const [{ documentId, accountId = accounts.of(company)[0].bankId }] = booked
  const document = amount ? moneyDocument(company, documentId) : undefined
  if (!document) return undefined
  const { kind, documentNo: orderNo, date: sfTime, category: lx, partyName: relatedName, referNo = '', note } = document
  const { partyType, partyId, debts } = document
  const receipt = kind === 'receipt'
  // Payments are negative in the ledger and are turned positive here, with sfType giving the
  // direction. A payment booked as -80 is shown as 80.
  return {
    sfId: documentId!, sfType: receipt ? RECEIPT : PAYMENT, sfAcount: receipt ? amount : -amount, sfTime, accountId, orderNo, lx,
    partyType, partyId, debts, relatedName, referNo, note, source: receipt ? CANCELLABLE_RECEIPT : 0,
  }
}

const states: Record<number, string> = { [TRANSFER_WAITING]: '（待审批）', [TRANSFER_REJECTED]: '（已驳回）' }

/**
 * Includes transfers that have not been approved, so a caller that needs real movements must
 * filter by status.
 */
export const transferRows = (company: Company): Row[] => transfers.of(company).flatMap((row) => {
  const { transferId, amount, billNo: orderNo, reason, applyTime: sfTime, status } = row
  const common = {
    sfType: TRANSFER, sfTime, orderNo, transferId, note: reason, referNo: '', source: CANCELLABLE_TRANSFER,
    lx: `资金调拨${states[status] ?? ''}`,
  }
  // A transfer of 3,000 gives +3,000 on the receiving and -3,000 on the paying account, each
  // naming the other account as its counterparty. The two ids keep the rows apart.
  return [
    { ...common, sfId: row.receivId, sfAcount: amount, accountId: row.inId, relatedName: row.outAccountBank },
    { ...common, sfId: row.paymentId, sfAcount: -amount, accountId: row.outId, relatedName: row.inAccountBank },
  ]
})

/** All receipts and payments, with their amounts from the ledger, so that the rows of an account add up to its balance. */
export function moneyRows(company: Company): Row[] {
  // Transfers are left out here because transferRows lists them; otherwise they would appear
  // twice.
  const moved = entries(company, [...inflow, ...outflow]).filter(({ kind }) => kind !== 'transferred')
  // One document can have several entries. Those of 50 and 40 become a single row of 90.
  return [...byKey(moved, ({ documentId = 0 }) => documentId).values()].flatMap((booked) => rowOf(company, booked) ?? [])
}

export function onAccount(company: Company, rows: Row[], accountName: unknown) {
  const wanted = accounts.of(company).find((account) => account.accountName === String(accountName))
  // An unknown account name gives no rows, since wanted is undefined and each row has an account
  // id.
  return rows.filter(({ accountId }) => accountId === wanted?.bankId)
}

const MAY_SEE = 'fs:biz:view'

post('/api/fs/getEnterpriseBill', MAY_SEE, ({ company, body }) => {
  const all = [...moneyRows(company), ...transferRows(company)]
  // The amount range ignores the sign, so a transfer row of -3,000 is found between 1,000 and
  // 5,000. One party must match both the id and the type; a match spread over two parties does not
  // count.
  const rows = (body.accountName ? onAccount(company, all, body.accountName) : all).filter((row) =>
    matches(body.sfType, row.sfType) && between(row.sfTime, body.sDate, body.eDate) &&
    between(Math.abs(row.sfAcount), body.sfsamount, body.sfeamount) &&
    (row.debts ?? [row]).some(({ partyId, partyType }) =>
      matches(body.relatedId, partyId) && matches(body.reciverType, partyType)))
  const found = search(rows, body.keyword, 'referNo', 'orderNo', 'relatedName', 'note')
  return page(newestFirst(found, 'sfTime'), body, (row) => {
    const { accountId: _account, partyId: _id, partyType: _type, debts: _all, ...shown } = row
    return shown
  })
})

post('/api/fs/cancelFsReceiptsAll', 'fs:biz:cancel', (call) => {
  const { company, body: { receivId } } = call
  // Runs while the receipt is still booked, so it has to stay ahead of the cancellation.
  makeVouchers(company)
  const { partyType, partyId } = moneyDocument(company, receivId) ?? refuse('该收款不存在或已被取消')
  const cancel = () => cancelMoney(call, 'receipt', receivId)
  // Money from a customer may already be covered by invoices by amount. The cancellation is passed
  // as a function so that it runs inside that check, which refuses it if too much would be
  // invoiced.
  if (partyType === PARTNER) takeBackInvoiceable(company, partyId, cancel)
  else cancel()
  return reply('取消成功！')
})

// Payments need no such check, because they are not money that a customer could have invoiced.
post('/api/fs/cancelpayment', 'fs:biz:cancel', (call) => {
  makeVouchers(call.company)
  cancelMoney(call, 'payment', call.body.paymentId)
  return reply('取消成功！')
})

/** The money received and paid in a period. It is calculated from the journal rows, which omit cancelled documents. */
export function flow(company: Company, from: unknown, to: unknown) {
  // Transfers are not part of moneyRows, so moving money between own accounts counts neither as
  // received nor as paid.
  const rows = moneyRows(company).filter(({ sfTime }) => between(sfTime, from, to))
  const of = (type: EntryKind) => sum(rows.filter(({ sfType }) => sfType === type), ({ sfAcount }) => sfAcount)
  return { inAmount: of(RECEIPT), outAmount: of(PAYMENT) }
}

/** The journal sends the period as `sDate` and `eDate`, the reports as `startTime` and `endTime`. */
post('/api/aa/fundAnalysisTotal', [MAY_SEE, 'fs:summary:view', 'fs:summary:inflow', 'fs:summary:outflow'], ({ company, body }) =>
  flow(company, body.sDate ?? body.startTime, body.eDate ?? body.endTime))
