/*
 * Checks what `openMove` loads for a new document, with `fetch` replaced by a stub that `serve`
 * sets up before each call.
 */
import { expect, test, vi } from 'vitest'
import { openMove } from './materials'

const taken = [{ serviceId: 3, quantity: 2 }, { serviceId: 3, quantity: 0.5 }]

/** Loading the order succeeds. All other requests get this status or, with 0, no response. */
function serve(status: number) {
  vi.stubGlobal('fetch', async (address: string) => {
    const ofOrder = address.includes('whManufactureAll/detail')
    if (!ofOrder && !status) throw new TypeError()
    const data = ofOrder ? { serviceId: 1, pickingList: taken } : undefined
    // The status that `openMove` checks is in the body; the HTTP status stays 200.
    return new Response(JSON.stringify({ status: ofOrder ? 200 : status, message: '该产品没有物料清单', data }))
  })
}

test.each([
  ['a product without a bill of materials opens an empty form', 999, { status: 200, data: { inventoryDetails: [] } }],
  ['a connection failure can be retried', 0, { status: 0, data: undefined }],
])('%s', async (_title, status, opened) => {
  serve(status)
  expect(await openMove('take', 7)).toMatchObject(opened)
})

test('the quantity that can be returned is the sum of all lines of a product', async () => {
  // Returning does not request the material still needed, so the failing requests leave the data
  // intact: 2 + 0.5 for product 3.
  serve(0)
  expect((await openMove('return', 7)).data).toMatchObject({ taken: { 3: 2.5 } })
})
