/** How far budgets are used. */
import type { BookedExpense, ExpenseUse, IncomeUse, OpenExpense, SpanUse } from '../../src/projects/records'
import { booked, cents, matches, post, sameId, sum, type Call, type Company } from '../core'
import { documentTypes } from '../masterdata'
import { readBudget, shown } from './budgets'
import { endOf, type Budget } from './records'
import { slotsOf, total, type Slot } from './spending'

/** What the project has delivered in the time of the budget. */
function incomeOf(company: Company, budget: Budget) {
  const { projectId, spans } = budget
  const from = spans.map(({ budgetYearBegin }) => budgetYearBegin).sort()[0]
  return projectId ? booked(company, 'delivered', { from, to: endOf(budget) }, { projectId }) : 0
}

const spentIn = (slots: Slot[]) => slots.flatMap(({ spent }) => spent)
const plannedIn = (slots: Slot[]) => sum(slots, ({ period }) => period.amount)

post('/api/bgBudgetAll/getOneBudget', (call) => {
  const budget = readBudget(call, call.body.id)
  return {
    ...shown(call, budget),
    alreadyIncomeAmount: incomeOf(call.company, budget),
    alreadyExpensesAmount: total(spentIn(slotsOf(call.company, budget))),
  }
})

post('/api/bgBudgetExpenses/expenditureDetail', (call): { expensesDetailList: ExpenseUse[] } => {
  const { company, body } = call
  const slots = slotsOf(company, readBudget(call, body.budgetId))
  const types = [...new Set(slots.map(({ item }) => item.expenditureId))]
  return {
    expensesDetailList: types.map((expenditureId) => {
      const own = slots.filter(({ item }) => item.expenditureId === expenditureId)
      const [sumAmount, spent] = [plannedIn(own), spentIn(own)]
      return {
        typeServiceName: documentTypes.find(company, expenditureId)?.typeName ?? '全部支出', expenditureId, sumAmount,
        unRecordedExpense: total(spent.filter((one) => !one.booked)),
        bookedExpense: total(spent.filter((one) => one.booked)),
        availableBudget: cents(sumAmount - total(spent)),
      }
    }),
  }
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
  const span = budget.spans.find((one) =>
    sameId(body.budgetType, one.budgetType) &&
    one.budgetYearBegin.slice(0, 10) === String(body.budgetYearBegin).slice(0, 10) &&
    one.budgetYearEnd.slice(0, 10) === String(body.budgetYearEnd).slice(0, 10))
  const slots = slotsOf(company, budget).filter((slot) => slot.span === span)
  const periods = [...new Set(slots.map(({ period }) => period.index))]
    .map((index) => slots.filter(({ period }) => period.index === index))
  return {
    budgetAmount: periods.map(plannedIn),
    expenseFactAmount: periods.map((own) => total(spentIn(own))),
    budgetYearBegin: span?.budgetYearBegin ?? '',
    budgetYearEnd: span?.budgetYearEnd ?? '',
  }
})

/** The spending behind one row of a budget. What several of its periods share stands there once. */
function behind(call: Call, typeId: unknown, isBooked: boolean) {
  const slots = slotsOf(call.company, readBudget(call, call.body.budgetId))
  const own = slots.filter(({ item }) => matches(typeId, item.expenditureId))
  return [...new Set(spentIn(own).map(({ of }) => of))].filter(({ booked: known }) => known === isBooked)
}

post('/api/om/expenseList', (call): OpenExpense[] =>
  behind(call, call.body.typeId, false).map(({ typeName, title, erNo, sellsOrderNo, payee, date, amount }) => ({
    typeName, serviceName: title, erNo: erNo ?? '', sellsOrderNo: sellsOrderNo ?? '', receiptName: payee, expensesDate: date,
    amount,
  })))

post('/api/bgBudgetExpenses/expenditureDetailBookedRecord', (call): { list: BookedExpense[] } => ({
  list: behind(call, call.body.expenditureId, true).map(({ typeName, title, erNo, sellsOrderNo, date, amount }) => ({
    rowName: title || typeName, categoryName: typeName, orderNo: erNo ?? sellsOrderNo ?? '', businessDate: date, amount,
  })),
}))
