/*
 * Types raw text into the mounted field through input events and expects the cleaned number both
 * in the model and in the box itself.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { mount } from '@/shell/testing'
import MobileField from './MobileField.vue'

test('a mobile number loses spaces, dashes and the country code when it is pasted', async () => {
  const mobile = ref('')
  // Writing the value back into the props imitates `v-model`, so each new input starts from the
  // previous result.
  const { host, props } = await mount(MobileField, {
    modelValue: '',
    'onUpdate:modelValue': (value: string) => (mobile.value = props.modelValue = value),
  })
  const field = host.querySelector('input')!
  for (const [typed, taken] of [['138 0000 0001', '13800000001'], ['+86 138-0000-0002', '13800000002'], ['138 ', '138']]) {
    field.value = typed
    field.dispatchEvent(new Event('input'))
    await nextTick()
    expect([mobile.value, field.value]).toEqual([taken, taken])
  }
})
