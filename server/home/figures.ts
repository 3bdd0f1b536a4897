/*
 * Answers the home page's board requests with amounts computed from the ledger at each request;
 * nothing is stored here. Each handler turns the requested period into a month, and then sums the
 * entries of that month for turnover or those up to its end for balances. `figures` bundles these
 * sums for one month, so that charts can call it once for each month. Rankings, open claims and
 * overdue amounts work on single entries instead. Project and contract statuses are read as they
 * are now, not as of the month.
 */
import dayjs from 'dayjs'
import { OPEN } from '../../src/projects/records'
import { isOneOf } from '../../src/shell/status'
import {
  booked, cents, claimsOf, entries, nameOf, openAt, overdueAt, owedAt, post, refuse, sum, type Body, type Company, type Kind,
  type Side,
} from '../core'
import { held } from '../funds'
import { projects } from '../projects'
import { monthOf } from '../reports'
import { ABORTED, contracts, DONE, PURCHASES } from '../sales'

/** Converts the period "2025年07月" to "2025-07". Ledger queries accept this as `from` and `to`. */
const monthIn = ({ period }: Body) => monthOf(period).from.slice(0, 7)

/**
 * For example, "2025-07" becomes "25年07月".
 */
const label = (month: string) => dayjs(month).format('YY年MM月')

/** The given number of months up to `last`, the oldest first. */
const monthsTo = (last: string, count: number) =>
  Array.from({ length: count }, (_, i) => dayjs(last).subtract(count - 1 - i, 'month').format('YYYY-MM'))

/** Functions for the figures of a month: `during` and `profit` for the month itself, `balance` at its end. */
function figures(company: Company, month: string) {
  const during = (kind: Kind | Kind[]) => booked(company, kind, { from: month, to: month })
  // Without `from`, the sum starts at the first entry of the ledger, which turns movements into a
  // balance.
  const until = (kind: Kind | Kind[]) => booked(company, kind, { to: month })
  const balance = (more: Kind | Kind[], less: Kind | Kind[]) => cents(until(more) - until(less))
  // Income is what was delivered, not what was received, so a payment from a customer does not
  // change the profit.
  return { during, balance, profit: () => cents(during('delivered') - during('expense')) }
}

const lastOf = (month: string) => dayjs(month).endOf('month').format('YYYY-MM-DD')

/** Overdue amount at the end of the month. */
function overdue(company: Company, side: Side, month: string) {
  // The same day goes to all three steps, so that claims, settlements and due dates are judged as
  // of the month's end, not today.
  const last = lastOf(month)
  return sum(overdueAt(openAt(claimsOf(company, side, last), last), last), ({ amount }) => amount)
}

/** The 8 employees or projects with the highest total in a month. `lists` has their amounts by kind, in the order of `ids`. */
function ranking(company: Company, by: 'employeeId' | 'projectId', month: string, kinds: Kind[]) {
  const rows = new Map<number, number[]>()
  kinds.forEach((kind, column) => {
    for (const entry of entries(company, kind, { from: month, to: month })) {
      const id = entry[by]
      // Entries without an employee or project can't be ranked, so the lists may add up to less
      // than the month's total.
      if (!id) continue
      const amounts = rows.get(id) ?? kinds.map(() => 0)
      amounts[column] = cents(amounts[column] + entry.amount)
      rows.set(id, amounts)
    }
  })
  // The rank depends on the sum over the kinds: 100 received and 50 delivered rank as 150, before
  // 120 received alone.
  const total = (amounts: number[]) => sum(amounts, (amount) => amount)
  // Leave out rows whose entries were all reversed.
  const ranked = [...rows].filter(([, amounts]) => amounts.some(Boolean)).sort(([, a], [, b]) => total(b) - total(a)).slice(0, 8)
  // Turns rows into columns: rows 7: [10, 20] and 3: [5, 6] give `ids` [7, 3] and `lists` [[10,
  // 5], [20, 6]]. A position thus means the same employee or project in each list.
  return { ids: ranked.map(([id]) => id), lists: kinds.map((_, column) => ranked.map(([, amounts]) => amounts[column])) }
}

post('/api/index/getCompanyNewsletter', 'index:board:newsletter:view', ({ company, body }) => {
  const month = monthIn(body)
  const { during, balance, profit } = figures(company, month)
  return {
    executiveProject: projects.of(company).filter(({ status }) => status === OPEN).length,
    salesNewSignAmount: during('saleSigned'),
    purchaseNewSignAmount: during('purchaseSigned'),
    amountBalance: held(company, month),
    salesReturnAmount: during('received'),
    purchasePayAmount: during('paid'),
    profitThisMonth: profit(),
    incomeThisMonth: during('delivered'),
    expenseThisMonth: during('expense'),
    totalInventory: balance('stockIn', 'stockOut'),
    receivableBalance: owedAt(company, 'receivable', lastOf(month)),
    payableBalance: owedAt(company, 'payable', lastOf(month)),
  }
})

post('/api/index/getSalesBoard', 'index:board:sales:view', ({ company, body }) => {
  const month = monthIn(body)
  const { during } = figures(company, month)
  // The order of the kinds decides the order of the lists, so it must match the names on the next
  // line.
  const { ids, lists } = ranking(company, 'employeeId', month, ['received', 'delivered', 'saleSigned'])
  const [receiveAmountList, chargeAmountList, newSignAmountList] = lists
  return {
    newSignAmount: during('saleSigned'),
    deliveredThisMonth: during('delivered'),
    salesReturnAmount: during('received'),
    rankingVO: { salesNameList: ids.map(nameOf), receiveAmountList, chargeAmountList, newSignAmountList },
  }
})

post('/api/index/getProjectBoard', 'index:board:project:view', ({ company, body }) => {
  const month = monthIn(body)
  const { ids, lists } = ranking(company, 'projectId', month, ['delivered', 'expense', 'budgeted'])
  const [income, expense, projectAmountList] = lists
  const profits = income.map((amount, index) => cents(amount - expense[index]))
  // These totals cover each project, not only the eight ranked ones, but leave out entries without
  // a project. They can therefore differ from the company's income and expense for the same month.
  const [cumulativeOutputValue, cumulativeExpense] = (['delivered', 'expense'] as const).map((kind) =>
    sum(entries(company, kind, { from: month, to: month }).filter(({ projectId }) => projectId), ({ amount }) => amount))
  return {
    cumulativeOutputValue,
    cumulativeExpense,
    cumulativeProfit: cents(cumulativeOutputValue - cumulativeExpense),
    rankingVO: {
      projectNameList: ids.map((id) => projects.find(company, id)?.projectName ?? ''),
      projectProfitList: profits,
      projectAmountList,
    },
  }
})

/** Cost of the goods received for purchase contracts in a month. */
const purchasesIn = (company: Company, month: string) =>
  sum(
    entries(company, 'stockIn', { from: month, to: month })
      .filter(({ contractId }) => contracts.find(company, contractId)?.docType === PURCHASES),
    ({ amount }) => amount,
  )

post('/api/index/getPurchaseBoard', 'index:board:purchase:view', ({ company, body }) => {
  const month = monthIn(body)
  const { during } = figures(company, month)
  // For 2025-07 these are 2025-02 to 2025-07. The lists below follow the same order, which ties
  // each amount to its label.
  const months = monthsTo(month, 6)
  const list = (kind: Kind) => months.map((one) => figures(company, one).during(kind))
  return {
    newSignAmount: during('purchaseSigned'),
    inboundThisMonth: purchasesIn(company, month),
    settlementThisMonth: during('payable'),
    halfYearVO: {
      monthList: months.map(label),
      settlementList: list('payable'),
      inboundList: months.map((one) => purchasesIn(company, one)),
      newSignAmountList: list('purchaseSigned'),
    },
  }
})

const RECEIVABLE = 1

// No permission is given to `post`, since the one needed depends on the type. The handler must
// therefore check `can` before it computes anything.
post('/api/index/getFlowBoard', ({ company, body, can }) => {
  const month = monthIn(body)
  // Anything but 1, even a missing type, counts as outflow.
  const receivable = Number(body.type) === RECEIVABLE
  if (!can(receivable ? 'index:board:inflow:view' : 'index:board:outflow:view')) refuse('您无此权限')
  const [signed, owed] = receivable ? (['saleSigned', 'receivable'] as const) : (['purchaseSigned', 'payable'] as const)
  const amount = owedAt(company, owed, lastOf(month))
  const overdueAmount = overdue(company, owed, month)
  // Aborted and completed contracts have no pending amount, even if they were not fully settled.
  const running = new Set(
    contracts.of(company).filter(({ status }) => !isOneOf(status, ABORTED, DONE)).map(({ sellsOrderId }) => sellsOrderId),
  )
  // Entries without a contract are left out as well, since `running` has no undefined id.
  const onRunning = (kind: Kind) =>
    sum(entries(company, kind, { to: month }).filter(({ contractId }) => running.has(contractId!)), (entry) => entry.amount)
  // Contracts signed for 1,000 of which 400 are already claimed leave 600 pending.
  const pendingAmount = cents(onRunning(signed) - onRunning(owed))
  return { amount, pendingAmount, overdueAmount, unOverdueAmount: cents(amount - overdueAmount) }
})

post('/api/index/getProfitBoard', 'index:profit:menu', ({ company, body }) => {
  const month = monthIn(body)
  const year = month.slice(0, 4)
  const { during, profit } = figures(company, month)
  // Runs from the start of the year to the chosen month: for 2025-07, `from` is "2025", and August
  // is not included.
  const yearly = (kind: Kind) => booked(company, kind, { from: year, to: month })
  const [income, expense] = [yearly('delivered'), yearly('expense')]
  // Gives a fraction with up to four decimals: a gain of 250 on 1,200 is 0.2083. Without income
  // the margin is 0, since the division would give NaN or an infinite value.
  const margin = (gain: number, of: number) => (of ? Number((gain / of).toFixed(4)) : 0)
  const months = monthsTo(month, 6)
  const monthList = months.map(label)
  return {
    profitThisMonth: profit(),
    incomeThisMonth: during('delivered'),
    expenseThisMonth: during('expense'),
    profitMarginThisMonth: margin(profit(), during('delivered')),
    profitThisYear: cents(income - expense),
    incomeThisYear: income,
    expenseThisYear: expense,
    profitMarginThisYear: margin(income - expense, income),
    inAndOutYearVO: {
      monthList,
      incomeAmountList: months.map((one) => figures(company, one).during('delivered')),
      expenseAmountList: months.map((one) => figures(company, one).during('expense')),
    },
    profitYearVO: { monthList, profitAmountList: months.map((one) => figures(company, one).profit()) },
  }
})

/** Expense reports and loans of the current user. */
post('/api/index/getErBoard', 'index:own:menu', ({ company, user, body }) => {
  const month = monthIn(body)
  const own = (kind: Kind, span: { from?: string; to: string }) => booked(company, kind, span, { employeeId: user.id })
  const during = (kind: Kind, one = month) => own(kind, { from: one, to: one })
  // A write-off lowers both balances: with 500 claimed, 300 lent and 300 written off, 200 remain
  // to be paid and no loan is left.
  const until = (kind: Kind) => own(kind, { to: month })
  const types = new Map<string, number>()
  for (const { type = '其他', amount } of entries(company, 'claimed', { from: month, to: month }, { employeeId: user.id })) {
    types.set(type, cents((types.get(type) ?? 0) + amount))
  }
  // Types whose amounts cancel out to 0 are dropped, and the largest comes first. Both reply lists
  // derive from this one, so names and amounts stay aligned.
  const spending = [...types].filter(([, amount]) => amount).sort(([, a], [, b]) => b - a)
  const months = monthsTo(month, 6)
  return {
    currentErAmount: during('claimed'),
    currentLoanAmount: during('lent'),
    notPaidAmount: cents(until('claimed') - until('reimbursed') - until('writtenOff')),
    notWriteOffAmount: cents(until('lent') - until('repaid') - until('writtenOff')),
    typeList: spending.map(([type]) => type),
    typeAmountList: spending.map(([, amount]) => amount),
    periodList: months.map(label),
    periodAmountList: months.map((one) => during('claimed', one)),
  }
})

post('/api/index/getStockBoard', 'index:inventory:menu', ({ company, body }) => {
  const month = monthIn(body)
  // The pending amounts are signed contracts less movements, with 0 as the lowest value: 100
  // signed and 120 received give 0, not -20.
  const { during, balance } = figures(company, month)
  const months = monthsTo(month, 6)
  return {
    amount: balance('stockIn', 'stockOut'),
    manuAmount: balance('productionIn', 'productionOut'),
    inAmount: during('stockIn'),
    outAmount: during('stockOut'),
    inPendingAmount: Math.max(0, balance('purchaseSigned', 'stockIn')),
    outPendingAmount: Math.max(0, balance('saleSigned', 'delivered')),
    periodList: months.map(label),
    amountInList: months.map((one) => figures(company, one).during('stockIn')),
    amountOutList: months.map((one) => figures(company, one).during('stockOut')),
    amountList: months.map((one) => figures(company, one).balance('stockIn', 'stockOut')),
  }
})
