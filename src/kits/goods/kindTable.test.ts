import { expect, test } from 'vitest'
import { stockKinds } from './kindTable'

test('each editor has an address of its own', () => {
  const editors = Object.values(stockKinds).flatMap(({ editor }) => editor || [])
  expect(editors).toEqual([...new Set(editors)])
})
