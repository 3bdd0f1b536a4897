/*
 * Checks a checkbox group whose values are records: the boxes change the list, and a list set by
 * the parent changes the boxes.
 */
import { expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { mount } from '@/shell/testing'
import VCheckbox from './VCheckbox.vue'
import VCheckboxGroup from './VCheckboxGroup.vue'

const rows = [{ id: 1, tags: ['a'] }, { id: 2, tags: [] }, { id: 3, tags: [] }]

test('the list keeps the order of ticking, knows equal records, and leads the boxes', async () => {
  const onChange = vi.fn()
  // The initial value is a separate object equal to the first row, so its box is ticked only if
  // records are compared by content.
  const { host, props } = await mount(VCheckboxGroup, { modelValue: [{ id: 1, tags: ['a'] }], onChange }, () =>
    rows.map((val) => h(VCheckbox, { val, disabled: val.id === 3 })),
  )
  const boxes = [...host.querySelectorAll('input')]
  const ticks = () => boxes.map(({ checked }) => checked)
  const tap = async (index: number) => {
    boxes[index]!.click()
    await nextTick()
  }
  expect(ticks()).toEqual([true, false, false])

  await tap(1)
  await tap(0)
  // The third box is disabled, so this click must not add its row.
  await tap(2)
  expect(props.modelValue).toEqual([rows[1]])
  // Ticked again, the first row goes to the end of the list.
  await tap(0)
  expect(props.modelValue).toEqual([rows[1], rows[0]])
  expect(onChange).toHaveBeenLastCalledWith([rows[1], rows[0]])

  props.modelValue = []
  await nextTick()
  expect(ticks()).toEqual([false, false, false])
})
