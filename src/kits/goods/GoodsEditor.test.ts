/*
 * Mounts the goods editor, types a quantity as a user would, and checks the text shown after the
 * field loses focus.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import GoodsEditor from './GoodsEditor.vue'
import type { GoodsSettings } from './settings'

const atLeastOne = true

// With atLeastOne, 0 and -3 become 1, but 0.5 stays, so only quantities that are not positive are
// raised. A maximum of 0.2 wins over the 1, and an empty field stays empty.
test.each<[typed: string, left: string, settings?: Partial<GoodsSettings>]>([
  ['0', '1', { atLeastOne }], ['-3', '1', { atLeastOne }], ['0.5', '0.5', { atLeastOne }], ['', '', { atLeastOne }],
  ['0', '0.2', { atLeastOne, most: () => 0.2 }], ['0', '0'],
])('a quantity typed as "%s" becomes "%s" when the field loses focus', async (typed, left, more) => {
  const line = { serviceId: 1, serviceName: '气缸', quantity: 5 }
  const { host } = await mount(GoodsEditor, { line, settings: { title: '明细', quantity: '数量', ...more } })
  const field = host.querySelector<HTMLInputElement>('input[aria-label="数量"]')!
  field.dispatchEvent(new Event('focus'))
  await nextTick()
  field.value = typed
  field.dispatchEvent(new Event('input'))
  await nextTick()
  field.dispatchEvent(new Event('blur'))
  await nextTick()
  expect(field.parentElement!.querySelector('.text')!.textContent).toBe(left || '请输入')
})
