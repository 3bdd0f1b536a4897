import { expect, test } from 'vitest'
import { companies } from '../core/people'
import { partners, products } from './index'
import { fillUpTo } from './manyRows'

test('a busy company has so many partners and products', () => {
  const [company] = companies
  fillUpTo(700, company)
  expect([partners, products].map((rows) => rows.of(company).length)).toEqual([700, 700])
})
