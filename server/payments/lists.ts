/*
 * Answers the read-only queries about payments: which documents wait for payment, which orders
 * exist, and what one order contains. The first list is worked out from the open debts on each
 * call, the other two answers from the stored orders. Both lists filter the records first, then
 * search the texts, sort newest first and cut out a page.
 */
import { AWAITING, CONFIRMED, REFUSED, type MoneyStatus, type Payment } from '../../src/kits/money/records'
import { REPORT, SALES_REFUND, type Payable, type PaymentRow } from '../../src/payments/records'
import {
  between, debtOf, debts, matches, nameOf, newestFirst, page, post, search, sum, type Call, type Company,
  type Debt,
} from '../core'
import { accounts } from '../funds'
import { partyBank, partyName, paymentMethods, subName } from '../masterdata'
import { approval, codes, itemsFor, MAY_READ, orders, payableKinds, payeesOf } from './orders'

function payable(company: Company, debt: Debt): Payable {
  const { kind, documentId, amount, partyType, partyId } = debt
  // Needs a debt of a payable kind, since `!` assumes that the kind has a code.
  const billCategory = codes[kind]!
  return {
    recordId: documentId, billCategory, billId: documentId, billNo: debt.documentNo, billDate: debt.date, typeName: debt.title,
    categoryName: debt.category, amount: billCategory === SALES_REFUND ? -amount : amount, reciverType: partyType,
    reciverId: partyId, reciver: partyName(company, partyType, partyId), userName: nameOf(debt.userId),
    ...partyBank(company, partyType, partyId, debt.relatedBankId),
  }
}

post('/api/fs/getObligationsByAnyFiled', MAY_READ, ({ company, body }) => {
  // These filters see the debt's positive amount. A sales refund of 500 is found between 400 and
  // 600 although its row shows -500. The project has to be checked here, since the rows do not
  // carry it.
  const rows = debts(company, ...payableKinds)
    .filter((debt) =>
      debt.amount > 0 && matches(body.billCategory, codes[debt.kind]) && between(debt.date, body.sDate, body.eDate) &&
      between(debt.amount, body.samount, body.eamount) && matches(body.projectId, debt.projectId))
    .map((debt) => payable(company, debt))
  return page(newestFirst(search(rows, body.keyword, 'billNo', 'reciver', 'typeName'), 'billDate'), body)
})

/** The status shown in each tab of the list. */
const tabs: Record<string, MoneyStatus> = { 1: CONFIRMED, 2: AWAITING, 3: REFUSED }

const listed = (call: Call) => (order: ReturnType<typeof orders.of>[number]): PaymentRow => {
  // An order for several documents is represented by its first one, so `items` must not be empty.
  const [{ debt }] = order.items
  return {
    sfId: order.paymentId, orderNo: order.orderNo, relatedName: order.payee, sfTime: order.paymentDate,
    username: nameOf(order.userId), sfAcount: order.amount, status: order.status,
    verifierUserName: approval.turn(call, order).verifierUser?.realName ?? '', userId: order.userId,
    billId: debt.documentId, billCategory: codes[debt.kind] ?? REPORT,
  }
}

post('/api/fs/getPaymentOrderList', MAY_READ, (call) => {
  const { company, body } = call
  // Category and project must hold for the same document: an order with a refund for project 1 and
  // a report for project 2 is not found by refund and project 2.
  const rows = orders.of(company).filter(({ status, paymentDate, amount, items }) =>
    matches(tabs[String(body.status)], status) && between(paymentDate, body.sDate, body.eDate) &&
    between(amount, body.samount, body.eamount) &&
    items.some(({ debt }) => matches(body.billCategory, codes[debt.kind]) && matches(body.projectId, debt.projectId)))
  // The joined text lets a keyword hit any document of an order. `order` rides along and is
  // unpacked again for the page.
  const texts = rows.map((order) => ({
    order, orderNo: order.orderNo, payee: order.payee, time: order.createTime,
    documents: order.items.map(({ debt }) => `${debt.documentNo} ${debt.title}`).join(' '),
  }))
  const found = newestFirst(search(texts, body.keyword, 'orderNo', 'payee', 'documents'), 'time')
  return page(found.map(({ order }) => order), body, listed(call))
})

post('/api/fs/fsonepayment', (call): Payment => {
  const { company } = call
  const order = orders.get(company, call.body.paymentId)
  const items = itemsFor(call, order)
  const { paymentId, userId, orderNo, paymentDate, referNo, note, fjList, status } = order
  const account = accounts.find(company, order.bankId)
  const [{ debt: first }] = items
  // Amount and payee come from `items`, not from the stored order, so that they agree with the
  // lines below. `subName` stays empty for several documents. `wfje` is what is open on a document
  // now, or 0 if no debt is found.
  return {
    paymentId, userId, orderNo, paymentDate, referNo, note, fjList, status,
    amount: sum(items, ({ amount }) => amount),
    relatedName: payeesOf(company, items),
    subName: items.length > 1 ? '' : subName(company, first.partyId, first.subId),
    paymentMethod: paymentMethods.find(company, order.methodId)?.paymentMethod ?? '',
    openingBank: account?.openingBank ?? '',
    bankAccount: account?.bankAccount ?? '',
    list: items.map(({ debt, amount: subAmount }) => ({
      orderNo: debt.documentNo, source: codes[debt.kind] ?? REPORT, subAmount,
      wfje: debtOf(company, debt.kind, debt.documentId)?.amount ?? 0, note: debt.title, targetId: debt.documentId,
    })),
    ...approval.of(call, order),
  }
})
