/*
 * Checks that a text field's limit makes room for a stored text that is already too long, and that
 * some notes have no limit.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import FormInput from './FormInput.vue'
import FormNote from './FormNote.vue'

test.each([
  [FormInput, 14, { label: '事由', maxlength: 14 }],
  [FormNote, 140, { placeholder: '备注' }],
])('a stored text that exceeds the maximum length is not cut off', async (field, limit, given) => {
  const stored = '长'.repeat(limit + 3)
  const { host, props } = await mount(field, { modelValue: stored, ...given })
  const box = host.querySelector<HTMLInputElement>('input, textarea')!
  async function type(text: string) {
    box.value = text
    box.dispatchEvent(new Event('input'))
    await nextTick()
    return String(props.modelValue)
  }
  expect(props.modelValue).toBe(stored)
  // Two characters less and one more leave limit + 2: above the limit, but shorter than the stored
  // text, so all are kept.
  expect(await type(`${stored.slice(2)}短`)).toHaveLength(limit + 2)
  // Two additional characters would give limit + 5, which is cut to the stored length.
  expect(await type(`${stored}更长`)).toHaveLength(limit + 3)
})

test.each([{ label: '备注' }, { long: true }])('a note with %j has no length limit', async (given) => {
  const { host } = await mount(FormNote, given)
  // The DOM reports -1 if there is no `maxlength` attribute.
  expect(host.querySelector('textarea')!.maxLength).toBe(-1)
})
