import { expect, test, vi } from 'vitest'
import { openMove } from './materials'

const taken = [{ serviceId: 3, quantity: 2 }, { serviceId: 3, quantity: 0.5 }]

/** The order can be read. What it still needs, and the usual warehouse, are answered like this. */
function serve(status: number) {
  vi.stubGlobal('fetch', async (address: string) => {
    const ofOrder = address.includes('whManufactureAll/detail')
    if (!ofOrder && !status) throw new TypeError()
    const data = ofOrder ? { serviceId: 1, pickingList: taken } : undefined
    return new Response(JSON.stringify({ status: ofOrder ? 200 : status, message: '该产品没有物料清单', data }))
  })
}

test.each([
  ['a product without a bill is taken material for by hand', 999, { status: 200, data: { inventoryDetails: [] } }],
  ['without any answer its bill can be asked for again', 0, { status: 0, data: undefined }],
])('%s', async (_what, status, opened) => {
  serve(status)
  expect(await openMove('take', 7)).toMatchObject(opened)
})

test('as much comes back as was taken in all', async () => {
  serve(0)
  expect((await openMove('return', 7)).data).toMatchObject({ taken: { 3: 2.5 } })
})
