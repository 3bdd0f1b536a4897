/** The use of budgets: planned, spent and available amounts. */
import type { BookedExpense, ExpenseUse, IncomeUse, OpenExpense, SpanUse } from '../../src/projects/records'
import { booked, cents, matches, post, sameId, sum, type Call, type Company } from '../core'
import { documentTypes } from '../masterdata'
import { readBudget, shown } from './budgets'
import { endOf, type Budget } from './records'
import { isIn, slotsOf, total, unplanned, type Slot, type Spending } from './spending'

/** The amount that the project has delivered from the first to the last day of the budget. */
function incomeOf(company: Company, budget: Budget) {
  const { projectId, spans } = budget
  // Spans can be in any order, so the earliest beginning is found by sorting the dates as text.
  // Income in a gap between two spans counts too: with spans from January to March and July to
  // December, a delivery in May is included.
  const from = spans.map(({ budgetYearBegin }) => budgetYearBegin).sort()[0]
  return projectId ? booked(company, 'delivered', { from, to: endOf(budget) }, { projectId }) : 0
}

/**
 * A spending split over several periods appears once for each part, with the amount of that part.
 * An expense of 100 split into 60 and 40 therefore still adds up to 100.
 */
const spentIn = (slots: Slot[]) => slots.flatMap(({ spent }) => spent)
const plannedIn = (slots: Slot[]) => sum(slots, ({ period }) => period.amount)

post('/api/bgBudgetAll/getOneBudget', (call) => {
  const { company, body } = call
  const budget = readBudget(call, body.id)
  // The two parts of the expense total cannot overlap, since `unplanned` leaves out whatever
  // applies to a slot. Spending dated outside all periods is in neither.
  const slots = slotsOf(company, budget)
  return {
    ...shown(call, budget),
    alreadyIncomeAmount: incomeOf(company, budget),
    alreadyExpensesAmount: total([...spentIn(slots), ...unplanned(company, budget, slots)]),
  }
})

/** The id of the row for all types that a budget does not include. */
const UNPLANNED = -1

/**
 * The available amount goes below 0 when a row is overspent: 1000 planned with 300 unrecorded and
 * 800 booked leaves -100.
 */
function useOf(typeServiceName: string, expenditureId: number | undefined, sumAmount: number, spent: Spending[]): ExpenseUse {
  return {
    typeServiceName, expenditureId, sumAmount,
    unRecordedExpense: total(spent.filter((one) => !one.booked)),
    bookedExpense: total(spent.filter((one) => one.booked)),
    availableBudget: cents(sumAmount - total(spent)),
  }
}

post('/api/bgBudgetExpenses/expenditureDetail', (call): { expensesDetailList: ExpenseUse[] } => {
  const { company, body } = call
  const budget = readBudget(call, body.budgetId)
  const slots = slotsOf(company, budget)
  // A budget for all types together has items without `expenditureId`, which yields a single
  // undefined entry here and the label 全部支出 below.
  const types = [...new Set(slots.map(({ item }) => item.expenditureId))]
  const rows = types.map((expenditureId) => {
    // Takes the slots of the type from all spans, so a row covers the whole budget.
    const own = slots.filter(({ item }) => item.expenditureId === expenditureId)
    return useOf(documentTypes.find(company, expenditureId)?.typeName ?? '全部支出', expenditureId, plannedIn(own), spentIn(own))
  })
  const others = unplanned(company, budget, slots)
  // Nothing is planned for these types, so the row shows its spending as a negative available
  // amount: 250 spent gives -250. Its id lets `behind` recognise the row when its details are
  // requested.
  return { expensesDetailList: others.length ? [...rows, useOf('预算外支出', UNPLANNED, 0, others)] : rows }
})

post('/api/bgBudgetExpenses/incomeDetails', (call): IncomeUse => {
  const budget = readBudget(call, call.body.budgetId)
  const { incomeAmount } = budget
  const actualIncome = incomeOf(call.company, budget)
  return { incomeTypeName: '项目收入', incomeAmount, actualIncome, overcharged: actualIncome > incomeAmount ? '是' : '否' }
})

post('/api/bgBudgetExpenses/budgetStatisticsDetail', (call): SpanUse => {
  const { company, body } = call
  const budget = readBudget(call, body.budgetId)
  // Compares only the date part, so a time after the first ten characters does not matter. If no
  // span fits, the reply has empty lists and empty dates.
  const span = budget.spans.find((one) =>
    sameId(body.budgetType, one.budgetType) &&
    one.budgetYearBegin.slice(0, 10) === String(body.budgetYearBegin).slice(0, 10) &&
    one.budgetYearEnd.slice(0, 10) === String(body.budgetYearEnd).slice(0, 10))
  // Computed for the whole budget, not just for the chosen span, because an expense can be used up
  // by a period of another span first.
  const slots = slotsOf(company, budget)
  const others = unplanned(company, budget, slots)
  const drawn = slots.filter((slot) => slot.span === span)
  // Each group holds the slots of all items for one period index. The reply's two amount lists are
  // built from the same groups, so their positions correspond.
  const periods = [...new Set(drawn.map(({ period }) => period.index))]
    .map((index) => drawn.filter(({ period }) => period.index === index))
  return {
    budgetAmount: periods.map(plannedIn),
    expenseFactAmount: periods.map((own) =>
      total([...spentIn(own), ...others.filter((one) => isIn(own[0].period, one))])),
    budgetYearBegin: span?.budgetYearBegin ?? '',
    budgetYearEnd: span?.budgetYearEnd ?? '',
  }
})

/** The spending behind one row of a budget. Spending that is split over several periods is only listed once. */
function behind(call: Call, typeId: unknown, isBooked: boolean) {
  const budget = readBudget(call, call.body.budgetId)
  const slots = slotsOf(call.company, budget)
  const own = slots.filter(({ item }) => matches(typeId, item.expenditureId))
  // `of` leads from the part in a period back to the whole spending. The parts are separate
  // copies, but they share this object, so the Set below can drop repetitions: 100 split into 60
  // and 40 is listed once, as 100.
  const spent = sameId(typeId, UNPLANNED) ? unplanned(call.company, budget, slots) : spentIn(own).map(({ of }) => of)
  return [...new Set(spent)].filter(({ booked: known }) => known === isBooked)
}

// Lists what `useOf` adds up as `unRecordedExpense`, but with whole amounts.
post('/api/om/expenseList', (call): OpenExpense[] =>
  behind(call, call.body.typeId, false).map(({ typeName, title, erNo, sellsOrderNo, payee, date, amount }) => ({
    typeName, serviceName: title, erNo: erNo ?? '', sellsOrderNo: sellsOrderNo ?? '', receiptName: payee, expensesDate: date,
    amount,
  })))

// The booked counterpart. `orderNo` prefers the report or record number and falls back to the
// contract number.
post('/api/bgBudgetExpenses/expenditureDetailBookedRecord', (call): { list: BookedExpense[] } => ({
  list: behind(call, call.body.expenditureId, true).map(({ typeName, title, erNo, sellsOrderNo, date, amount }) => ({
    rowName: title || typeName, categoryName: typeName, orderNo: erNo ?? sellsOrderNo ?? '', businessDate: date, amount,
  })),
}))
