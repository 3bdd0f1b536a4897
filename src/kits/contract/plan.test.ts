/*
 * Checks the arithmetic of payment plans on terms built in memory, whose `ration` is a percentage
 * as in editors. Amounts are compared as numbers, since the code under test returns fixed strings.
 * The cases settle which term takes the rounding difference, how installment dates step, and how
 * terms convert for requests.
 */
import { expect, test } from 'vitest'
import { covered, installments, recalculate, shareOut, termFromWire, termOnWire } from './plan'
import type { SettlementCondition } from './records'

const term = (ration: number, amount: number | string = 0): SettlementCondition =>
  ({ termName: '', ration, amount, settlementDate: '2027-03-01', autoSettlement: 0 })
const amounts = (terms: SettlementCondition[] = []) => terms.map(({ amount }) => Number(amount))

test.each([
  ['the amounts of a plan of 100% add up to the total', 100.01, [50, 50], [50.01, 50]],
  ['the amounts of an incomplete plan match its percentages', 1000, [30, 33.33], [300, 333.3]],
  ['the amounts are 0 if the total is 0', 0, [100], [0]],
])('%s', (_title, total, shares, expected) => {
  expect(amounts(shareOut(total, shares.map((share) => term(share))))).toEqual(expected)
})

test('three thirds add up to 100%, whether the user types amounts or percentages', () => {
  // 333.34 is exactly what remains of 1000, so the term gets 100 - 66.66 = 33.34, not the rounded
  // 33.33.
  const typed = [term(33.33, '333.33'), term(33.33, '333.33'), term(0, 333.34)]
  recalculate(1000, typed, typed[2], 'amount')
  expect(typed[2].ration).toBe(33.34)
  expect(covered(typed)).toBe(100)

  typed[2] = term(33.34)
  recalculate(1000, typed, typed[2], 'ration')
  expect(typed[2].amount).toBe('333.34')
})

// Without the check for a positive total, the amount 0 would match the rest and the term would
// take the open 50%.
test('a term has no percentage while the contract amount is 0', () => {
  const typed = [term(50), term(0, 0)]
  recalculate(0, typed, typed[1], 'amount')
  expect(covered(typed)).toBe(50)
})

// With 160 installments each share rounds from 0.625 to 0.63, and 159 of them exceed 100, so the
// last would be negative.
test.each([
  ['1000 in 3', 1000, 3, [333.33, 333.33, 333.34], [33.33, 33.33, 33.34]],
  ['100 in 6', 100, 6, [16.67, 16.67, 16.67, 16.67, 16.67, 16.65], [16.67, 16.67, 16.67, 16.67, 16.67, 16.65]],
  ['none if there are too many for equal percentages', 1000, 160, [], []],
  ['none if there are too many for equal amounts', 1, 150, [], []],
])('installments: %s', (_title, total, count, money, shares) => {
  const plan = installments(total, { count, span: 2, start: '2027-01-01' }, 7)
  expect(amounts(plan)).toEqual(money)
  expect((plan ?? []).map(({ ration }) => ration)).toEqual(shares)
})

// Each date is counted from the start, not from the previous date; otherwise the 31st would stay
// on the 28th after February.
test.each([
  ['monthly from the 31st, also in shorter months', 2, '2027-01-31', ['2027-01-31', '2027-02-28', '2027-03-31', '2027-04-30']],
  ['quarterly, into the next year', 3, '2026-11-30', ['2026-11-30', '2027-02-28', '2027-05-30', '2027-08-30']],
  ['yearly from a leap day', 4, '2028-02-29', ['2028-02-29', '2029-02-28', '2030-02-28', '2031-02-28']],
  ['weekly', 1, '2026-12-28', ['2026-12-28', '2027-01-04', '2027-01-11', '2027-01-18']],
])('dates of installments: %s', (_title, span, start, dates) => {
  expect(installments(100, { count: 4, span, start }, 7)!.map(({ settlementDate }) => settlementDate)).toEqual(dates)
})

test('a term stays the same when it is loaded and sent again', () => {
  const wire = termOnWire({ ...term(33.33, '333.33'), autoSettlement: true })
  expect(wire).toMatchObject({ ration: '0.3333', autoSettlement: 1, settlementDate: '2027-03-01 00:00:00' })
  expect(termOnWire(termFromWire(wire))).toEqual(wire)
  // A loaded `note` fills `descInput` only where that is missing.
  expect(termOnWire(termFromWire({ ...wire, note: '验收后' }))).toMatchObject({ note: '验收后', descInput: '验收后' })
})
