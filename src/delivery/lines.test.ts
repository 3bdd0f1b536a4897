/*
 * Checks the arithmetic that turns a stored or proposed line into editable figures and back into
 * the record to send. A line comes from `lineOf` or `proposed`, may be changed by `retype` or
 * `divide`, each followed by `follow`, and goes through `recordOf` where the sent record matters.
 * The last test covers the separate functions that split a monthly service.
 */
import { beforeEach, expect, test } from 'vitest'
import { divide, retype, type Figure } from '@/kits/goods/lines'
import { tab } from '@/shell/storage'
import { proposed } from './form'
import { follow, lineOf, recordOf } from './lines'
import { byAmount, byQuantity } from './month'
import type { DeliveryLine } from './records'

beforeEach(() => tab.set('stock', '0'))

/**
 * The figures are the line's own quantity and amount, then the quantity and amount still open
 * after it.
 */
const record = (recordUnit: number, recordAmount: number, left: number, leftAmount: number, more = {}): DeliveryLine => ({
  detailId: 7, serviceId: 8, serviceNo: 'A', serviceName: '甲', specification: '', serviceUnit: '台', openAttri: 0,
  recordUnit, recordAmount, recordUndeliverUnit: left, recordUndeliverAmount: leftAmount, ...more,
})
const stored = { recordId: 9 }
const fresh = record(0, 0, 10, 1000)
const saved = record(5, 500, 3, 300, stored)
/**
 * Stored returns have negative figures. Reducing this one from 3 to 2 moves the remainder from -7
 * to -8, so both still add up to 10.
 */
const returned = record(-3, -30, -7, -70, stored)

// Each case has the given record, whether it is a return, the figures typed in turn, and the four
// figures expected in the request. For 3 pieces at 100, typing 2 and then 3 must end at exactly
// 100, not at 99.99 from a rounded price of 33.33. In `saved`, typing 6 gives 5, the stored
// quantity, even though 3 more are open.
test.each<[string, DeliveryLine, boolean, [Figure, number][], number[]]>([
  ['a new line proposes the full open quantity', fresh, false, [], [10, 1000, 0, 0]],
  ['the amount follows the quantity', fresh, false, [['quantity', 4]], [4, 400, 6, 600]],
  ['the quantity follows the amount', fresh, false, [['amount', 250]], [2.5, 250, 7.5, 750]],
  ['the amount is limited to the open amount', fresh, false, [['amount', 1200]], [10, 1000, 0, 0]],
  ['the last piece has the rounding difference', record(0, 0, 3, 100), false, [['quantity', 2], ['quantity', 3]], [3, 100, 0, 0]],
  ['a stored line is unchanged', saved, false, [], [5, 500, 3, 300]],
  ['a line can be raised to its stored quantity only', saved, false, [['quantity', 4], ['quantity', 6]], [5, 500, 3, 300]],
  ['a stored line may exceed the open quantity', record(5, 500, -2, -200, stored), false, [], [5, 500, -2, -200]],
  ['the figures of a return are sent as negative numbers', record(0, 0, 10, 100), true, [['quantity', 3]], [-3, -30, 7, 70]],
  ['a stored return is unchanged', returned, true, [], [-3, -30, -7, -70]],
  ['the remainder of a stored return may be positive', record(-3, -30, 7, 70, stored), true, [], [-3, -30, 7, 70]],
  ['a stored return can be reduced', returned, true, [['quantity', 2]], [-2, -20, -8, -80]],
])('%s', (_, given, returns, typed, [quantity, amount, left, leftAmount]) => {
  const line = lineOf(given, returns)
  for (const [figure, value] of typed) {
    retype(line, figure, value, { amountTyped: true })
    follow(line)
  }
  expect(recordOf(line, returns, true)).toMatchObject({
    recordUnit: quantity, recordAmount: amount, recordUndeliverUnit: left, recordUndeliverAmount: leftAmount,
  })
})

test('a return has new lines, without the stored figures of the delivery', () => {
  // Of the 10 delivered, only the open 4 are proposed, and they are sent as -4 with nothing left.
  const [line] = proposed([record(10, 1000, 4, 400, stored)], true)
  const sent = recordOf(line!, true, true)
  expect(sent).toMatchObject({ recordUnit: -4, recordAmount: -400, recordUndeliverUnit: 0 })
  expect(sent).not.toHaveProperty('recordId')
})

test('users who may not see amounts send back those that the server has returned', () => {
  // Hidden amounts arrive as null and must go back as null, not as 0.
  const hidden = { ...saved, recordAmount: null, recordUndeliverAmount: null }
  expect(recordOf(lineOf(saved, false), false, false)).toMatchObject({ recordAmount: 500, recordUndeliverAmount: 300 })
  expect(recordOf(lineOf(hidden, false), false, false)).toMatchObject({ recordAmount: null, recordUndeliverAmount: null })
})

test('the quantity of a product with attributes is the sum of its lots', () => {
  // Without lots the quantity starts at 0, whereas the same line without attributes would propose
  // 10.
  const line = lineOf({ ...fresh, openAttri: 1 }, false)
  const lot = (quantity: number) => ({ quantity, list: [], code: '', attriBuild: '' })
  expect(line).toMatchObject({ quantity: 0, left: 10 })
  // Pairs lot quantities with the expected quantity, amount and remainder. Lots of 6 and 5 exceed
  // the open 10: the quantity becomes 11 and the remainder -1, but the amount stops at 1000.
  for (const [lots, figures] of [[[3, 4], [7, 700, 3]], [[], [0, 0, 10]], [[6, 5], [11, 1000, -1]]]) {
    divide(line, lots!.map(lot), { amountTyped: true })
    follow(line)
    expect([line.quantity, line.amount, line.left]).toEqual(figures)
  }
})

test('a month reports a part of the service, by quantity or by amount', () => {
  const whole = { quantity: 3, amount: 100 }
  // Relies on the order of the fields in the result: quantity, amount, then what is left of each.
  const figures = (of: ReturnType<typeof byQuantity>) => Object.values(of)
  expect(figures(byQuantity(whole, 2))).toEqual([2, 66.67, 1, 33.33])
  expect(figures(byQuantity(whole, 5))).toEqual([3, 100, 0, 0])
  // 33.33 of 100 is 0.9999 of 3 units, which is rounded to 1.
  expect(figures(byAmount(whole, 33.33))).toEqual([1, 33.33, 2, 66.67])
  // Reporting the whole quantity reports the whole amount.
  expect(figures(byAmount({ quantity: 0.25, amount: 1625 }, 1624))).toEqual([0.25, 1625, 0, 0])
  expect(figures(byAmount(whole, -1))).toEqual([0, 0, 3, 100])
  // With no quantity to divide by, the whole amount counts as reported.
  expect(figures(byQuantity({ quantity: 0, amount: 5 }, 1))).toEqual([0, 5, 0, 0])
})
