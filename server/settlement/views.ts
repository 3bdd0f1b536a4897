/*
 * Builds the replies that show settlements: one settlement in full, the money paid on it, the
 * filtered list, and totals for a period. The two handlers for a single settlement load its row
 * first and refuse callers without access before they assemble anything. The list relies on a view
 * permission and the owner filter instead. Contracts, terms, receipts and approval state are
 * joined on each request rather than taken from fields of the settlement row.
 */
import dayjs from 'dayjs'
import { AWAITING, CONFIRMED } from '../../src/kits/money/records'
import type { FundRecord, FundRecords, SettlementLine, SettlementRow } from '../../src/settlement/records'
import {
  DRAFT, IN_APPROVAL, PAID, PARTLY_RECEIVED, RECEIVED, REFUND, REJECTED, UNPAID, UNRECEIVED,
} from '../../src/settlement/records'
import { isOneOf } from '../../src/shell/status'
import {
  between, booked, cents, counts, matches, matchesOwnerFilter, moneyDocument, nameOf, newestFirst, owedAt, page, partsOf, post,
  refuseWithoutAccess, search, type Call, type Company,
} from '../core'
import { paymentMethods, subName } from '../masterdata'
import { projects } from '../projects'
import { deliveryOf } from '../sales'
import { receiptAt, receipts } from './receipts'
import { approval, contractOf, movedOn, settlements, termIn, type Row } from './settlements'
import { termOf } from './terms'

function linesOf(company: Company, row: Row): SettlementLine[] {
  const contract = contractOf(company, row)
  const refund = row.jstype === REFUND
  return row.lines.flatMap((line) => {
    const term = termIn(contract, line)
    // A line whose term is no longer found is left out, so the result can be shorter than
    // row.lines. The assertion on the contract below depends on termIn finding no term when there
    // is no contract.
    if (!term) return []
    const state = termOf(company, contract!, term)
    // The amount reserved by this settlement is still available to it.
    const held = isOneOf(row.status, DRAFT, REJECTED) ? 0 : line.amount
    // With a term of 100, a line of 40 and a wjamount of 30, total is 30 + 40 = 70. For a draft or
    // rejected settlement held is 0, so total is 30. If wjamount has grown to 80, 120 is cut to
    // 100. Refunds start from yjamount and show their own amount as negative.
    return {
      ...state,
      objId: line.objId,
      objSettledAmount: refund ? -line.amount : line.amount,
      // Amounts refunded since then are open again, so the total is limited to the amount of the term.
      total: Math.min(cents((refund ? state.yjamount : state.wjamount) + held), state.amount),
      totalSettledAmount: state.yjamount,
    }
  })
}

post('/api/rs/getRecai', (call) => {
  const { company, body } = call
  // A receivableNo that matches wins over receivableId. An empty or unknown number falls back to
  // the id in the request.
  const named = body.receivableNo && settlements.of(company).find((one) => one.receivableNo === body.receivableNo)
  const row = settlements.get(company, named ? named.receivableId : body.receivableId)
  // Checks the id of the row that was found, since the request may have named it by number only.
  refuseWithoutAccess(call, row.receivableId)
  // Receipts are renamed because the imported receipts table is needed below to look up their
  // order numbers.
  const { lines: _lines, receipts: used, ...fields } = row
  const contract = contractOf(company, row)
  return {
    ...fields,
    sellsOrderNo: contract?.sellsOrderNo ?? '',
    subName: subName(company, row.relatedId, row.subId),
    paymentMethod: paymentMethods.find(company, row.paymentId)?.paymentMethod ?? '',
    projectName: projects.find(company, row.projectId)?.projectName ?? '',
    settlementList: linesOf(company, row),
    receiptsDetailList: used.map(({ receivId, amount }) => ({
      receivId, writeoffAmount: amount, orderNo: receipts.find(company, receivId)?.orderNo ?? '',
    })),
    autoDeliver: contract ? deliveryOf(company, contract) : 0,
    ...approval.of(call, row),
  }
})

/** Receipts and payments on a settlement. They pay either the settlement as a whole or one of its lines. */
post('/api/rs/getRecaiOfReceiptAndPayment', (call): FundRecords => {
  const { company, body } = call
  const row = settlements.get(company, body.receivableId)
  refuseWithoutAccess(call, row.receivableId)
  const parts = [row.receivableId, ...row.lines.map(({ objId }) => objId)].flatMap((id) => partsOf(company, id, 'pay'))
  // Keyed by sfId so that a receipt split over several lines appears once: parts of 30 and 20
  // become one entry of 50.
  const records = new Map<number, FundRecord>()
  for (const part of parts) {
    const { taker, amount, time } = part
    // Without a money document the part's own time serves as the date, and the missing kind gives
    // payType 2.
    const { documentNo = '', date = time, partyName: relatedName = '', kind } = moneyDocument(company, taker) ?? {}
    const sfId = receiptAt(company, taker)?.receivId ?? taker
    const former = records.get(sfId)?.sfAcount ?? 0
    records.set(sfId, {
      sfId, payType: kind === 'receipt' ? 1 : 2, orderNo: documentNo, sfAcount: cents(former + amount), sfTime: date,
      status: counts(part) ? CONFIRMED : AWAITING,
      relatedName,
    })
  }
  // Taken from movedOn, not from adding up sfList, which also includes parts that are still
  // awaiting. For a settlement of 100 with 60 moved, notSfAmount is 40.
  const sfAmount = movedOn(company, row)
  return { sfList: [...records.values()], sfAmount, notSfAmount: cents(row.amount - sfAmount) }
})

/** The statuses shown in each tab of the list. */
const groups: Record<number, number[]> = {
  1: [DRAFT, REJECTED], 2: [IN_APPROVAL], 3: [UNRECEIVED, PARTLY_RECEIVED, UNPAID], 4: [RECEIVED, PAID],
}

function listed(call: Call) {
  const { company } = call
  return (row: Row): SettlementRow => {
    const { lines: _lines, receipts: _receipts, fjList: _files, ...fields } = row
    const contract = contractOf(company, row)
    // The defaults must follow the spread to replace missing values. The tax rate comes from the
    // first devo entry, then the contract, then 0; a stored rate of 0 is kept. invoiceBase is 2
    // both for an empty devo and for no contract.
    return {
      ...fields,
      subId: row.subId ?? '',
      sellsOrderId: row.sellsOrderId ?? 0,
      sellsOrderNo: contract?.sellsOrderNo ?? '',
      realName: nameOf(contract?.suserId ?? row.userId),
      ...approval.nextApprover(call, row),
      taxRate: contract?.devo[0]?.taxRate ?? contract?.taxRate ?? 0,
      invoiceBase: contract?.devo.length ? 1 : 2,
    }
  }
}

post('/api/rs/getRecaiByAnyField', 'rs:sale:view', (call) => {
  const { company, body } = call
  const seller = (row: Row) => contractOf(company, row)?.suserId ?? row.userId
  // body.status is a tab number, not a stored status: tab 4 finds RECEIVED and PAID. No tab means
  // no restriction, and an unknown tab matches nothing.
  const rows = settlements.of(company).filter((row) =>
    (!body.status || groups[Number(body.status)]?.includes(row.status)) &&
    between(row.receivableDate, body.sDate, body.eDate) && between(row.amount, body.samount, body.eamount) &&
    matches(body.jstype, row.jstype) && matches(body.source, row.source) && matches(body.suserId, seller(row)) &&
    matches(body.projectId, row.projectId) && matchesOwnerFilter(call, seller(row)))
  // The keyword search has to run on the converted rows, because sellsOrderNo comes from the
  // contract. Paging comes last so that it works on the matches.
  const shown = newestFirst(rows, 'createTime').map(listed(call))
  return page(search(shown, body.keyword, 'relatedName', 'sellsOrderNo', 'receivableNo'), body)
})

post('/api/sys/getSellsSettleTotal', 'rs:sale:view', ({ company, body }) => {
  // A date left out becomes today, because dayjs(undefined) is the current time.
  const span = { from: dayjs(body.sDate).format('YYYY-MM-DD'), to: dayjs(body.eDate).format('YYYY-MM-DD') }
  return {
    settled: booked(company, 'receivable', span), receipt: booked(company, 'received', span),
    unReceipt: owedAt(company, 'receivable', span.to),
  }
})
