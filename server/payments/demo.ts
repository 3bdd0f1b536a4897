/*
 * Fills a company with sample advances, payment orders and repayments spread over the past months.
 * Documents are created through the API routes with `perform` and then decided through the
 * approval objects, while `at` sets the moment for both. The steps build on each other: `payDue`
 * pays what is approved, and only a paid advance turns into a 'lent' debt that `settlePrepaid` and
 * `giveBack` can find. Positions in the lists decide which state a document ends in, so reordering
 * rows moves the states too.
 */
import dayjs from 'dayjs'
import { AdvanceKind, DRAFT, GUARANTEE, LOAN, PREPAYMENT, SUBMITTED } from '../../src/payments/records'
import { FROM_STAFF, OF_ADVANCE } from '../../src/kits/money/records'
import {
  at, byKey, cents, daysAfter, daysAgo, debts, demoData, employees, many, now, perform, pick, takenAmount, vary, withRole,
  type Body, type Company, type Debt, type Employee,
} from '../core'
import { reports } from '../expense'
import { settlementOf } from '../expense/batch'
import { approval as reportApproval } from '../expense/reports'
import { accounts } from '../funds'
import { EMPLOYEE, PARTNER, partners, paymentMethods } from '../masterdata'
import { contracts, PURCHASES, RUNNING, SALES } from '../sales'
import { approval as loanApproval, loans } from './loans'
import { approval, codes, orders, payableKinds } from './orders'

/** Creates one payment order for several documents. */
function pay(company: Company, cashier: Employee, owed: Debt[], fields: Body = {}) {
  const paymentId = perform<number>(company, cashier, '/api/fs/createPaymentByObligations', {
    bankId: accounts.of(company)[0].bankId, methodId: paymentMethods.of(company)[0].paymentId,
    paymentObjects: owed.map(({ kind, documentId }) => ({ billCategory: codes[kind], billId: documentId })), ...fields,
  })
  return orders.get(company, paymentId)
}

/** Pays approved documents in the following week. Of the latest orders, one pays a part, one is rejected, some await approval. */
function payDue(company: Company, cashier: Employee) {
  const recent = daysAgo(120)
  // Positions 0, 7, 14 and so on stay unpaid unless they are older than 120 days. Payment falls
  // eight days after the start of the debt's week, at 10:30. With weeks that start on Sunday, a
  // debt of Wednesday the 10th is paid on Monday the 15th. If that moment has not come yet, the
  // debt stays open.
  const due = debts(company, ...payableKinds)
    .filter(({ amount, date }, i) => amount > 0 && (i % 7 || date < recent))
    .map((debt) => ({ debt, time: dayjs(debt.date).startOf('week').add(8, 'day').format('YYYY-MM-DD 10:30:00') }))
    .filter(({ time }) => time < now())
    .sort((a, b) => a.time.localeCompare(b.time))
  // `splice` also takes these six out of `due`, so that the loop below does not pay them a second
  // time.
  const latest = due.splice(-6)
  for (const [time, week] of byKey(due, (one) => one.time)) {
    at(time, () => approval.agree(company, pay(company, cashier, week.map(({ debt }) => debt))))
  }
  // Position 0 pays half, 0 to 2 are approved, 3 is rejected, and 4 and 5 stay undecided.
  for (const [i, { debt, time }] of latest.entries()) {
    at(time, () => {
      const order = pay(company, cashier, [debt], i ? {} : { amount: Math.round(debt.amount / 2), hxAmount: 0 })
      if (i === 3) approval.reject(company, order, '请改用一般户付款')
      if (i < 3) approval.agree(company, order)
    })
  }
}

const reasons = ['出差备用金', '现场安装差旅借款', '展会布置备用金', '客户拜访差旅借款', '临时采购备用金']

/** Submits an advance, lets its approvers decide if there is a `decision`, and returns it. */
function submitAdvance(company: Company, user: Employee, ago: number, body: Body, decision?: 'agree' | 'reject') {
  return at(daysAgo(ago), () => {
    // `body` can replace the defaults, including the status. A `decision` goes only with a
    // submitted advance, so callers pass none with another status.
    const { loanId } = perform<{ loanId: number }>(company, user, '/api/es/createLoanAll', {
      status: SUBMITTED, repaymentTime: daysAfter(now(), 30), reciverType: PARTNER, ...body,
    })
    const loan = loans.get(company, loanId)
    if (decision === 'agree') loanApproval.agree(company, loan)
    if (decision === 'reject') loanApproval.reject(company, loan, '请补充用途说明')
    return loan
  })
}

function lend(company: Company) {
  const staff = employees(company)
  many(26, (i) => {
    const user = staff[i % staff.length]
    // Loans are 13 days apart, starting 300 days ago: position 22 gives 14, 23 gives 1, and the
    // last two are held at 1.
    const ago = Math.max(300 - i * 13, 1)
    // Positions 0 to 21 are approved and 22 is rejected. 23 and 24 keep waiting, and 25 gets
    // status 1 instead of SUBMITTED.
    const decision = i < 22 ? 'agree' : i === 22 ? 'reject' : undefined
    submitAdvance(company, user, ago, {
      billType: LOAN, subject: pick(reasons, i), amount: vary(i, 10, 60) * 100, reciverType: EMPLOYEE, reciverId: user.id,
      status: i > 24 ? 1 : SUBMITTED,
    }, decision)
  })
}

/** A loan for the project of a sales contract, so that the contract shows one. */
function lendForProject(company: Company) {
  const contract = contracts.of(company).find((one) =>
    one.docType === SALES && one.projectId && one.devo.length > 100)
  const user = employees(company).find(({ id }) => id === contract?.userId)
  if (!user) return
  submitAdvance(company, user, 2, {
    billType: LOAN, subject: '现场安装差旅借款', amount: 3_000, reciverType: EMPLOYEE, reciverId: user.id, projectId: contract!.projectId,
  }, 'agree')
}

/** Creates prepayments: the older ones are approved, the latest ones are in different states. */
function prepay(company: Company) {
  const [buyer] = withRole(company, 'cgry')
  const running = contracts.of(company).filter(({ docType, status, sevo: [term] }) =>
    docType === PURCHASES && status === RUNNING && term && !takenAmount(company, term.settlementId, 'settle'))
  running.slice(-9).forEach(({ sellsOrderId, sellsOrderAbstract, relatedId, subId, signTime, sevo: [term] }, i) => {
    // 30% of the first term: 10,500 gives 3,150. The same figure goes into `settlementVO`, as
    // `hold` refuses terms that do not add up to the amount.
    const amount = Math.round(term.amount * 0.3)
    const ago = Math.max(dayjs().diff(dayjs(signTime).startOf('day'), 'day') - 1, 0)
    // Positions 0 to 4 are dated the day after signing, and later ones at most one day back. 0 to
    // 5 are approved, 6 is rejected, 7 waits and 8 is a draft.
    submitAdvance(company, buyer, i < 5 ? ago : Math.min(ago, 1), {
      billType: PREPAYMENT, subject: `${sellsOrderAbstract}预付款`.slice(0, 14), amount, reciverId: relatedId, subId,
      sellOrderId: sellsOrderId, settlementVO: [{ settlementId: term.settlementId, amount }],
      status: i === 8 ? DRAFT : SUBMITTED,
    }, i < 6 ? 'agree' : i === 6 ? 'reject' : undefined)
  })
}

/** Settles the contracts of the first prepayments, which uses these up. */
function settlePrepaid(company: Company) {
  const [buyer] = withRole(company, 'cgry')
  const prepaid = debts(company, 'lent').filter(({ billType, amount }) => billType === PREPAYMENT && amount < 0)
  for (const { contractId, amount } of prepaid.slice(0, 2)) {
    const contract = contracts.get(company, contractId)
    const [term] = contract.sevo
    at(daysAgo(2), () => {
      // `amount` is negative here. With a term of 10,000 and 3,000 prepaid, the report settles the
      // remaining 7,000, since the prepayment already holds its 3,000 of the term, and writes off
      // 3,000.
      const erId = perform<number>(company, buyer, '/api/es/saveEr', {
        ...settlementOf(company, contract, term), status: SUBMITTED, userId: buyer.id, suserId: buyer.id,
        settlements: [{ settlementId: term.settlementId, amount: cents(term.amount + amount) }], writeOffAmount: -amount,
      })
      reportApproval.agree(company, reports.get(company, erId))
    })
  }
}

function guarantee(company: Company) {
  const [clerk] = withRole(company, 'cwry')
  const { DEPOSIT, PAID_FOR_OTHERS, CUSTOMER_REFUND, LOAN_REPAYMENT, LENT } = AdvanceKind
  const rows: [billType: AdvanceKind, subject: string, amount: number][] = [
    [GUARANTEE, '投标保证金', 50_000],
    [DEPOSIT, '仓库租赁押金', 36_000],
    [PAID_FOR_OTHERS, '代垫运费', 1_860],
    [CUSTOMER_REFUND, '退客户多付货款', 4_200],
    [GUARANTEE, '履约保证金', 80_000],
    [LOAN_REPAYMENT, '归还流动资金贷款', 200_000],
    [LENT, '供应商周转借款', 30_000],
    [DEPOSIT, '展会展位押金', 5_000],
  ]
  // Dates start 90 days ago in steps of 13 days, with the last held at today. Rows 0 to 5 are
  // approved, 6 waits and 7 is a draft.
  rows.forEach(([billType, subject, amount], i) =>
    submitAdvance(company, clerk, Math.max(90 - i * 13, 0), {
      billType, subject, amount, reciverId: pick(partners.of(company), i).relatedId, status: i < 7 ? SUBMITTED : DRAFT,
    }, i < 6 ? 'agree' : undefined))
}

/** Creates a receipt for an advance that is repaid in full or in part. */
function repay(company: Company, cashier: Employee, { documentId, partyType, partyId, date }: Debt, receivAmount: number) {
  at(date, () => perform(company, cashier, '/api/fs/insertFsReceiptsAllAndDetail', {
    bankId: accounts.of(company)[0].bankId, receivAmount, skType: FROM_STAFF, reciverType: partyType, relatedId: partyId,
    list: [{ isRecaiv: OF_ADVANCE, loanId: documentId, writeoffAmount: receivAmount }],
  }))
}

/** Most loans are repaid after some weeks, and so is the first guarantee. */
function giveBack(company: Company, cashier: Employee) {
  const lent = debts(company, 'lent').filter(({ date }) => date < now())
  for (const [i, loan] of lent.filter(({ billType }) => billType === LOAN).entries()) {
    // Open loans have negative amounts, hence the minus signs. Positions 3, 7, 11 and so on are
    // not repaid. Of the others, multiples of 5 return a third, such as 1,000 of 3,000.
    if (i % 4 !== 3) repay(company, cashier, loan, i % 5 ? -loan.amount : Math.round(-loan.amount / 3))
  }
  const guaranteed = lent.find(({ billType }) => billType === GUARANTEE)
  if (guaranteed) repay(company, cashier, guaranteed, -guaranteed.amount)
}

demoData((company) => {
  lend(company)
  lendForProject(company)
  prepay(company)
  guarantee(company)
  const [cashier] = withRole(company, 'cnry')
  payDue(company, cashier)
  // The expense reports from this step are approved after `payDue` has run, so they stay unpaid
  // here.
  settlePrepaid(company)
  giveBack(company, cashier)
})
