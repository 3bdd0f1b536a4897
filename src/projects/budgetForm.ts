/*
 * Holds the data of the budget form and the rules for changing and saving it. `takeBudget` turns a
 * stored budget into form data, and `emptyBudget`, `emptySpan` and `emptyItem` create new parts.
 * While a span is edited, its period times and total may be out of date; `finished` brings them up
 * to date, and `budgetTotal` and `faultOf` rely on that. The functions that change a span return a
 * new object instead of modifying the one passed in.
 */
import { sum } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import { dateFormat } from '@/shell/format'
import { listOf } from '@/shell/http'
import { useSession } from '@/shell/session'
import { divisionOf, periodsOf } from './periodTable'
import {
  BY_TOTAL, BY_TYPE, CUSTOM, DRAFT, MONTHS, type Budget, type BudgetItem, type BudgetSpan, type ExpensePlan, type Period,
  type PeriodKind,
} from './records'

/** The form data of one expense type in a span. */
export interface ItemForm extends BudgetItem {
  detailDimensionFormList: Period[]
}

export interface SpanForm extends Omit<BudgetSpan, 'expensesDetailFormList'> {
  chooseYear: string
  budgetName: string
  excessSubmit: boolean
  expensesDetailFormList: ItemForm[]
  /** The amounts of a budget by total. For a budget by type, the periods for new expense types. */
  detailDimensionFormList: Period[]
}

/**
 * Mostly partial, because a new budget has no id or server totals yet.
 */
type BudgetForm = Partial<Omit<Budget, 'budgetExpensesList'>> & {
  budgetType: string
  budgetExpensesList: SpanForm[]
}

const editedItem = editedIn<ItemForm>(
  ['expenditureId', 'excessSubmit'], { detailDimensionFormList: editedIn<Period>(['index', 'amount']) }, 'id',
)

/**
 * A span's own `excessSubmit` is not listed. In a budget by total, `finished` copies it to the
 * item, where it is.
 */
const editedSpan = editedIn<SpanForm>(
  ['budgetType', 'budgetYearBegin', 'budgetYearEnd'], { expensesDetailFormList: editedItem }, 'id',
)

export const editedBudget = editedIn<BudgetForm>(
  ['summary', 'projectId', 'incomeAmount', 'budgetType', 'remarks'], { budgetExpensesList: editedSpan, fjList: editedFile },
)

export function emptyBudget(): BudgetForm {
  const { userId, currentUser } = useSession()
  return {
    summary: '', projectId: undefined, projectName: undefined, incomeAmount: undefined,
    editor: Number(userId), editorName: currentUser.realName, editDate: dateFormat(new Date()),
    budgetType: String(BY_TOTAL), budgetExpensesList: [], remarks: '', fjList: [], status: DRAFT,
  }
}

/** Reads a flag, which is `true`, 1 or "1" in stored budgets. */
export const isOn = (value: unknown) => value === true || String(value) === '1'

/** Sorts stored periods, and adds their labels and indexes. */
const withLabels = (kind: PeriodKind, periods?: Period[]) =>
  [...listOf<Period>(periods)].sort((a, b) => a.index - b.index).map((period, at) => {
    // A year or custom span has a single period, which gets index 0 here; months and quarters
    // count from 1.
    const whole = divisionOf(kind).months === 12
    // Only the labels are used, so the year has no influence. The fallback covers more stored
    // periods than the division has.
    const label = periodsOf(kind, 2000)[at]?.label ?? '金额'
    // Quarter labels already begin with 第, so only months get it: 一月份 becomes 第一月份.
    return { ...period, index: whole ? at : at + 1, label: Number(kind) === MONTHS ? `第${label}` : label }
  })

/**
 * Renames the server's `sumAmount` and `detailDimensionList` to the names used by the form and for
 * saving. In a budget by type, each item has its own `excessSubmit`, so the span's flag stays off.
 */
function takeSpan(span: BudgetSpan): SpanForm {
  const { budgetType: kind } = span
  const items = listOf<BudgetItem>(span.expensesDetailFormList).map((item) => ({
    ...item, budgetSumAmount: item.sumAmount, detailDimensionFormList: withLabels(kind, item.detailDimensionList),
  }))
  // A budget by total has one item, whose periods are the amounts to edit. In a budget by type,
  // the last item's periods only serve as a pattern for new items, and `emptyItem` resets their
  // amounts.
  const last = items[items.length - 1]
  return {
    ...span,
    budgetName: divisionOf(kind).text,
    chooseYear: dateFormat(span.budgetYearBegin, 'YYYY'),
    excessSubmit: span.expensesType !== BY_TYPE && isOn(span.excessSubmit ?? last?.excessSubmit),
    expensesDetailFormList: items,
    detailDimensionFormList: last?.detailDimensionFormList ?? [],
  }
}

/**
 * The first span decides on the plan, and the budget's own `budgetType` counts only if there are
 * no spans or the first one has no plan. The result is a string, as in `emptyBudget`.
 */
export function takeBudget(budget: Budget): BudgetForm {
  const spans = listOf<BudgetSpan>(budget.budgetExpensesList).map(takeSpan)
  return {
    ...budget,
    budgetType: String((spans[0]?.expensesType ?? budget.budgetType) === BY_TYPE ? BY_TYPE : BY_TOTAL),
    budgetExpensesList: spans,
    fjList: listOf(budget.fjList),
  }
}

const wholeYear = (year: string) => ({ chooseYear: year, budgetYearBegin: `${year}-01-01`, budgetYearEnd: `${year}-12-31` })

/** A new span: the current year, divided into months. */
export function emptySpan(expensesType: ExpensePlan): SpanForm {
  const year = dateFormat(new Date(), 'YYYY')
  return {
    ...wholeYear(year), budgetType: MONTHS, budgetName: divisionOf(MONTHS).text, expensesType, budgetSumAmount: 0,
    excessSubmit: false, expensesDetailFormList: [], detailDimensionFormList: periodsOf(MONTHS, year),
  }
}

/**
 * The periods keep the times of the former year until `finished` replaces them.
 */
export const inYear = (span: SpanForm, year: string): SpanForm => ({ ...span, ...wholeYear(year) })

/** Divides a span into other periods, which removes all amounts. Does nothing if the span already has these periods. */
export function dividedBy(span: SpanForm, kind: PeriodKind): SpanForm {
  // Otherwise choosing the current division again would clear the amounts. Below, items by type
  // are dropped because their periods follow the old division. The item of a budget by total
  // stays, since `finished` needs its id and overwrites its amounts.
  if (span.budgetType === kind) return span
  return {
    ...span, budgetType: kind, budgetName: divisionOf(kind).text,
    expensesDetailFormList: span.expensesType === BY_TYPE ? [] : span.expensesDetailFormList,
    detailDimensionFormList: periodsOf(kind, span.chooseYear),
  }
}

/**
 * Amounts can be strings such as '0', which `+` would join instead of adding.
 */
export const totalOf = (periods: Period[]) => sum(periods.map(({ amount }) => amount))

/** The total of a span: the sum of its expense types or, for a budget by total, of its periods. */
export const spanTotal = ({ expensesType, expensesDetailFormList: items, detailDimensionFormList: periods }: SpanForm) =>
  expensesType === BY_TYPE ? sum(items.map(({ budgetSumAmount }) => budgetSumAmount)) : totalOf(periods)

export function emptyItem({ detailDimensionFormList, budgetType }: SpanForm): ItemForm {
  // Copies each period, so that editing the amounts of one expense type does not change another or
  // the pattern.
  const periods = detailDimensionFormList.map((period) => ({ ...period, amount: '0' }))
  return { excessSubmit: false, budgetType, budgetSumAmount: 0, detailDimensionFormList: periods }
}

/** Completes an edited span: adds the times of its periods and its total. */
export function finished(span: SpanForm): SpanForm {
  const { budgetType, chooseYear, excessSubmit, expensesDetailFormList: items, detailDimensionFormList } = span
  const custom = budgetType === CUSTOM
  // Only a custom span keeps its own days, and only if they are set. Otherwise the span covers the
  // chosen year, for example 2030-01-01 00:00:00 to 2030-12-31 23:59:59.
  const budgetYearBegin = (custom && span.budgetYearBegin) || `${chooseYear}-01-01 00:00:00`
  const budgetYearEnd = (custom && span.budgetYearEnd) || `${chooseYear}-12-31 23:59:59`
  // `periodsOf` would give a custom span the times of a whole year, so its single period takes the
  // span's own begin and end.
  const times = custom ? [{ beginTime: budgetYearBegin, endTime: budgetYearEnd }] : periodsOf(budgetType, chooseYear)
  const dated = (periods: Period[]) => periods.map((period, at) => {
    // Times are matched by position, not by `index`, so the periods must be in order. A period
    // without a counterpart keeps its times.
    const { beginTime, endTime } = times[at] ?? period
    return { ...period, beginTime, endTime }
  })
  const periods = dated(detailDimensionFormList)
  const budgetSumAmount = spanTotal(span)
  // A custom span may begin in another year than the one chosen before, so `chooseYear` is derived
  // again from the begin.
  return {
    ...span, chooseYear: dateFormat(budgetYearBegin, 'YYYY'), budgetYearBegin, budgetYearEnd, budgetSumAmount,
    detailDimensionFormList: periods,
    expensesDetailFormList: span.expensesType === BY_TYPE
      ? items.map((item) => ({ ...item, detailDimensionFormList: dated(item.detailDimensionFormList) }))
      // A budget by total has a single item. Keep the id of the stored one.
      : [{ ...items[0], excessSubmit: excessSubmit ? '1' : '0', budgetSumAmount, detailDimensionFormList: periods }],
  }
}

/**
 * Adds the stored totals of the spans and does not recalculate them, so each span must have gone
 * through `finished` after its last change.
 */
export const budgetTotal = ({ budgetExpensesList: spans }: BudgetForm) => sum(spans.map(({ budgetSumAmount }) => budgetSumAmount))

/**
 * Formatting drops the time, so '2025-01-01 00:00:00' and '2025-01-01' count as the same day.
 */
const repeats = (days: string[]) => new Set(days.map((day) => dateFormat(day))).size < days.length

/** Returns the first error of a budget, or nothing. */
export function faultOf(form: BudgetForm, projectRequired: boolean) {
  const { projectId, budgetExpensesList: spans } = form
  if (projectRequired && !projectId) return '请选择项目！'
  if (!spans.length) return '至少添加一个预算时间段'
  // A repeated begin alone is accepted: January 1 to February 1 and January 1 to March 1 can stand
  // side by side. The error needs a repeat among the end days too.
  if (repeats(spans.map(({ budgetYearBegin }) => budgetYearBegin)) && repeats(spans.map(({ budgetYearEnd }) => budgetYearEnd))) {
    return '添加预算失败，预算年份不得重复，请修改后重新提交。'
  }
  // Only the sum counts, so a span with total 0 passes beside one with an amount.
  return budgetTotal(form) > 0 ? undefined : '添加预算失败，预算总额不能小于等于零，请修改后重新提交。'
}
