/** Analysis of the money received and paid, with the documents behind each figure. */
import { EMPLOYEE } from '../../src/components/pick/records'
import { PAYMENT, RECEIPT, type EntryKind } from '../../src/funds/records'
import { TRANSFERRED } from '../../src/kits/money/records'
import { between, entries, inflow, moneyInto, outflow, page, post, sum, type Body, type Company, type Right } from '../core'
import { moneyRows } from '../journal/journal'
import { transfers } from '../journal/transfers'
import { chosenOf, grouped, headOf, ofGroup, ranked, type About, type GroupedBy } from './groups'

/** The part of a receipt, payment or transfer that was for one purpose. */
interface Part extends About {
  /**
   * Parts of one document share this id, by which `documents` joins them again.
   */
  rowId: number
  orderNo: string
  rowName: string
  businessDate: string
  /**
   * Positive for money in a receipt analysis; the paying side of a transfer is negative.
   */
  amount: number
}

const TRANSFERS = '资金调拨'

/** Transfers between the company's accounts: each gives two rows that add up to 0. */
const transferred = (company: Company, from: unknown, to: unknown) =>
  transfers.of(company)
    .filter(({ status, applyTime }) => status === TRANSFERRED && between(applyTime, from, to))
    .flatMap(({ receivId, paymentId, billNo: orderNo, applyTime: businessDate, amount, reason, userId: employeeId }): Part[] => {
      // Both rows share number, date and employee but have different ids, so the document list
      // shows them as two rows and does not cancel them out.
      const common = { orderNo, businessDate, employeeId, type: TRANSFERS, rowName: reason }
      return [{ ...common, rowId: receivId, amount }, { ...common, rowId: paymentId, amount: -amount }]
    })

/** The receipts or payments of the journal, split by purpose. */
function movedBy(company: Company, direction: EntryKind, from: unknown, to: unknown): Part[] {
  // Keyed by document id, so that each entry below finds its journal row directly. Direction and
  // period are checked here on the journal row, not on the entry.
  const rows = new Map(moneyRows(company)
    .filter(({ sfType, sfTime }) => sfType === direction && between(sfTime, from, to))
    .map((row) => [row.sfId, row]))
  // Payments have the sign of `moneyInto` reversed, so both analyses can be read as amounts of
  // their own direction.
  const sign = direction === RECEIPT ? 1 : -1
  return entries(company, [...inflow, ...outflow]).flatMap((entry): Part[] => {
    // Transfer entries are skipped because `transferred` builds their rows. An entry whose
    // document is not among the selected rows is dropped too.
    const row = entry.kind === 'transferred' ? undefined : rows.get(entry.documentId ?? 0)
    if (!row) return []
    // If the entry settled a document listed in the row's debts, that document supplies party,
    // category and title; otherwise the journal row does.
    const debt = row.debts?.find(({ documentId }) => documentId === entry.settles)
    const { partyType, partyId } = debt ?? row
    // The party counts as either employee or partner, never both. A partner id of 0 becomes
    // undefined, so it is treated as no partner.
    const party = partyType === EMPLOYEE ? { employeeId: partyId } : { partnerId: partyId || undefined }
    // The employee and partner booked on the entry come first; the party only fills what the entry
    // leaves undefined.
    const { partnerId, employeeId = party.employeeId, deptId, projectId } = entry
    return [{
      rowId: row.sfId, orderNo: row.orderNo, businessDate: row.sfTime, type: debt?.category ?? row.lx,
      rowName: debt?.title ?? (row.note || row.relatedName),
      partnerId: partnerId ?? party.partnerId, employeeId, deptId, projectId, amount: sign * moneyInto(entry),
    }]
  })
}

const groups: Record<string, GroupedBy> = { 1: 'type', 2: 'employee', 3: 'department', 4: 'project', 5: 'partner' }

/**
 * The `orderType` that sorts by amount; other values sort by date.
 */
const BY_AMOUNT = '2'

/** Adds up the parts of each document. */
function documents(parts: Part[]) {
  const found = new Map<number, Part>()
  for (const part of parts) {
    const known = found.get(part.rowId)
    // Details of the first part are kept and only the amount grows: parts of 100 and -30 give one
    // row of 70. `amount` has to come after both spreads, or the earlier amount would overwrite
    // the sum.
    found.set(part.rowId, { ...part, ...known, amount: sum([known, part], (one) => one?.amount) })
  }
  // Documents whose parts cancel out are not listed.
  return [...found.values()].filter(({ amount }) => amount)
}

/**
 * Registers two requests that share `partsOf`: the totals by group, and under the same path with
 * `List` the documents of one group. For the same period both start from the same parts, so a list
 * adds up to its group's figure.
 */
function analysis(path: string, needs: Right, partsOf: (company: Company, body: Body) => Part[]) {
  post(`/api/aa/${path}`, needs, ({ company, body }) => {
    const by = chosenOf(groups, body.type)
    const rows = grouped(company, by, partsOf(company, body), (part) => part).map((group) => ({
      ...headOf(by, group, by === 'employee' ? 'userName' : undefined), amount: sum(group.rows, ({ amount }) => amount),
    }))
    return { pageInfo: page(ranked(rows, ({ amount }) => amount, body.keyword), {}) }
  })

  post(`/api/aa/${path}List`, needs, ({ company, body }) => {
    // Here the dimension comes from `PickDimension.value`, not from `type` as in the totals, and
    // `rowId` names the group. The group is selected before parts are joined, so a document split
    // over two groups shows only this group's share.
    const own = ofGroup(company, chosenOf(groups, body.PickDimension?.value), body.rowId, partsOf(company, body), (part) => part)
    const rows = documents(own).sort((a, b) =>
      (String(body.orderType) === BY_AMOUNT ? b.amount - a.amount : b.businessDate.localeCompare(a.businessDate)))
    return {
      pageInfo: page(rows, body, ({ rowId, rowName, type: categoryName, orderNo, businessDate, amount }) =>
        ({ rowId, rowName, categoryName, orderNo, businessDate, amount })),
    }
  })
}

// Transfers appear among the receipts without changing their total, since their two rows add up to
// 0.
analysis('fundAnalysisInner', 'fs:summary:inflow', (company, { startTime, endTime }) =>
  [...movedBy(company, RECEIPT, startTime, endTime), ...transferred(company, startTime, endTime)])
// Payments leave transfers out altogether.
analysis('fundAnalysisOuter', 'fs:summary:outflow', (company, { startTime, endTime }) =>
  movedBy(company, PAYMENT, startTime, endTime))
