/*
 * Stores settlements and refunds and carries their effects to contract terms, customer debts,
 * receipts and deliveries. `hold` reserves amounts when a row is submitted; `approval` then makes
 * them final and books the debt, or releases them on rejection. Approved rows are offered for
 * payment through `registerDebts`, whose `changed` derives the status from the money moved. The
 * amounts in use are kept as parts of the kinds 'settle', 'refund', 'writeOff' and 'pay', so a
 * step that turns one kind into another has to release the first.
 */
import type { Settlement } from '../../src/settlement/records'
import {
  IN_APPROVAL, PAID, PARTLY_RECEIVED, RECEIVED, REFUND, REJECTED, UNPAID, UNRECEIVED,
} from '../../src/settlement/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, book, cents, daysAfter, matches, refuse, registerDebts, releaseParts, settled, sum, table, takenAmount, takeParts,
  type Company, type Debt, type Who,
} from '../core'
import { PARTNER } from '../masterdata'
import { deliverSettled } from '../delivery'
import { agreedOf, contracts, deliversWith, type Contract } from '../sales'
import { changeWriteOffs, forgetCancelled, receipts, usableSince, writeOffReceipt } from './receipts'

export interface Line {
  /**
   * Identifies the line itself. Payments can be recorded against it, which is why `movedOn` adds
   * up the lines as well as the settlement.
   */
  objId: number
  settlementId: number
  /**
   * Positive for a refund, too; the sign comes from `jstype` where the amount is used.
   */
  amount: number
}

export type Row = Pick<
  Settlement,
  | 'receivableId' | 'receivableNo' | 'jstype' | 'status' | 'subject' | 'receivableDate' | 'arrivalDate' | 'relatedId'
  | 'relatedName' | 'relatedType' | 'paymentId' | 'note' | 'projectId' | 'fjList' | 'userId' | 'source' | 'amount'
> & {
  sellsOrderId?: number
  subId?: number
  lines: Line[]
  /** The parts of earlier receipts to write off against the settlement. */
  receipts: { receivId: number; amount: number }[]
  createTime: string
}

export const settlements = table<Row, 'receivableId'>('receivableId')
forgetCancelled(settlements)

/**
 * The term of payment if the settlement has no `arrivalDate`, counted from `receivableDate`.
 */
const DAYS_TO_PAY = 30

export const contractOf = (company: Company, { sellsOrderId }: Row) => contracts.find(company, sellsOrderId)

/** The amount received on a settlement or, for a refund, paid. With `takenAmount`, includes payments that await approval. */
export const movedOn = (company: Company, { receivableId, lines }: Row, moved = settled) =>
  sum([receivableId, ...lines.map(({ objId }) => objId)], (id) => moved(company, id, 'pay'))

/** Books the amount as owed by the customer; a refund reduces the debt. */
function bookOwed(company: Company, row: Row) {
  const { suserId, deptId, projectId, sellsOrderId } = agreedOf(company, row.sellsOrderId)
  book(company, {
    kind: 'receivable', amount: row.jstype === REFUND ? -row.amount : row.amount, partnerId: row.relatedId,
    dueDate: row.arrivalDate || daysAfter(row.receivableDate, DAYS_TO_PAY), employeeId: suserId, deptId,
    projectId, contractId: sellsOrderId, documentId: row.receivableId, date: row.receivableDate,
  })
}

/**
 * Counts the lines as settled on their contract terms, with a refund as a negative part: 3,000.05
 * settled and 500 refunded leaves 2,500.05, and the term is open again for the 500.
 */
function settleTerms(company: Company, row: Row) {
  const sign = row.jstype === REFUND ? -1 : 1
  const terms = contracts.get(company, row.sellsOrderId).sevo
  takeParts(company, row.receivableId, 'settle', row.lines.map(({ settlementId, amount }) => {
    // The contract may have changed since the lines were chosen, so a line whose term is gone is
    // refused.
    const { termName, amount: whole } = terms.find((term) => term.settlementId === settlementId) ?? refuse('结算条件已变化，请重新选择')
    return { fromId: settlementId, amount: sign * amount, whole, name: termName }
  }))
}

/** Reserves the amounts that a submitted settlement settles, refunds or writes off, so that no other document can use them. */
export function hold(company: Company, row: Row) {
  const { receivableId } = row
  if (row.jstype === REFUND) {
    // A waiting refund is measured against the settled amount and leaves the term itself closed.
    // It opens the term only on approval.
    takeParts(company, receivableId, 'refund', row.lines.map(({ settlementId, amount }) =>
      ({ fromId: settlementId, amount, whole: settled(company, settlementId, 'settle'), name: '已结金额' })))
    return
  }
  settleTerms(company, row)
  // Each receipt can be reserved up to the amount received, shared with the other documents that
  // write it off.
  takeParts(company, receivableId, 'writeOff', row.receipts.map(({ receivId, amount }) => {
    const { receivAmount, orderNo } = receipts.get(company, receivId)
    return { fromId: receivId, amount, whole: receivAmount, name: `收款单${orderNo}` }
  }))
}

/** Writes off the chosen receipts against the settlement, line by line, each up to its open amount. */
function useReceipts(who: Who, row: Row) {
  const { company } = who
  const { receivableId } = row
  // The reservation made by `hold` has to go first, because the write-offs below take up the same
  // amount of the receipt.
  releaseParts(company, receivableId, 'writeOff')
  for (const { receivId, amount } of row.receipts) {
    const receipt = receipts.get(company, receivId)
    const date = usableSince(company, receipt, row.receivableDate)
    let left = amount
    changeWriteOffs(company, receipt, () => {
      for (const { objId, settlementId, amount: whole } of row.lines) {
        // Writing off 600 against lines of 400 and 500 gives 400 and then 200. Payments awaiting
        // approval count as taken, so a line is not paid beyond its amount.
        const part = Math.min(left, cents(whole - takenAmount(company, objId, 'pay')))
        // Skips lines that are already covered, and the remaining lines once the receipt's amount
        // is used up.
        if (part <= 0) continue
        writeOffReceipt(who, receipt, { kind: 'settlement', documentId: receivableId, settlementId, amount: part, date })
        left = cents(left - part)
      }
    })
  }
}

export const approval = approvable('settlement', settlements, {
  number: 'receivableNo', title: 'relatedName', amount: 'amount', creator: 'userId', created: 'createTime', subKind: 'jstype',
  tabType: ({ jstype }) => (jstype === REFUND ? 1 : 2),
  status: { waiting: IN_APPROVAL, approved: UNRECEIVED, rejected: REJECTED },
  // Books the debt for both types. A refund ends there, after opening its terms again; a
  // settlement goes on to use its receipts and, if the company works that way, to deliver.
  approved(row, who) {
    const { company } = who
    bookOwed(company, row)
    if (row.jstype === REFUND) {
      row.status = UNPAID
      // The reserved refund becomes a negative settled part. If both stayed, 500 would count
      // twice: of 3,000.05 settled, 2,000.05 instead of 2,500.05 would remain refundable.
      releaseParts(company, row.receivableId, 'refund')
      settleTerms(company, row)
      return
    }
    useReceipts(who, row)
    if (deliversWith(company)) deliverSettled(company, contracts.get(company, row.sellsOrderId), row)
  },
  // No kind is named, since `hold` may have reserved terms, refunds or receipts.
  rejected: ({ receivableId }, { company }) => releaseParts(company, receivableId),
  readers: () => ['rs:sale:view', 'fs:receive:view', 'fs:biz:view', 'om:sale:view'],
})

/**
 * Settlements that have passed approval, whether or not money has come in. Waiting, rejected and
 * cancelled ones have nothing to deliver.
 */
const SETTLED = [UNRECEIVED, PARTLY_RECEIVED, RECEIVED]

/**
 * Call this after a refund was cancelled. Refunded amounts stay delivered, so settling them again has delivered nothing. Without
 * the refund, these later settlements have to be delivered, too.
 */
export function deliverRest(company: Company, contract: Contract) {
  if (!deliversWith(company)) return
  const own = settlements.of(company).filter(({ sellsOrderId }) => sellsOrderId === contract.sellsOrderId)
  // Settlements that were already delivered are passed on as well, so this relies on
  // `deliverSettled` adding only what is missing.
  for (const row of own) if (row.jstype !== REFUND && isOneOf(row.status, ...SETTLED)) deliverSettled(company, contract, row)
}

/**
 * Undefined if the contract or its term no longer exists, so callers need a fallback.
 */
export const termIn = (contract: Contract | undefined, { settlementId }: Line) =>
  contract?.sevo.find((term) => term.settlementId === settlementId)

/** The open amount of a settlement: below 0 if the company receives the money, above 0 if it pays a refund. */
function asDebt(company: Company, row: Row): Debt {
  const contract = contracts.find(company, row.sellsOrderId)
  const { suserId, deptId, projectId, sellsOrderId } = agreedOf(company, row.sellsOrderId)
  const refund = row.jstype === REFUND
  // Payments awaiting approval are deducted, so the same amount is not offered twice. With 600 of
  // 1,000 taken, a settlement yields -400.
  const open = cents(row.amount - movedOn(company, row, takenAmount))
  const terms = row.lines.map((line) => ({
    lineId: line.objId, settlementId: line.settlementId, termName: termIn(contract, line)?.termName ?? '',
    amount: cents(line.amount - takenAmount(company, line.objId, 'pay')),
  }))
  return {
    kind: 'settlement', documentId: row.receivableId, documentNo: row.receivableNo, date: row.receivableDate,
    title: row.subject, category: refund ? '结算退款单' : '应收结算单', partyType: PARTNER, partyId: row.relatedId,
    subId: row.subId, userId: row.userId, deptId, projectId, contractId: sellsOrderId, amount: refund ? open : -open,
    terms: refund ? undefined : terms.filter(({ amount }) => amount > 0),
    books: { kind: 'received', employeeId: suserId },
  }
}

/**
 * Fully received or paid rows are left out, as nothing is open on them.
 */
const AWAITED = [UNRECEIVED, PARTLY_RECEIVED, UNPAID]

registerDebts('settlement', {
  open: (company, documentId) =>
    settlements.of(company)
      .filter(({ receivableId, status }) => isOneOf(status, ...AWAITED) && matches(documentId, receivableId))
      .map((row) => asDebt(company, row)),
  // Derives the status afresh from approved payments, so it also goes back: 1,000.01 of 3,000.05
  // is partly received, and once that receipt is cancelled, the settlement is unreceived again.
  changed(company, documentId) {
    const row = settlements.get(company, documentId)
    const moved = movedOn(company, row)
    const [none, all] = row.jstype === REFUND ? [UNPAID, PAID] : [UNRECEIVED, RECEIVED]
    row.status = !moved ? none : moved < row.amount ? PARTLY_RECEIVED : all
  },
})
