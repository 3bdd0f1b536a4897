/*
 * Lists what is still to be received and turns the selected rows into receipts. Amounts to be
 * received are negative in `debts`, so `toReceive` keeps those below zero and the code turns the
 * sign where a positive figure is needed. The creation route checks each selected row against the
 * current debt, groups the rows by payer and calls `receive` once for each group, while
 * pre-receipts go their own way. The last two routes offer a payer's open settlement terms and
 * lent amounts for write-offs.
 */
import { FOR_SALES, FROM_STAFF, FROM_SUPPLIER } from '../../src/kits/money/records'
import type { Collection, OpenAdvance, OpenLine } from '../../src/settlement/records'
import { FROM_PRE_RECEIPT, FROM_REPORT, FROM_SETTLEMENT } from '../../src/settlement/records'
import {
  between, debtOf, debts, matches, newestFirst, page, post, refuse, reply, sameId, search, sum, type Body, type Company,
  type Debt, type DebtKind,
} from '../core'
import { EMPLOYEE, partyBank, partyName } from '../masterdata'
import { contracts } from '../sales'
import { receivePreReceipt } from './preReceipts'
import { receive, type Wanted } from './receipts'

/** The `billCategory` of each kind of document in the list of amounts to be received. */
const codes: Partial<Record<DebtKind, number>> = {
  settlement: FROM_SETTLEMENT, report: FROM_REPORT, prereceipt: FROM_PRE_RECEIPT,
}
/**
 * The list covers exactly the kinds with a code, so a new entry in `codes` also adds that kind to
 * the list and to the creation route.
 */
const kinds = Object.keys(codes) as DebtKind[]

const toReceive = (company: Company, ...from: DebtKind[]) => debts(company, ...from).filter(({ amount }) => amount < 0)

/** The list rows of a document: a settlement has one for each term, all others have one. */
function rowsOf(company: Company, debt: Debt): Collection[] {
  const { kind, documentId: billId, documentNo: billNo, date: billDate, title: typeName, category: categoryName } = debt
  // A report keeps its negative amount, the others are turned: -250 stays -250 for a report but
  // becomes 250 for a pre-receipt. The list route therefore compares `Math.abs(amount)` with the
  // range.
  const row = {
    recordId: billId, billCategory: codes[kind]!, billId, billNo, billDate, typeName, categoryName,
    relatedName: partyName(company, debt.partyType, debt.partyId), amount: kind === 'report' ? debt.amount : -debt.amount,
    ...partyBank(company, debt.partyType, debt.partyId),
  }
  // Term amounts are already positive and are not turned. The term id in `recordId` keeps rows of
  // one settlement apart, such as "12-3" and "12-4". An empty list of terms gives no row at all.
  return debt.terms?.map(({ settlementId, termName, amount }) =>
    ({ ...row, recordId: `${billId}-${settlementId}`, settlementId, settlementName: termName, amount })) ?? [row]
}

const ofProject = (projectId: unknown, debt: Debt) =>
  Number(projectId) === -2 ? !debt.projectId : matches(projectId, debt.projectId)

post('/api/fs/getCollectionsByAnyFiled', ['fs:receive:add', 'fs:receive:view'], ({ company, body }) => {
  // Date and project are tested for each document, the amount for each row. With terms of 300 and
  // 700, a range from 500 to 1,000 finds just the second.
  const rows = toReceive(company, ...kinds)
    .filter((debt) => ofProject(body.projectId, debt) && between(debt.date, body.sDate, body.eDate))
    .flatMap((debt) => rowsOf(company, debt).map((row) => ({
      ...row, sellsOrderNo: contracts.find(company, debt.contractId)?.sellsOrderNo ?? '',
    })))
    .filter(({ amount }) => between(Math.abs(amount), body.samount, body.eamount))
  return page(newestFirst(search(rows, body.keyword, 'relatedName', 'billNo', 'sellsOrderNo', 'typeName'), 'billDate'), body)
})

/** Creates one receipt for each payer, and a separate one for each pre-receipt. */
post('/api/fs/createReceiptByCollections', 'fs:receive:add', (call) => {
  const { company, body } = call
  const objects: Body[] = body.receiptObjects ?? []
  if (!objects.length) refuse('请选择待收款项')
  const byPayer = new Map<string, { debt: Debt; wanted: Wanted[] }>()
  for (const { billCategory, billId, settlementId, amount } of objects) {
    if (Number(billCategory) === FROM_PRE_RECEIPT) {
      receivePreReceipt(call, billId, body)
      continue
    }
    const kind = kinds.find((one) => codes[one] === Number(billCategory)) ?? refuse('没有这种待收款项')
    const debt = debtOf(company, kind, billId)
    // A term's amount is used as it is, a document's is turned: -800 means 800 open. A document
    // that is no longer found counts as 0 and is refused below.
    const open = debt?.terms?.find((term) => sameId(settlementId, term.settlementId))?.amount ?? -(debt?.amount ?? 0)
    if (!debt || open <= 0) refuse('所选款项已收款，请刷新后重试')
    // The type is part of the key because the same id can occur for different types of party.
    const payer = `${debt.partyType}-${debt.partyId}`
    const group = byPayer.get(payer) ?? { debt, wanted: [] }
    byPayer.set(payer, group)
    // An empty or missing amount means the whole open amount, while 0 is taken as 0.
    group.wanted.push({ kind, documentId: billId, settlementId, amount: amount === '' || amount == null ? open : Number(amount) })
  }
  for (const { debt, wanted } of byPayer.values()) {
    // The first selected document of a payer supplies the kind, `subId` and project for the whole
    // receipt.
    const { kind, partyType: reciverType, partyId: relatedId, subId, projectId } = debt
    const skType = kind === 'settlement' ? FOR_SALES : reciverType === EMPLOYEE ? FROM_STAFF : FROM_SUPPLIER
    // `body` comes last, so a project or `skType` sent by the client wins over the derived one.
    // Payer and total come from the group: 300 and 200 make one receipt of 500.
    receive(call, { projectId, skType, ...body }, { reciverType, relatedId, subId }, sum(wanted, ({ amount }) => amount), wanted)
  }
  return reply('收款成功！')
})

/** The open documents of a payer that receipts and claimed bank entries can be written off against. */
function openFor(company: Company, body: Body, kind: DebtKind) {
  // A debt without a `subId` is offered whatever `subId` was asked for; one with a `subId` has to
  // match.
  return toReceive(company, kind).filter((debt) =>
    debt.partyType === Number(body.reciverType) && sameId(body.relatedId, debt.partyId) &&
    (!debt.subId || matches(body.subId, debt.subId)) && ofProject(body.projectId, debt))
}

const MAY_WRITE_OFF = ['fs:receive:add', 'fs:receive:view'] as const

post('/api/fs/fsrhxdx', MAY_WRITE_OFF, ({ company, body }) => {
  const rows = openFor(company, body, 'settlement').flatMap(({ documentId, documentNo, contractId, terms = [] }): OpenLine[] => {
    const { sellsOrderId, sellsOrderNo, sellsOrderAbstract } = contracts.get(company, contractId)
    return terms.map(({ settlementId, termName, amount }) => ({
      receivableId: documentId, receivableNo: documentNo, settlementId, termName, objSettledAmount: amount, sellsOrderId,
      sellsOrderNo, sellsOrderAbstract,
    }))
  })
  // Pages count terms and not settlements, because the terms are spread out before.
  return page(rows, body)
})

post('/api/fs/fsrhxdxqtfkd', MAY_WRITE_OFF, ({ company, body }) =>
  page(openFor(company, body, 'lent'), body, ({ documentId, documentNo, title, amount, date, billType = 0 }): OpenAdvance => ({
    loanId: documentId, loanNo: documentNo, subject: title, billType, amount: -amount, repaymentTime: date,
  })))
