/*
 * Checks which field types select their text on focus, by mounting the widget and spying on its
 * box.
 */
import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import FormInput from './FormInput.vue'

test.each([
  ['number', true], ['digit', true], ['tel', false], [undefined, false],
])('focusing a field of type %s selects its text: %s', async (type, selected) => {
  const { host } = await mount(FormInput, { label: '用时', modelValue: 0, type, inputmode: type ? undefined : 'numeric' })
  document.body.append(host)
  const box = host.querySelector<HTMLInputElement>('input, textarea')!
  const select = vi.spyOn(box, 'select')
  box.focus()
  // This timer is queued after the focus, so a selection deferred by `setTimeout` has run by then.
  await new Promise((done) => setTimeout(done))
  expect(select.mock.calls.length > 0).toBe(selected)
})
