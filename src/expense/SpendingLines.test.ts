/*
 * Mounts the list with two stored lines and a new one, removes the stored ones in turn, and checks
 * on a stubbed `fetch` which removal sends a request.
 */
import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import { CLAIMING, PENDING } from '@/kits/spending/records'
import SpendingLines from './SpendingLines.vue'

test('removing a stored line deletes its record, unless the document has been submitted', async () => {
  // A response body can be read only once, so each call gets a new response.
  const fetch = vi.fn(async () => new Response('{"status":200}'))
  vi.stubGlobal('fetch', fetch)
  const lines = [{ recordId: 1, status: CLAIMING }, { recordId: 2, status: PENDING }, { typeName: '住宿费' }]
  const { host, props } = await mount(SpendingLines, { modelValue: lines, settings: {}, deletes: true })
  // Looks up the button on each click, since the next line is first after a removal.
  const remove = () => host.querySelector<HTMLElement>('.remove')!.click()
  remove()
  await expect.poll(() => props.modelValue).toHaveLength(2)
  expect(fetch).not.toHaveBeenCalled()
  remove()
  await expect.poll(() => props.modelValue).toHaveLength(1)
  expect(fetch).toHaveBeenCalledOnce()
})
