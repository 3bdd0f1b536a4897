/*
 * Checks which of the company's tax rates reach the documents, with which values, and which texts
 * are accepted as a rate.
 */
import { expect, test } from 'vitest'
import { keepRates, rateFault, useRates } from './rates'

/**
 * By default the row is valid (status 0) and not the default rate, since a `defaultFlag` of 0
 * marks that.
 */
const rate = (codeKey: string, status = 0, defaultFlag = 1) => ({
  id: 1, groupCode: 'tax_rate', description: '', codeKey, status, defaultFlag,
})

test('documents get the valid rates as exact fractions', () => {
  // 17% is dropped for its status and the last row for its missing text. "0" has no percent sign,
  // so cutting its last character leaves an empty text, which must still give 0.
  keepRates([rate('13%', 0, 0), rate('6.5%'), rate('17%', 1), rate('0'), rate('100%'), { ...rate(''), codeKey: undefined! }])
  expect(useRates().rateList).toEqual([
    { text: '13%', value: 0.13, default: true },
    { text: '6.5%', value: 0.065, default: false },
    { text: '0', value: 0, default: false },
    { text: '100%', value: 1, default: false },
  ])
})

test.for([
  ['0', ''], ['0%', ''], ['9.125%', ''], ['100%', ''],
  ['', '请填写税率'], ['  ', '请填写税率'],
  ['10', '税率格式出错！'], ['05%', '税率格式出错！'], ['100.0%', '税率格式出错！'], ['13 %', '税率格式出错！'], ['-3%', '税率格式出错！'],
])('the tax rate "%s" has the error "%s"', ([text, fault]) => {
  expect(rateFault(text!) ?? '').toBe(fault)
})
