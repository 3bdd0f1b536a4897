/*
 * Drives the wheel, month and date pickers through their popup sheets, as a user would.
 * `openPicker` mounts and opens a picker and returns helpers that read the columns, click an entry
 * or press a button. The sheets are looked up in the whole document, so the body is emptied before
 * each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import { topLayer } from '@/shell/visits'
import DatePicker from './DatePicker.vue'
import WheelPicker from './WheelPicker.vue'
import MonthPicker from './MonthPicker.vue'

const kinds = [{ text: '客户', value: 1 }, { text: '供应商', value: 3 }, { text: '客户供应商', value: 2 }]

/**
 * Waits for several render rounds, since a change in one column can lead to a change in the next.
 */
const settle = async () => {
  for (let turn = 0; turn < 5; turn++) await nextTick()
}

async function openPicker(component: object, given: object) {
  const picker = await mount<{ open(): void }>(component, { onConfirm: vi.fn(), ...given })
  picker.widget.open()
  await settle()
  // The sheet of an earlier picker can still be in the document, so the last one is taken.
  const sheet = [...document.querySelectorAll('.van-popup')].pop()!
  // Queried again on each call, since turning one wheel can change the others.
  const columns = () => [...sheet.querySelectorAll('.van-picker-column')]
  return {
    ...picker,
    sheet,
    offered: () => columns().map((column) => [...column.querySelectorAll('li')].map(({ textContent }) => textContent)),
    async turn(column: number, text: string) {
      // Compares the whole text, since 客户 is also the beginning of 客户供应商.
      const entry = [...columns()[column]!.querySelectorAll('li')].find(({ textContent }) => textContent === text)
      entry!.click()
      await settle()
    },
    async tap(button: 'confirm' | 'cancel') {
      sheet.querySelector<HTMLElement>(`.van-picker__${button}`)!.click()
      await settle()
    },
  }
}

beforeEach(() => void (document.body.innerHTML = ''))
afterEach(() => void vi.useRealTimers())

test('WheelPicker starts at the chosen item, even if the items load late, and emits only on 确定', async () => {
  const first = await openPicker(WheelPicker, { items: kinds, chosen: kinds[1] })
  await first.turn(0, '客户')
  await first.tap('cancel')
  expect(first.props.onConfirm).not.toHaveBeenCalled()
  // The cancelled turn to 客户 must be forgotten: confirming without a turn gives the chosen item
  // again.
  first.widget.open()
  await settle()
  await first.tap('confirm')
  expect(first.props.onConfirm).toHaveBeenCalledWith(kinds[1])

  const late = await openPicker(WheelPicker, { items: [] })
  Object.assign(late.props, { items: kinds, chosen: kinds[2] })
  await settle()
  await late.tap('confirm')
  expect(late.props.onConfirm).toHaveBeenCalledWith(kinds[2])
})

test('a sheet removes its layer when it closes and when its screen is unmounted', async () => {
  const { widget, tap, unmount } = await openPicker(WheelPicker, { items: kinds })
  expect(topLayer()).toBeDefined()
  await tap('cancel')
  expect(topLayer()).toBeUndefined()

  // Opened again so that the unmount happens while the sheet still has its layer.
  widget.open()
  await settle()
  unmount()
  expect(topLayer()).toBeUndefined()
})

test('MonthPicker offers this year up to the current month, and ten full years before', async () => {
  // Months count from 0, so this is July 2022, which gives seven months. Only `Date` is faked, so
  // real timers keep running.
  vi.useFakeTimers({ now: new Date(2022, 6, 20), toFake: ['Date'] })
  const { props, offered, turn, tap } = await openPicker(MonthPicker, {})
  const [years, months] = offered()
  expect(years).toHaveLength(11)
  expect([years![0], years![10]]).toEqual(['2022年', '2012年'])
  expect(months).toHaveLength(7)

  await turn(0, '2021年')
  expect(offered()[1]).toHaveLength(12)
  await turn(1, '03月')
  expect(props.modelValue).toBeUndefined()
  await tap('confirm')
  expect(props.modelValue).toEqual(new Date(2021, 2, 1))
})

test('DatePicker starts at its value and respects `max` and the length of the month', async () => {
  const { props, offered, turn, tap } = await openPicker(DatePicker, { modelValue: '2023-01-31', max: '2024-02-10' })
  // 31 January has no counterpart in February 2023, so the day moves to 28. The model keeps the
  // old date until the user confirms.
  await turn(1, '02月')
  expect(offered()[2]).toHaveLength(28)
  expect(props.modelValue).toBe('2023-01-31')
  await tap('confirm')
  expect(props.modelValue).toBe('2023-02-28')

  await turn(0, '2024年')
  // The maximum leaves two months of 2024 and ten days of February, so the 28th moves back to the
  // 10th.
  expect(offered().slice(1).map((column) => column.length)).toEqual([2, 10])
  await tap('confirm')
  expect(props.modelValue).toBe('2024-02-10')
})

test('DatePicker with a time includes the whole day of a `max` without a time', async () => {
  // If `max` meant midnight, 18:30 on the same day would be beyond it.
  const { props, tap } = await openPicker(DatePicker, { time: true, modelValue: '2024-05-01 18:30:00', max: '2024-05-01' })
  await tap('confirm')
  expect(props.modelValue).toBe('2024-05-01 18:30:00')
})
