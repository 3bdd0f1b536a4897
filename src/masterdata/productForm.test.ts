/*
 * Checks that a product survives the way from record to form and back to the request, which
 * defaults a new product gets, and how fractions are shown.
 */
import { expect, test } from 'vitest'
import { bodyOf, emptyProduct, formOf, percent, wholeBodyOf } from './productForm'
import type { Product } from './records'

test('an update keeps fields that the form does not show', () => {
  const stored = {
    serviceId: 8, serviceNo: 'CP-1', serviceName: '输送带', docType: 0, stock: 40, taxRatio: 0.01, price: 3, cost: 2,
    serviceValuation: '按消耗', openAttri: 1, imgUrl: 'https://files.example/1.png',
  } as unknown as Product
  const form = formOf(stored)
  // The record has a picture but no `attaName`, so the fallback text appears.
  expect(form.picture?.attaName).toBe('点击展开')
  expect(wholeBodyOf(form)).toMatchObject({
    serviceId: 8, stock: 40, taxRatio: 0.01, docType: '', serviceValuation: '按消耗', openAttri: 1, imgUrl: stored.imgUrl,
  })
})

test('a new product needs only a name, and the other fields have defaults', () => {
  const form = { ...emptyProduct(), serviceName: '保温杯' }
  const body = { docType: '', stock: 29, taxRatio: 0, price: 0, cost: 0, status: 0, imgUrl: '' }
  expect(wholeBodyOf(form)).toMatchObject({ ...body, serviceValuation: '按租期' })
  expect(wholeBodyOf(form).typeId).toBeUndefined()
  // `bodyOf` leaves these fields out, and only `wholeBodyOf` adds them.
  expect(bodyOf(form)).not.toHaveProperty('serviceNo')
  expect(bodyOf(form)).not.toHaveProperty('serviceValuation')
})

test('a fraction is shown as its exact percentage', () => {
  // Plain multiplication would show errors here: `0.07 * 100` is 7.000000000000001 and `0.29 *
  // 100` is 28.999999999999996.
  expect([0.07, 0.29, 0.065, 0].map(percent)).toEqual(['7%', '29%', '6.5%', '0%'])
})
