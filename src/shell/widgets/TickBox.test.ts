/*
 * Checks that the box shows the parent's value and not the browser's own tick, by clicking it
 * under a parent that can refuse the change.
 */
import { expect, test } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { mount } from '@/shell/testing'
import TickBox from './TickBox.vue'

test('a change that the parent rejects is not shown', async () => {
  const ticked = ref(false)
  const accepted = ref(false)
  const box = () => h(TickBox, { modelValue: ticked.value, onChange: (on: boolean) => (ticked.value = on && accepted.value) })
  const { host } = await mount({ render: box }, {})
  const input = host.querySelector('input')!
  // The third click unticks the box that the second one ticked, so `on` is false.
  for (const accepts of [false, true, false]) {
    accepted.value = accepts
    input.click()
    await nextTick()
    expect(input.checked).toBe(accepts)
  }
})
