/*
 * Answers read requests about expense reports: the filtered list, one report in full, the reports
 * of a purchase contract, and the terms, totals and prepayments still open on purchases. For the
 * list, `found` checks the view right, then filters and sorts the stored reports, and `page` cuts
 * the result with `listed` shaping the rows. `named` resolves ids to names for the list, the full
 * report and the contract list. It drops the stored `lines` and `settlements`, so the full report
 * puts freshly computed ones in their place.
 */
import {
  CANCELLED, DRAFT, IN_APPROVAL, ON_HOLD, OTHER, PAID, PARTLY_PAID, PURCHASE, REJECTED, REPORT, SUBMITTED, UNPAID,
  type ExpenseReport, type OpenTerm, type ReportRow,
} from '../../src/expense/records'
import type { SpendingRecord } from '../../src/kits/spending/records'
import { AUTOMATIC } from '../../src/settlement/records'
import {
  between, booked, dayOf, get, matches, matchesOwnerFilter, maySee, nameOf, newestFirst, owedAt, page, post, refuse, sameId,
  search, sum, type Call, type Company,
} from '../core'
import { departments } from '../core/people'
import { invoiceOf, shownInvoice } from '../incoming'
import { partyName, paymentMethods, subName } from '../masterdata'
import { projects } from '../projects'
import { contracts, PURCHASES, readsContract, RUNNING } from '../sales'
import { voucherRows } from '../vouchers'
import { reports, rightsOf, typeName, type Report } from './records'
import { approval, linesShown, read } from './reports'
import { openTerms, prepayments, termsOf } from './settle'

/** A report with the names for its ids. */
const named = (company: Company, { lines: _lines, settlements: _terms, ...report }: Report) => ({
  ...report,
  typeName: typeName(company, report.erType),
  suserId: report.userId,
  erName: nameOf(report.userId),
  deptName: departments.find(company, report.deptId)?.deptName ?? '',
  payee: partyName(company, report.payeeType, report.payeeId),
  subName: subName(company, report.payeeId, report.subId),
  paymentMethod: paymentMethods.find(company, report.paymentId)?.paymentMethod ?? '',
  projectName: projects.find(company, report.projectId)?.projectName ?? '',
  sellsOrderNo: contracts.find(company, report.sellOrderId)?.sellsOrderNo ?? '',
})

/**
 * Takes the call first, because the approval fields of a row are worked out from the call as well
 * as the report. Attachments are left out of rows, and the amount and bank details are repeated
 * under the keys that `ReportRow` expects.
 */
function listed(call: Call) {
  return (report: Report): ReportRow => {
    const { fjList: _files, ...row } = named(call.company, report)
    return {
      ...row, wfvtId: approval.turn(call, report).wfvtId, ...approval.nextApprover(call, report), eramount: report.amount,
      bankName: report.relatedBankName, bankAccount: report.relatedBankAccount,
    }
  }
}

/** The statuses shown in each tab of the lists. */
const tabs: Record<string, number[]> = {
  1: [DRAFT, REJECTED], 2: [SUBMITTED, IN_APPROVAL], 3: [UNPAID, PARTLY_PAID, ON_HOLD], 4: [PAID, CANCELLED],
}

/**
 * The owner's name is not stored on a report, so `erName` is matched after the map that looks it
 * up. The sort key is text, hence the padded id: unpadded, 9 would rank above 10 on the same day.
 */
function found(call: Call) {
  const { company, body, can } = call
  // Without `erType`, list other expenses of all types.
  const erType = Number(body.erType)
  // A missing `erType` becomes NaN, which is falsy here and in the filter below, so the right that
  // is checked belongs to the same kind of report as the rows returned.
  if (!can(rightsOf({ erType: erType || OTHER }).view)) refuse('您无此权限')
  // Refunds are left out by the category test. A `status` that names no tab leaves all statuses
  // in, while 3 keeps only unpaid, partly paid and held reports. The view right opens the list,
  // but `maySee` still decides on each report.
  const rows = reports.of(company).filter((row) =>
    row.erCategory === REPORT && (erType ? row.erType === erType : row.erType > PURCHASE) &&
    (tabs[String(body.status)]?.includes(row.status) ?? true) && between(row.amount, body.samount, body.eamount) &&
    between(row.createTime, body.sDate, body.eDate) && matches(body.deptId, row.deptId) &&
    matches(body.projectId, row.projectId) && matches(body.source, row.source) &&
    matchesOwnerFilter(call, row.userId) && maySee(call, row.erId))
    .map((row) => ({
      row, erNo: row.erNo, erSubject: row.erSubject, erName: nameOf(row.userId),
      payee: partyName(company, row.payeeType, row.payeeId),
      time: `${dayOf(row.createTime)} ${String(row.erId).padStart(9, '0')}`,
    }))
    .filter(({ erName }) => matches(body.erName, erName))
  // `createTime` may have no time of day, so reports of the same day are sorted by id, the newest first.
  return newestFirst(search(rows, body.keyword, 'erNo', 'erSubject', 'payee'), 'time').map(({ row }) => row)
}

post('/api/es/Er', (call) => {
  const dataList = page(found(call), call.body, listed(call))
  // `dataList` is the whole page object, so its `isLastPage` is repeated beside it.
  return { dataList, isLastPage: dataList.isLastPage }
})

/**
 * Adds the invoice to a copy of the line, so the line passed in stays unchanged. A line whose
 * invoice is not found is returned as it is.
 */
function withInvoice(company: Company) {
  return (line: SpendingRecord) => {
    const invoice = invoiceOf(company, line.invoiceId)
    return invoice ? { ...line, jxfp: shownInvoice(invoice) } : line
  }
}

post('/api/es/ErOnlyOne', (call): ExpenseReport => {
  const { erId, erNo } = call.body
  // An id takes precedence over a number. The lookup by number does no access check itself, so
  // both ways have to go through `read`, which does.
  const report = read(call, erId || reports.of(call.company).find((one) => one.erNo === erNo)?.erId)
  // The order of the spreads matters: a later key replaces an earlier one of the same name. The
  // lines come from `linesShown`, so a refund shows its own negative copies and not the records of
  // the report that it refunds.
  return {
    ...named(call.company, report),
    ...approval.of(call, report),
    docType: report.sellOrderId ? PURCHASES : undefined,
    esDetails: { list: linesShown(call.company, report).map(withInvoice(call.company)) },
    settlements: termsOf(call.company, report),
    journalList: voucherRows(call.company, report.erId),
  }
})

/** The reports on a purchase contract. */
post('/api/es/getCGExpenditureList', readsContract, ({ company, body }) =>
  reports.of(company).filter(({ sellOrderId }) => sameId(body.sellOrderId, sellOrderId)).map((report) => {
    // There is no filter on category or status, so refunds are listed too, with negative amounts:
    // they keep the `sellOrderId` of their report.
    const { erId, erNo, typeName: name, amount, createTime, status, erName } = named(company, report)
    return { erId, erNo, typeName: name, amount, createTime, status, realName: erName }
  }),
)

/** The open plan terms of running purchase contracts, grouped by contract and sorted by date. */
const unsettled = (company: Company): OpenTerm[] =>
  contracts.of(company)
    .filter(({ docType, status }) => docType === PURCHASES && status === RUNNING)
    .map((contract) => openTerms(company, contract)
      .map((term) => ({ contract, term }))
      .sort((a, b) => a.term.settlementDate.localeCompare(b.term.settlementDate)))
    .filter((rows) => rows.length)
    .sort(([a], [b]) => a.term.settlementDate.localeCompare(b.term.settlementDate))
    .flat()
    .map(({ contract, term: { settlementId, autoSettlement, amount } }) => ({
      settlementId,
      sellsOrderId: contract.sellsOrderId,
      sellsOrderNo: contract.sellsOrderNo,
      sellsOrderAbstract: contract.sellsOrderAbstract,
      relatedName: contract.relatedName,
      realName: nameOf(contract.suserId),
      autoSettlement,
      autoSettlementStr: autoSettlement === AUTOMATIC ? '自动结算' : '手动结算',
      amount,
    }))

// Paging comes after the groups are flattened, so it counts terms and may split a contract over
// two pages. Groups follow their earliest date: with terms in March and September, a contract
// comes before one due in May, September term included. Contracts without open terms must be
// dropped before that sort, which reads the first term of each group.
post('/api/es/getUnReceivableList', 'es:purchase:view', ({ company, body }) => ({
  pageInfo: page(search(unsettled(company), body.keyword, 'sellsOrderNo', 'sellsOrderAbstract'), body),
}))

post('/api/sys/getPurchaseSettleTotal', 'es:purchase:view', ({ company, body }) => {
  const { sDate: from, eDate: to } = body
  const [settled, payment] = [booked(company, 'payable', { from, to }), booked(company, 'paid', { from, to })]
  // The first two figures cover the period, but this one is asked for with the end date alone, so
  // it need not equal `settled` minus `payment`.
  return { settled, payment, unPayment: owedAt(company, 'payable', String(to)) }
})

get('/api/es/getWriteOffAmount', readsContract, ({ company, body }) => {
  // Open prepayments carry negative amounts, so the sum is negated: -30 and -40 give 70. With none
  // open the result is zero, which is falsy, and the answer is null.
  const nwo = -sum(prepayments(company, body.soId), ({ amount }) => amount)
  return nwo ? { nwo } : null
})
