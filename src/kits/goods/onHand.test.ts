/*
 * Mounts the line editor with reactive lines and checks that stock figures reach them or are
 * cleared. The loading is asynchronous, so the tests poll the line after mounting.
 */
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { mount } from '@/shell/testing'
import GoodsLines from './GoodsLines.vue'
import { onBothSides } from './onHand'

// Ids may be numbers or strings on either side. `onBothSides` converts its map keys with `Number`,
// so '7' from the server is stored under 7.
test.each([[7, '7'], ['7', 7]])('the stock of a line with product id %j is found under %j', async (ours, theirs) => {
  const data = [{ serviceId: theirs, inStock: 3, outStock: 5 }]
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, message: '', data })))
  const line = reactive({ serviceId: ours, serviceName: '气缸', quantity: 1, outStock: undefined })
  const read = (ids: number[]) => onBothSides(ids, { inWh: 1, outWh: 2 })
  const stock = { on: 1, fields: ['inStock', 'outStock'], onOpen: true, read }
  await mount(GoodsLines, { modelValue: [line], settings: { title: '明细', quantity: '数量', stock } })
  await expect.poll(() => line.outStock).toBe(5)
})

test('the stock figures are cleared if those of another warehouse cannot be loaded', async () => {
  const line = reactive<{ serviceId: number; serviceName: string; quantity: number; outStock?: number }>(
    { serviceId: 7, serviceName: '气缸', quantity: 1, outStock: 5 },
  )
  // `stock` is reactive so that the later change of `on` reaches the component; `read` resolves to
  // undefined, which means failure.
  const stock = reactive({ on: 1, fields: ['outStock'], read: async () => undefined })
  await mount(GoodsLines, { modelValue: [line], settings: { title: '明细', quantity: '数量', stock } })
  stock.on = 2
  await expect.poll(() => line.outStock).toBeUndefined()
})
