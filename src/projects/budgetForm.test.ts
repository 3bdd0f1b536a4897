/*
 * Tests the budget form together with its period table and the chart helpers. Budgets go through
 * the same steps as in the form: they are taken from the server's format or created empty, changed
 * in year or division, completed by `finished` and checked by `faultOf`.
 */
import { expect, test } from 'vitest'
import { dividedBy, emptyItem, emptySpan, faultOf, finished, inYear, takeBudget, type SpanForm } from './budgetForm'
import { barWidths, periodLabels } from './overview'
import { periodsOf } from './periodTable'
import { BY_TOTAL, BY_TYPE, CUSTOM, MONTHS, QUARTERS, YEAR, type Budget } from './records'

// `at` counts from 0, so 1 is February and 3 the fourth quarter. The three Februaries cover the
// leap year rules: 2100 is divisible by 100 but not by 400, so it has 28 days, while 2000 has 29.
test.each([
  [MONTHS, 2024, 1, '2024-02-01 00:00:00', '2024-02-29 23:59:59'],
  [MONTHS, 2100, 1, '2100-02-01 00:00:00', '2100-02-28 23:59:59'],
  [MONTHS, 2000, 1, '2000-02-01 00:00:00', '2000-02-29 23:59:59'],
  [QUARTERS, 2024, 3, '2024-10-01 00:00:00', '2024-12-31 23:59:59'],
  [YEAR, 2025, 0, '2025-01-01 00:00:00', '2025-12-31 23:59:59'],
])('kind %i in %i: period %i lasts from %s to %s', (kind, year, at, beginTime, endTime) => {
  expect(periodsOf(kind, year)[at]).toMatchObject({ beginTime, endTime })
})

test('changing the year of a span also changes the periods of its expense types', () => {
  const span = inYear(emptySpan(BY_TYPE), '2030')
  const item = { ...emptyItem(span), expenditureId: 7, budgetSumAmount: 1200 }
  // The item still carries the times of the current year here. `finished` replaces them with those
  // of 2030. The total of 1200 comes from the item, not from its periods, whose amounts are 0.
  const { budgetSumAmount, expensesDetailFormList: [stored] } = finished({ ...span, expensesDetailFormList: [item] })
  expect([budgetSumAmount, stored!.detailDimensionFormList[0]!.beginTime]).toEqual([1200, '2030-01-01 00:00:00'])
})

/** A budget in the format of the server. */
const stored = (excessSubmit?: boolean) => ({
  id: 1, budgetType: 1, budgetExpensesList: [{
    id: 2, budgetType: CUSTOM, expensesType: BY_TOTAL, budgetYearBegin: '2026-05-01 00:00:00',
    budgetYearEnd: '2026-06-15 23:59:59', budgetSumAmount: 300, excessSubmit,
    expensesDetailFormList: [{
      id: 3, excessSubmit: '1', sumAmount: 300,
      detailDimensionList: [{ index: 1, amount: 300, beginTime: '2026-05-01 00:00:00', endTime: '2026-06-15 23:59:59' }],
    }],
  }],
}) as unknown as Budget

test('saving a stored span keeps its item, its dates and whether it can be exceeded', () => {
  const [span] = takeBudget(stored()).budgetExpensesList
  // The span has no `excessSubmit` of its own, so the "1" of its item decides.
  expect(span).toMatchObject({ excessSubmit: true, expensesDetailFormList: [{ excessSubmit: '1' }] })
  // An explicit `false` on the span wins over the item's "1", since `??` skips only null and
  // undefined.
  expect(takeBudget(stored(false)).budgetExpensesList[0]!.excessSubmit).toBe(false)
  expect(finished(span!)).toEqual(span)
  expect(dividedBy(span!, CUSTOM)).toEqual(span)
  // The new division clears the amounts, but the item survives with id 3, so saving refers to the
  // stored item.
  const [item] = finished(dividedBy(span!, MONTHS)).expensesDetailFormList
  expect(item).toMatchObject({ id: 3, budgetSumAmount: 0, detailDimensionFormList: { length: 12 } })
})

/**
 * The cast is enough because `faultOf` reads only these three fields of a span.
 */
const days = (begin: string, end: string, budgetSumAmount = 10) =>
  ({ budgetYearBegin: begin, budgetYearEnd: end, budgetSumAmount }) as SpanForm

// The first case shows that times are ignored when days are compared. In the second, no two spans
// are equal, but a begin day and an end day each occur twice.
test.each([
  ['年份不得重复', [days('2025-01-01 00:00:00', '2025-12-31 23:59:59'), days('2025-01-01', '2025-12-31')]],
  ['年份不得重复', [days('2025-01-01', '2025-02-01'), days('2025-01-01', '2025-03-01'), days('2025-02-01', '2025-03-01')]],
  ['总额不能小于等于零', [days('2025-01-01', '2025-12-31', 0)]],
  ['至少添加一个预算时间段', []],
  ['', [days('2025-01-01', '2025-02-01'), days('2025-01-01', '2025-03-01')]],
])('a budget is checked before saving: %s', (fault, budgetExpensesList) => {
  expect(faultOf({ budgetType: '1', budgetExpensesList }, false) ?? '').toContain(fault)
  // No case has a project, and that is checked first, so its message hides the other errors.
  expect(faultOf({ budgetType: '1', budgetExpensesList }, true)).toBe('请选择项目！')
})

test('the larger bar takes half of the row, and small ones keep a visible minimum width', () => {
  // With 100 and 40, the widths are 50 and 40 / 100 * 50 = 20. An amount of 0 beside 100 is raised
  // to 2.
  expect([[100, 40], [0, 100], [0, 0]].map(barWidths)).toEqual([[50, 20], [2, 50], undefined])
  const own = { budgetYearBegin: '2026-05-01', budgetYearEnd: '2026-06-15 23:59:59' }
  expect([periodLabels(QUARTERS, 2, own), periodLabels(CUSTOM, 1, own)]).toEqual([['1季度', '2季度'], ['2026-05-01~2026-06-15']])
})
