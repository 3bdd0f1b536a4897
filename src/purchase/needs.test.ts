/*
 * Checks how needed products are merged and how a product is exchanged for its materials, with a
 * stubbed `fetch` that answers every request with the same rows.
 */
import { expect, test, vi } from 'vitest'
import { needsOf, replaced, type Need, type Part } from './needs'

const rows = [
  { serviceId: 1, detailId: 11, quantity: 10, inTransit: 3 },
  { serviceId: 2, detailId: 12, quantity: 4, inTransit: 12 },
  { serviceId: 1, detailId: 13, quantity: 5, inTransit: 3 },
]

async function needs() {
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: rows })))
  return (await needsOf(7)({})).data.list
}
const entered = (list: Need[]) => list.map(({ serviceId, inputQuantity }) => [serviceId, inputQuantity])

test('each product has one row, with the quantity that its available stock does not cover', async () => {
  // Product 1 needs 10 + 5 = 15, and its stock of 3 is counted once, which leaves 12. For product
  // 2, 4 - 12 is raised to 0. The merged row comes last.
  expect((await needs()).map(({ serviceId, setQuantity }) => [serviceId, setQuantity])).toEqual([[2, 0], [1, 12]])
})

test('materials replace their product and are added to existing rows of the same material', async () => {
  const [other, product] = (await needs()).map((row) => ({ ...row, inputQuantity: 4, ticked: true, relatedId: 5 }))
  const typed = { ...other, serviceId: 3, inputQuantity: 6 }
  const parts = [{ serviceId: 8, dosage: 0.5 }, { serviceId: 2, dosage: 2 }] as Part[]
  const list = replaced([other, product, typed], product, parts)
  // Material 8 needs 4 × 0.5 = 2. Material 2 adds 4 × 2 = 8 to the 4 already entered, which makes
  // 12.
  expect(entered(list)).toEqual([[3, 6], [8, 2], [2, 12]])
  // The added part has no `relatedId`, so the merged row takes it from the existing one.
  expect(list[2].relatedId).toBe(5)
})
