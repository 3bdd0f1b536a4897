/** Payments and refunds of a report, and the advances written off against it. */
import { CONFIRMED, type WriteOffs } from '../../src/kits/money/records'
import { IN_APPROVAL, PARTLY_PAID, REFUND, SUBMITTED, UNPAID } from '../../src/expense/records'
import { isOneOf } from '../../src/shell/status'
import {
  cancelWriteOff, debts, matches, maySee, moneyDocument, now, page, partsOf, post, refuse, reply, sameId, search, sum, timeOf,
  writeOff, writeOffsOf, type Body, type Call, type Company,
} from '../core'
import { reports } from './records'
import { asDebt, read } from './reports'

/**
 * `amount` is the part that went to this report, not the total of the payment: if a payment of 100
 * covers two reports with 60 and 40, each shows its own share. Takers without a money document are
 * skipped.
 */
const moneyOn = (company: Company, erId: number) =>
  partsOf(company, erId, 'pay').flatMap(({ taker, amount }) => {
    const document = moneyDocument(company, taker)
    return document ? [{ id: taker, amount, time: document.date, orderNo: document.documentNo, status: CONFIRMED }] : []
  })

post('/api/es/getErOfPayment', (call) => {
  const rows = moneyOn(call.company, read(call, call.body.erId).erId)
  return {
    paymentList: rows.map(({ id, time, ...row }) => ({ ...row, paymentId: id, paymentDate: time })),
    payAmount: sum(rows, ({ amount }) => amount),
  }
})

/**
 * Replaces the `CONFIRMED` status of `moneyOn` in the rows of received money.
 */
const RECEIVED = 7

/** The money received for a refund or, if the id is that of a report, for all its refunds. */
post('/api/es/receive', (call) => {
  const { company, body } = call
  // Access is checked once, on the requested document. If report 5 has refunds 8 and 9, asking for
  // 5 finds both and asking for 8 finds only 8.
  const wanted = read(call, body.erId).erId
  const refunds = reports.of(company).filter(({ erCategory, erId, referErId }) =>
    erCategory === REFUND && [erId, referErId].includes(wanted))
  // The empty object means that paging values in the request are not used.
  return page(refunds.flatMap(({ erId }) => moneyOn(company, erId)).map(({ amount, time, orderNo }) => ({
    amount, status: RECEIVED, receivTime: time, receivNo: orderNo,
  })), {})
})

/** The open amount of a report. */
post('/api/es/getPaymentAmount', (call) => asDebt(call.company, read(call, call.body.erId)).amount)

post('/api/es/getErOfWriteOff', (call): WriteOffs => {
  const rows = writeOffsOf(call.company, read(call, call.body.erId).erId)
  // Each row carries its `hxId`, which is what the cancel request below needs.
  return {
    writeOffList: rows.map(({ hxId, amount, writeOffDate, createTime, advance: { category, documentNo, documentId } }) => ({
      hxId, amount, billCategory: category, billNo: documentNo, billId: documentId, writeOffDate, createTime,
    })),
    writeOffAmount: sum(rows, ({ amount }) => amount),
  }
})

const MAY_WRITE_OFF = 'er:es:hx'

/** The open advances of a payee that the user may see. */
function lentTo(call: Call, { skrType, skrId, subId }: Body) {
  const { company, can } = call
  // Either right opens all advances of the payee; other users get only those whose document they
  // may see.
  const seesAll = can(MAY_WRITE_OFF) || can('fs:pay:add')
  // An advance counts as open while its amount is negative, so callers flip the sign before they
  // answer. One without a `subId` fits whatever `subId` is asked for.
  return debts(company, 'lent').filter((advance) =>
    advance.amount < 0 && advance.partyType === Number(skrType) && sameId(skrId, advance.partyId) &&
    (!advance.subId || matches(subId, advance.subId)) && (seesAll || maySee(call, advance.documentId)))
}

post('/api/es/ExpenditureRecordLeftMoney', (call) => -sum(lentTo(call, call.body), ({ amount }) => amount))

post('/api/es/ExpenditureRecordLeftMoneyLoan', (call) => {
  const { body } = call
  const rows = lentTo(call, body).map(({ documentId, documentNo, title, amount }) => ({
    loanId: documentId, loanNo: documentNo, subject: title, amount: -amount,
  }))
  return page(search(rows, body.keyword, 'loanNo', 'subject'), body)
})

/** The report to write off advances against; only its creator and users with the permission may do that. */
function writable({ company, user, can }: Call, erId: unknown) {
  const report = reports.get(company, erId)
  if (report.createrId !== user.id && !can(MAY_WRITE_OFF)) refuse('您无此权限')
  return report
}

/**
 * Reports still in approval are included, because approving one books its pending write-offs. Held
 * and fully paid reports are not.
 */
const TO_BE_PAID = [SUBMITTED, IN_APPROVAL, UNPAID, PARTLY_PAID]

post('/api/es/hxjk', (call) => {
  const { company, body } = call
  const report = writable(call, body.erId)
  if (report.erCategory === REFUND || !isOneOf(report.status, ...TO_BE_PAID)) refuse('只能核销审批中或待付款的单据')
  const rows: Body[] = body.loanlist ?? []
  if (!rows.length) refuse('请选择要核销的借款')
  for (const { loanId, bchxje, createTime } of rows) {
    // The payee comes from the report, not from the request, so advances of someone else are not
    // found. Both the advances and the debt of the report are read again for each row, so that a
    // row is measured against what the rows before it have left.
    const advance = lentTo(call, { skrType: report.payeeType, skrId: report.payeeId, subId: report.subId })
      .find(({ documentId }) => sameId(loanId, documentId)) ?? refuse('所选借款已核销，请刷新后重试')
    // An amount that is not a number counts as 0, and a missing time becomes the current one.
    writeOff(call, advance, asDebt(company, report), Number(bchxje) || 0, timeOf(createTime) || now())
  }
  return reply('核销成功！')
})

post('/api/es/cancelErOfWriteOff', (call) => {
  const { company, body } = call
  // The request names only the write-off, so its report is found by searching the write-offs of
  // each one. This has to come before the cancellation, since `writable` checks the user's right
  // on that report.
  const owner = reports.of(company).find(({ erId }) => writeOffsOf(company, erId).some(({ hxId }) => sameId(body.hxId, hxId)))
  writable(call, owner?.erId)
  cancelWriteOff(call, body.hxId)
  return reply('取消成功！')
})
