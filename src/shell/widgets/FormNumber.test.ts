/*
 * Drives a number field through focus, typing and blur, and compares the model after each input
 * with the model and the displayed text after the blur. `edit` mounts a new field for each call,
 * so the cases share no state.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import FormNumber from './FormNumber.vue'

async function edit(given: Record<string, unknown>, ...typed: string[]) {
  const { host, props } = await mount(FormNumber, given)
  const box = host.querySelector('input')!
  const values: unknown[] = []
  box.dispatchEvent(new Event('focus'))
  await nextTick()
  for (const text of typed) {
    box.value = text
    box.dispatchEvent(new Event('input'))
    await nextTick()
    // Recorded before the blur, so 150 with a maximum of 100 still appears here, while `left` is
    // 100.
    values.push(props.modelValue)
  }
  box.dispatchEvent(new Event('blur'))
  await nextTick()
  return { values, left: props.modelValue, shown: host.querySelector('.text')!.textContent }
}

test('numbers are emitted as typed, and limited to the valid range on blur', async () => {
  expect(await edit({ max: 100 }, '150')).toEqual({ values: [150], left: 100, shown: '100.00' })
  // If the limits contradict each other, the minimum wins: 5 ends as 1, not as 0.
  expect(await edit({ min: 1, max: 0 }, '5')).toMatchObject({ left: 1 })
  expect(await edit({ modelValue: 8 }, '1.0', '1.05')).toMatchObject({ values: [1, 1.05], left: 1.05 })
})

test('on blur, amounts are rounded to cents; other numbers keep their decimals', async () => {
  // In binary, 1.005 * 100 is slightly less than 100.5, so a plain `Math.round` would give 1.00
  // here.
  expect(await edit({}, '1.005')).toMatchObject({ left: 1.01, shown: '1.01' })
  expect(await edit({ format: false }, '1.005')).toMatchObject({ left: 1.005 })
  // Nothing is typed, so focus and blur alone must not round the stored value.
  expect(await edit({ modelValue: 1.005 })).toMatchObject({ left: 1.005 })
})

test('clearing a field gives 0, unless it is optional; an untouched field stays empty', async () => {
  expect(await edit({ modelValue: 8 }, '')).toEqual({ values: [0], left: 0, shown: '0.00' })
  expect(await edit({ modelValue: 8, optional: true }, '')).toMatchObject({ values: [''], left: '' })
  expect(await edit({ modelValue: '' })).toEqual({ values: [], left: '', shown: '0.00' })
})

test('focusing a field selects its number', async () => {
  const { host } = await mount(FormNumber, { modelValue: 1 })
  document.body.append(host)
  const box = host.querySelector('input')!
  const select = vi.spyOn(box, 'select')
  box.focus()
  await nextTick()
  await nextTick()
  expect([box.value, select.mock.calls.length]).toEqual(['1', 1])
})
