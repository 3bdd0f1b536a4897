/*
 * Checks how numeric codes, some given as text, lead to screens, status texts and history codes.
 */
import { expect, test } from 'vitest'
import { inboxStatus, inboxTarget, trailCode } from './docKinds'

// Code 22 has its own `inboxParams`, which replace `billReturn`; no kind has code 6.
test('inbox rows open documents with the parameters of the detail screen', () => {
  expect(inboxTarget(7, 5)).toEqual({ route: 'orderInfo', params: { id: 5, billReturn: true } })
  expect(inboxTarget(88, 5)).toEqual({ route: 'reverseDeliverEdit', params: { deliverId: 5, edit: 1, billReturn: true } })
  expect(inboxTarget('22', 5)).toEqual({ route: 'materialsListDetail', params: { id: 5, status: 2 } })
  expect(inboxTarget(6, 5)).toBeUndefined()
})

// Status -1 is a real key of kind 8, not a missing value.
test('unknown statuses are shown as 其他; kinds without statuses show none', () => {
  expect([inboxStatus(2, 9), inboxStatus(3, 8), inboxStatus(8, -1), inboxStatus(14, 1)]).toEqual(['其他', '已驳回', '待提交', ''])
})

test('the approval history of a stock document has the code of the document type', () => {
  expect([trailCode('stockIn', 2), trailCode('stockOut', '8'), trailCode('saleContract')]).toEqual([16, 37, 13])
})
