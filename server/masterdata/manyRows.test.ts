import { expect, test, vi } from 'vitest'

test('a busy company has so many partners and products', async () => {
  vi.stubEnv('DEMO_ROWS', '700')
  const { signIn } = await import('../testing')
  const { partners, products } = await import('./index')
  const { companyOf } = await import('../core/people')
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  expect([partners, products].map((rows) => rows.of(company).length >= 700)).toEqual([true, true])
})
