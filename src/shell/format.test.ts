/*
 * Checks the formatters on rounding limits, missing values and texts that are not numbers.
 */
import { describe, expect, test } from 'vitest'
import {
  centsOf, dateFormat, moneyFormat, moneyFormatNice, period, periodStart, priceText, ratioFormat, sourceText,
} from './format'

// 1.005 is stored slightly below its written value, so `toFixed` rounds it down, unlike `centsOf`.
test.each([
  [4567.891, '4,567.89'],
  [-1234.5, '-1,234.50'],
  [0.125, '0.13'],
  [1.005, '1.00'],
  [999.999, '1,000.00'],
  [-0.001, '0.00'],
  ['', '0.00'],
  [null, '0.00'],
  ['null', '0.00'],
  ['未知', '0.00'],
])('amount %s is shown as %s', (value, text) => expect(moneyFormat(value)).toBe(text))

// The limit applies to the absolute value, so negative amounts are shortened too.
test.each([
  [9998.99, '9,998.99'],
  [9999, '1.00万'],
  [-25000, '-2.50万'],
  [1e8, '10,000.00万'],
])('large amount %s is shown as %s', (value, text) => expect(moneyFormatNice(value)).toBe(text))

test.each([
  [0.125, '12.50%'],
  ['0.3', '30.00%'],
  ['', ''],
  ['未知', '未知'],
])('ratio %s is shown as %s', (value, text) => expect(ratioFormat(value)).toBe(text))

// 4e-7 is written with an exponent, which `timesHundred` has to raise from -7 to -5.
test.each([
  [1.005, 1.01],
  [-1.005, -1.01],
  ['0.29', 0.29],
  [4e-7, 0],
])('%s is rounded to %s', (value, cents) => expect(centsOf(value)).toBe(cents))

describe('dates', () => {
  test('dates are formatted by pattern; missing ones are empty, other texts unchanged', () => {
    expect(dateFormat('2022-07-15 09:30:00')).toBe('2022-07-15')
    expect(dateFormat(undefined)).toBe('')
    expect(dateFormat('未知')).toBe('未知')
    expect(period('2022-07-15')).toBe('2022年07月')
    expect(periodStart('2022年07月')?.format('YYYY-MM-DD')).toBe('2022-07-01')
  })

  test('a source has a name only if its code is a number', () => {
    expect([1, 2, '1'].map(sourceText)).toEqual(['人工', '导入', '1'])
  })
})

// 123456789.12 has 9 digits before the point, which leaves 15 - 9 = 6 decimals; the trailing zeros
// are then cut to two decimals.
test('unit prices keep their decimals', () => {
  expect([1234.5, 0.00125, '', 123456789.12].map(priceText)).toEqual(['1,234.50', '0.00125', '0.00', '123,456,789.12'])
})
