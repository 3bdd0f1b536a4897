import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { mount } from '@/shell/testing'
import GoodsLines from './GoodsLines.vue'
import { onBothSides } from './onHand'

test.each([[7, '7'], ['7', 7]])('a line with the product %j finds the stock of %j', async (ours, theirs) => {
  const data = [{ serviceId: theirs, inStock: 3, outStock: 5 }]
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, message: '', data })))
  const line = reactive({ serviceId: ours, serviceName: '气缸', quantity: 1, outStock: undefined })
  const stock = { on: 1, atOnce: true, read: (ids: number[]) => onBothSides(ids, { inWh: 1, outWh: 2 }) }
  await mount(GoodsLines, { modelValue: [line], settings: { title: '明细', quantity: '数量', stock } })
  await expect.poll(() => line.outStock).toBe(5)
})
