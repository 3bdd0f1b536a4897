import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import { CLAIMING, PENDING } from '@/kits/spending/records'
import SpendingLines from './SpendingLines.vue'

test('a stored line is deleted when it is taken out, but not one that its document has submitted', async () => {
  const asked = vi.fn(async () => new Response('{"status":200}'))
  vi.stubGlobal('fetch', asked)
  const lines = [{ recordId: 1, status: CLAIMING }, { recordId: 2, status: PENDING }, { typeName: '住宿费' }]
  const { host, props } = await mount(SpendingLines, { modelValue: lines, settings: {}, deletes: true })
  const remove = () => host.querySelector<HTMLElement>('.remove')!.click()
  remove()
  await expect.poll(() => props.modelValue).toHaveLength(2)
  expect(asked).not.toHaveBeenCalled()
  remove()
  await expect.poll(() => props.modelValue).toHaveLength(1)
  expect(asked).toHaveBeenCalledOnce()
})
