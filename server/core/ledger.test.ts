/*
 * Tests the ledger against the documents that book into it. A seeded walk takes random business
 * steps through the HTTP operations and now and then cancels an earlier one with the request that
 * the step returned. After each turn, the gaps between ledger totals and open debts must be
 * unchanged and no balance exceeded; reports and vouchers are compared at intervals. Finally the
 * steps are cancelled, and plans, debts and board figures must be as before. The random draws
 * share one seed, so an added or removed `chance` call changes the steps after it.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { PARTNER } from '../../src/components/pick/records'
import { MONTH_CONFIRMED, TO_REPORT, type MonthRow } from '../../src/delivery/records'
import { REIMBURSEMENT } from '../../src/expense/records'
import { BY_AMOUNT, BY_CONTRACT, ELECTRONIC_PLAIN } from '../../src/invoice/records'
import { PURCHASES, SALES, type OmDocType } from '../../src/kits/contract/records'
import { IN, OTHER, OUT } from '../../src/kits/goods/records'
import { TypeGroup } from '../../src/masterdata/records'
import { ADVANCE, LOAN, PREPAYMENT, REPORT } from '../../src/payments/records'
import { BOOKING_WAITING, IN_HOUSE, type PendingLine } from '../../src/production/records'
import { RECEIVABLE } from '../../src/settlement/records'
import { settlementOf } from '../expense/batch'
import { reports } from '../expense/records'
import { openTerms } from '../expense/settle'
import { closeAllBut } from '../funds'
import { freeLots, openQuantity } from '../goods'
import { documentTypes, EMPLOYEE, products, warehouses } from '../masterdata'
import { expectAgreement, months } from '../reports/agreement'
import { contracts, RUNNING } from '../sales'
import { customerLeft } from '../settlement'
import { openOf, receipts } from '../settlement/receipts'
import { openPlans } from '../settlement/terms'
import { linesOf } from '../spending'
import { signIn } from '../testing'
import { vouchersOf } from '../vouchers/vouchers'
import { decide } from './approval/decisions'
import { approvals, waiting } from './approval/documents'
import { settled, takenAmount } from './balances'
import { DATE_TIME, now, today } from './clock'
import { debts, type Debt, type DebtKind } from './debts'
import { book, booked, type Kind } from './ledger'
import { cents, sum } from './lists'
import type { Body } from './operations'
import { companies, employee } from './people'

const STOCK = '/api/wareHouse/whInventoryAll'
const WORK = '/api/work'

/** Pseudo-random, so that each run takes the same steps. Change the seed to test other steps. */
let seed = 20
/**
 * The modulus is prime, so the seed never becomes 0 and the result lies above 0 and below 1. The
 * products stay far below 2 ** 53 and are therefore exact. From 20, the first seed is 20 * 48271 =
 * 965420 and the first result about 0.00045.
 */
function chance() {
  seed = (seed * 48271) % 2147483647
  return seed / 2147483647
}
/**
 * An empty list gives undefined, which the steps use to find out that there is nothing to do.
 */
const anyOf = <T>(list: T[]): T | undefined => list[Math.floor(chance() * list.length)]
const added = (...amounts: number[]) => sum(amounts, (amount) => amount)
/**
 * Takes the whole amount in about four of ten cases, so that balances are also used up completely.
 * Otherwise it takes a random share, where the minimum of 0.01 keeps a tiny share from becoming 0.
 * A share of 0.5 of 90 gives 45.
 */
const partOf = (amount: number) => (chance() < 0.4 ? amount : Math.max(cents(amount * chance()), 0.01))

/** The request that cancels a step. */
type Undo = [path: string, body: Body]

/** Possible document dates: the last evening of the previous month, and now. */
const days = () => [dayjs().startOf('month').subtract(1, 'hour').format(DATE_TIME), now()]

test('entries are booked on the document date, or today if it is in the future or in a closed month', () => {
  const [company] = companies
  const dayOf = (date: string, kind: Kind = 'moneyOut') => book(company, { kind, amount: 1, date }).date
  const [lastMonth] = days()
  // One month ahead is the case of a future date, eight months back that of a closed month.
  const [ahead, closed] = [1, -8].map((months) => dayjs().add(months, 'month').format(DATE_TIME))
  expect([lastMonth, ahead, closed].map((date) => dayOf(date).slice(0, 10))).toEqual([lastMonth.slice(0, 10), today(), today()])
  // `budgeted` is the exception to the rule in the test name: it keeps its future date, including
  // the time.
  expect(dayOf(ahead, 'budgeted')).toBe(ahead)
})

test('random steps keep ledger, documents, reports and Home consistent, and cancelling them restores all figures', async () => {
  const ask = await signIn('13800000001')
  const [company] = companies
  const [{ typeId: expensesType }] = documentTypes.of(company).filter(({ docTypeId }) => docTypeId === TypeGroup.EXPENSES)
  const payee = { payeeType: EMPLOYEE, payeeId: ask.user.id, reciverType: EMPLOYEE, reciverId: ask.user.id }
  const bankId = (await ask('/api/sys/selectSBS')).data.list[0].bankId

  // Sends a request that must succeed. Path and message are part of the comparison only so that a
  // failure shows which request was refused and why; the message is compared with itself.
  async function send(path: string, body: Body) {
    const { status, message, data } = await ask(path, body)
    expect([path, status, message]).toEqual([path, 200, message])
    return data
  }

  /** Lets all approvers approve the latest document, and returns its id. */
  function approveLast() {
    // A Map keeps the order of insertion, so the last approval belongs to the document submitted
    // last. Call this before another document is submitted.
    const approval = [...approvals.values()].pop()!
    // The waiting step is determined again after each decision, until none is left. The first of
    // its users decides, which must therefore be enough to complete a step. If nothing is waiting,
    // the loop ends at once and the id is still returned.
    for (let step; (step = waiting(approval)); ) {
      decide({ company, user: employee(company, step.userIds[0])! }, step.wfvtId, true)
    }
    return approval.docId
  }

  const open = (wanted: (debt: Debt) => boolean, ...kinds: DebtKind[]) => anyOf(debts(company, ...kinds).filter(wanted))
  const running = (docType: OmDocType) => contracts.of(company).filter((one) => one.docType === docType && one.status === RUNNING)

  /** Only a few customers, so that each gets many documents. */
  const customers = openPlans(company).slice(0, 5).map(({ relatedId }) => relatedId)
  // Relies on at least one of these customers having an open plan throughout the walk. A customer
  // can be in the list more than once.
  const plan = () => anyOf(openPlans(company).filter(({ relatedId }) => customers.includes(relatedId)))!
  /** A receipt of a customer that is not yet written off. */
  const openReceipt = () => anyOf(receipts.of(company).filter((row) =>
    customers.includes(row.relatedId) && !row.items.length && openOf(company, row) > 0))

  const [whId] = warehouses.of(company).map(({ id }) => id)
  const plain = products.of(company).filter(({ stock, openAttri }) => stock && !openAttri)

  // Submits a goods movement, has it approved and then confirms it. The returned request cancels
  // the confirmed document.
  async function moveGoods(path: string, direction: number, quantity: number) {
    const [{ serviceId }, day] = [anyOf(plain)!, anyOf(days())]
    // Only goods going out need a free lot in this warehouse. Without this check, a refusal would
    // fail the test in `send`.
    if (direction === OUT && !freeLots(company, { serviceId, whId }).length) return undefined
    await send(`${STOCK}/${path}`, {
      type: OTHER, whId, createTime: day, inventoryDetails: [{ serviceId, quantity, price: partOf(90) }],
    })
    const id = approveLast()
    await send(`${STOCK}/confirm`, { id })
    return [`${STOCK}/cancel`, { id }] as Undo
  }

  /** Business steps. Each returns the request that cancels it, or undefined if it found nothing to do. */
  const steps: (() => Promise<Undo | undefined>)[] = [
    async function sign() {
      const { relatedId, orderType, deptId, projectId } = anyOf(running(SALES))!
      // Without lines and terms, no later step can depend on this contract.
      const sellsOrderId = await send('/api/om/submitsellsorder', {
        docType: SALES, signTime: anyOf(days()), sellsOrderAbstract: '合同', relatedId, orderType, deptId, projectId, taxRate: 0.13,
        amount: partOf(900), devo: [], sevo: [],
      })
      approveLast()
      return ['/api/om/deleteSellsorder', { sellsOrderId }]
    },
    async function deliver() {
      const [contract, oparateTime] = [anyOf(running(SALES))!, anyOf(days())]
      // The conditions match the request below, which delivers one unit of this line from `whId`:
      // one unit must be open, the product must be one that `moveGoods` uses too, and a lot must
      // be free.
      const line = contract.devo.find(({ detailId, serviceId }) =>
        openQuantity(company, detailId) >= 1 && plain.some((product) => product.serviceId === serviceId) &&
        freeLots(company, { serviceId, whId }).length)
      if (!line) return undefined
      const records = [{ detailId: line.detailId, recordUnit: 1 }]
      await send('/api/rs/submitDeliver', { sellsOrderId: contract.sellsOrderId, whId, oparateTime, records })
      const deliverId = approveLast()
      await send('/api/rs/confirmDeliver', { deliverId })
      return ['/api/rs/cancelDeliver', { deliverId }]
    },
    () => moveGoods('storage', IN, 3),
    () => moveGoods('outStorage', OUT, 1),
    async function settle() {
      // The open amount of the plan is the upper limit for `partOf`, so the settlement does not
      // ask for more than is left.
      const { sellsOrderId, settlementId, amount } = plan()
      await send('/api/rs/insertRecei', {
        jstype: RECEIVABLE, subject: '结算', receivableDate: anyOf(days()), sellsOrderId,
        settlementList: [{ settlementId, objSettledAmount: partOf(amount) }],
      })
      // `approveLast` runs while this request is put together, so the settlement is already
      // approved when the step returns.
      return ['/api/rs/cancelRecei', { receivableId: approveLast() }]
    },
    async function receive() {
      // Negative amounts are those that the company receives.
      const debt = open(({ amount }) => amount < 0, 'settlement')
      const term = anyOf(debt?.terms ?? [])
      if (!debt || !term) return undefined
      // The receipt is for the whole open amount of the term, while the amount written off may be
      // only a part of it.
      const receivId = await send('/api/fs/insertFsReceiptsAllAndDetail', {
        bankId, receivTime: anyOf(days()), reciverType: PARTNER, relatedId: debt.partyId, receivAmount: term.amount,
        list: [{
          isRecaiv: 0, receivableId: debt.documentId, settlementId: term.settlementId, writeoffAmount: partOf(term.amount),
        }],
      })
      return ['/api/fs/cancelFsReceiptsAll', { receivId }]
    },
    async function receiveAhead() {
      // Names no settlement, so the whole receipt stays open. `writeOffLater` and `invoice` look
      // for receipts of this sort.
      const money = { bankId, reciverType: PARTNER, relatedId: anyOf(customers), receivAmount: partOf(60_000) }
      return ['/api/fs/cancelFsReceiptsAll', { receivId: await send('/api/fs/insertFsReceiptsAllAndDetail', money) }]
    },
    async function writeOffLater() {
      const receipt = openReceipt()
      const debt = open(({ amount, partyId }) => amount < 0 && partyId === receipt?.relatedId, 'settlement')
      const term = anyOf(debt?.terms ?? [])
      if (!receipt || !debt || !term) return undefined
      const { receivId } = receipt
      // Limited by both sides, the term and the receipt: a share of 80 with 50 left on the receipt
      // writes off 50.
      const writeoffAmount = Math.min(partOf(term.amount), openOf(company, receipt))
      await send('/api/fs/insertFsReceiptsAllAndDetail', {
        receivId, list: [{ isRecaiv: 0, receivableId: debt.documentId, settlementId: term.settlementId, writeoffAmount }],
      })
      // Takes back the write-off but keeps the receipt. `openReceipt` offers only receipts without
      // items, so an empty list restores what was there before.
      return ['/api/fs/insertFsReceiptsAllAndDetail', { receivId, list: [] }]
    },
    async function invoice() {
      const relatedId = openReceipt()?.relatedId
      const [contract] = await send('/api/tm/getInvoiceSells', { relatedId })
      const paid = await send('/api/tm/getReceptsCanBeInvoiceMoney', { relatedId })
      // With a contract to invoice, about half of the invoices go by contract. The others go by
      // the amount received, and the step gives up if there is none.
      const byContract = contract && chance() < 0.5
      if (!byContract && !paid) return undefined
      // Invoices the rest of the contract: an `rsAmount` of 500 with 120 already invoiced gives
      // 380.
      const currentInvoice = byContract && cents(contract.rsAmount - contract.invoiceAmount)
      await send('/api/tm/submitInvoiceApply', {
        relatedId, invoiceType: ELECTRONIC_PLAIN, email: 'a@example.com',
        ...(byContract
          ? { invoiceBase: BY_CONTRACT, tia: [{ ...contract, currentInvoice }] }
          : { invoiceBase: BY_AMOUNT, amount: paid }),
      })
      return ['/api/tm/zfkp', { invoiceId: approveLast() }]
    },
    async function reportMonth() {
      const { list } = await send('/api/rs/getDeliverByAnyField', { orgId: 1, status: TO_REPORT, page: 0, rows: 0 })
      // The defaults let an empty list end in the return below, just like a record with less than
      // one open unit.
      const { recordId, recordUndeliverUnit = 0 } = anyOf(list as MonthRow[]) ?? {}
      if (recordUndeliverUnit < 1) return undefined
      await send('/api/rs/updateRsDeliverRecord', { recordId, recordUnit: 1, recordAmount: 1 })
      await send('/api/rs/RsDeliverChange', { status: MONTH_CONFIRMED, records: [{ recordId }] })
      return ['/api/rs/cancelRsDeliverRecord', { recordId }]
    },
    async function produce() {
      const line = anyOf((await send(`${WORK}/getWaitWorkOrder`, {})).list as PendingLine[])
      // Also covers an empty list, where `line` is undefined.
      if (line?.principalType !== IN_HOUSE) return undefined
      // Work from three hours ago to one hour ago, so both times are in the past.
      const [startTime, endTime] = [3, 1].map((hours) => dayjs().subtract(hours, 'hour').format(DATE_TIME))
      await send(`${WORK}/addWorkOrder`, {
        pmanId: line.pmanId, principal: ask.user.id, quantity: 1, startTime, endTime, status: BOOKING_WAITING,
      })
      return [`${WORK}/cancel`, { orderId: approveLast() }]
    },
    async function spendOnOrder() {
      const line = anyOf((await send(`${WORK}/getWaitWorkOrder`, {})).list as PendingLine[])
      if (!line) return undefined
      const record = { processId: line.processId, amount: partOf(90), expensesType, expensesDate: anyOf(days()) }
      return ['/api/es/deleteExpenditureRecord', { recordId: await send('/api/es/addExpenditureRecord', record) }]
    },
    async function transfer() {
      // Needs at least two bank accounts; the first one receives the money of the second.
      const [{ bankId: inId }, { bankId: outId }] = (await send('/api/sys/selectSBS', {})).list
      await send('/api/fs/insertCaptransferAll', { inId, outId, amount: partOf(900), reason: '调拨', applyTime: anyOf(days()) })
      return ['/api/fs/delCaptransferAll', { transferId: approveLast() }]
    },
    async function purchase() {
      const contract = anyOf(running(PURCHASES))!
      const term = anyOf(openTerms(company, contract))
      if (!term) return undefined
      // The date and status come after the spread, so they replace whatever `settlementOf` returns
      // for them.
      await send('/api/es/saveEr', { ...settlementOf(company, contract, term), createTime: anyOf(days()), status: 2 })
      return ['/api/es/cancelEr', { erId: approveLast() }]
    },
    async function claim() {
      // At least 1.01, so that the half of it that limits the loan write-off below is a usable
      // amount too.
      const amount = 1 + partOf(900)
      const erId = await send('/api/es/saveEr', {
        ...payee, erType: REIMBURSEMENT, status: 2, erSubject: '报销', createTime: anyOf(days()), userId: ask.user.id,
        details: [{ expensesType, amount }, { expensesType, amount: partOf(90) }],
      })
      const loan = open(({ partyType, partyId }) => partyType === EMPLOYEE && partyId === ask.user.id, 'lent')
      if (loan) {
        // A loan is negative as a debt, because the company gets the money back, hence the minus
        // sign. A share of 200 with a loan of -150 writes off 150. This happens before the report
        // is approved.
        const loanlist = [{ loanId: loan.documentId, bchxje: Math.min(partOf(amount / 2), -loan.amount) }]
        await send('/api/es/hxjk', { erId, loanlist })
      }
      return ['/api/es/cancelEr', { erId: approveLast() }]
    },
    async function refund() {
      // Only reports without a contract that are paid in full qualify; `settled` leaves out
      // payments that are still pending. With just the last four to choose from, the same report
      // comes up repeatedly, which puts the refund limit to the test.
      const report = anyOf(reports.of(company).filter(({ erId, amount, sellOrderId }) =>
        !sellOrderId && amount > 0 && settled(company, erId, 'pay') === amount).slice(-4))
      if (!report) return undefined
      const { erId: referErId } = report
      const { recordId: referRecordId, amount } = anyOf(linesOf(company, referErId))!
      // Uses `ask` instead of `send`, because a refusal is normal here: the refund is for a whole
      // line, which an earlier refund may have used up. A refused refund counts as nothing to do.
      const { status } = await ask('/api/es/submitErReFund', { referErId, details: [{ referRecordId, amount }] })
      return status === 200 ? ['/api/es/cancelEr', { erId: approveLast() }] : undefined
    },
    async function borrow() {
      await send('/api/es/createLoanAll', { ...payee, billType: LOAN, status: 2, subject: '借款', amount: partOf(600) })
      return ['/api/es/cancelLoanAll', { loanId: approveLast() }]
    },
    async function payAhead() {
      const { sellsOrderId: sellOrderId, relatedId: reciverId } = anyOf(running(PURCHASES))!
      await send('/api/es/createLoanAll', {
        billType: PREPAYMENT, status: 2, subject: '预付款', amount: partOf(600), reciverType: PARTNER, reciverId, sellOrderId,
      })
      return ['/api/es/cancelLoanAll', { loanId: approveLast() }]
    },
    async function pay() {
      const debt = open(({ amount }) => amount > 0, 'report', 'advance')!
      const { kind, documentId: billId, partyType, partyId } = debt
      const own = debts(company, 'lent').filter((loan) => loan.partyType === partyType && loan.partyId === partyId)
      const lent = -sum(own, ({ amount }) => amount)
      // A report can be paid partly with open advances of the same party; an advance is paid out
      // in full. Write-off and payment together always make up the debt: for a report of 500 with
      // 200 lent, a share of 300 writes off 200 and pays 300.
      const hxAmount = kind === 'report' ? Math.min(lent, partOf(debt.amount)) : 0
      await send('/api/fs/createPaymentByObligations', {
        bankId, paymentDate: anyOf(days()), hxAmount, amount: cents(debt.amount - hxAmount),
        paymentObjects: [{ billCategory: kind === 'report' ? REPORT : ADVANCE, billId }],
      })
      return ['/api/fs/cancelpayment', { paymentId: approveLast() }]
    },
  ]

  const total = (kind: Kind) => booked(company, kind)
  /** Differences between ledger and documents. They must stay the same, but need not be 0: some demo payments are pending. */
  function gaps() {
    const all = debts(company, 'settlement', 'report', 'lent')
    // Open amounts have the sign of the debt: negative if the company receives the money, positive
    // if it pays. That is why they are added for customers and loans, but subtracted for suppliers
    // and claims. With 1000 receivable, 600 received and an open debt of -400, the gap is 1000 -
    // 600 - 400 = 0.
    const openAs = (kind: Kind) => sum(all.filter(({ books }) => books.kind === kind), ({ amount }) => amount)
    // `writtenOff` reduces both claims and loans, since a write-off closes a part of each.
    return {
      customers: added(total('receivable'), -total('received'), openAs('received')),
      suppliers: added(total('payable'), -total('paid'), -openAs('paid')),
      claims: added(total('claimed'), -total('reimbursed'), -total('writtenOff'), -openAs('reimbursed')),
      loans: added(total('lent'), -total('repaid'), -total('writtenOff'), openAs('repaid')),
    }
  }
  // What cancelling must restore. The lists are compared as they are, so the order of plans and
  // debts counts as well.
  const state = () => ({
    plans: openPlans(company).map(({ settlementId, amount }) => [settlementId, amount]),
    debts: debts(company, 'settlement', 'report', 'advance', 'lent').map(({ documentId, amount }) => [documentId, amount]),
  })
  const lately = [months[2], months[0]]
  const boards = ['CompanyNewsletter', 'ProfitBoard', 'SalesBoard', 'PurchaseBoard', 'ProjectBoard', 'StockBoard', 'ErBoard']
  // The answers keep the order of periods and boards, whichever arrives first, so two results can
  // be compared directly.
  const figures = (of = lately) => Promise.all(of.flatMap(({ name }) =>
    boards.map((board) => send(`/api/index/get${board}`, { period: name }))))

  /** Records of which documents have taken more than the available amount. */
  const exceeded = () => [
    ...[...new Set(customers)].filter((relatedId) => customerLeft(company, relatedId) < 0),
    ...[...running(SALES), ...running(PURCHASES)]
      .flatMap(({ sevo, agreed: former }) => [...sevo, ...(former?.sevo ?? [])])
      .filter(({ settlementId, amount }) => takenAmount(company, settlementId, 'settle') > amount),
    ...reports.of(company).flatMap(({ referErId }) => (referErId ? linesOf(company, referErId) : []))
      .filter(({ recordId, amount }) => takenAmount(company, recordId, 'refund') > amount),
  ]

  const [gapsBefore, before, figuresBefore] = [gaps(), state(), await figures()]
  async function expectSameEverywhere() {
    for (const month of lately) {
      await expectAgreement(ask, month)
      // Takes the vouchers of all days up to the end of the month, not just those of the month, to
      // match the ledger totals of `until`, which have no start date either.
      const lines = vouchersOf(company).filter(({ day }) => day <= month.to).flatMap((voucher) => voucher.lines)
      const until = (kind: Kind) => booked(company, kind, { to: month.to })
      // Both amounts are debit less credit, as in the comparison below. Receivables count as debit
      // and payables as credit, so 800 payable with 300 paid must give -500 for subject 2202.
      const subjects = { 1122: added(until('receivable'), -until('received')), 2202: added(until('paid'), -until('payable')) }
      // `Object.entries` turns the numeric keys into texts, which the strict comparison with
      // `code` needs.
      for (const [subject, amount] of Object.entries(subjects)) {
        const own = lines.filter(({ code }) => code === subject)
        expect([subject, sum(own, ({ debitAmount, creditAmount }) => debitAmount - creditAmount)]).toEqual([subject, amount])
      }
    }
  }

  // Takes the given number of turns, checks the rules after each, and returns the requests for the
  // steps that are not cancelled yet, the oldest first.
  async function walk(length: number) {
    const done: Undo[] = []
    for (let count = 0; count < length; count++) {
      // About a third of the turns try to cancel a random earlier step. While there is none, the
      // turn takes a new step instead. In the `splice` below, success becomes a count of 1, which
      // removes the request, and a refusal a count of 0, which keeps it.
      const undo = chance() < 0.35 ? anyOf(done) : undefined
      // A step that others depend on cannot be cancelled yet and stays in the list.
      if (undo) done.splice(done.indexOf(undo), Number((await ask(...undo)).status === 200))
      else done.push(...[await anyOf(steps)!()].filter((next) => next !== undefined))
      expect(gaps()).toEqual(gapsBefore)
      expect(exceeded()).toEqual([])
      // Runs after turns 50, 100 and so on. The shorter walk of 80 turns gets this comparison only
      // once, before its last 30 turns.
      if (count % 50 === 49) await expectSameEverywhere()
    }
    return done
  }
  const done = await walk(250)
  // Try twice, since some steps can only be cancelled after older ones.
  for (const undo of [...done, ...done].reverse()) await ask(...undo)
  // Refusals were ignored while cancelling, so this comparison is what reveals a step that could
  // not be taken back.
  expect([state(), await figures()]).toEqual([before, figuresBefore])

  // Cancelling documents of a closed month does not change its figures.
  const more = await walk(80)
  closeAllBut(company, 1)
  // Must be read after closing and before cancelling, so that the comparison below shows only the
  // effect of cancelling.
  const closed = await figures([months[2]])
  for (const undo of more.reverse()) await ask(...undo)
  // Plans and debts are not compared this time, because a single pass may leave steps that could
  // not be cancelled yet. The gaps must hold in any case.
  expect([gaps(), await figures([months[2]])]).toEqual([gapsBefore, closed])
  await expectSameEverywhere()
})
