/*
 * Checks that a company filled up to 700 rows has exactly 700 partners and 700 products
 * afterwards.
 */
import { expect, test } from 'vitest'
import { companies } from '../core/people'
import { partners, products } from './index'
import { fillUpTo } from './manyRows'

test('partners and products are filled up to the given number', () => {
  const [company] = companies
  fillUpTo(700, company)
  expect([partners, products].map((rows) => rows.of(company).length)).toEqual([700, 700])
})
