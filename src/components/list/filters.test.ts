/*
 * Runs a real FilterPanel with amount, picker and date controls inside it, and checks the request
 * fields that it passes on. The controls are operated as a user would, by button text and typed
 * input. Values take effect with 确定, provided that they are valid, while closing the panel in
 * another way restores those applied last.
 */
import { expect, test, vi } from 'vitest'
import dayjs from 'dayjs'
import { h, nextTick } from 'vue'
import { toast } from '@/shell/notice'
import { mount } from '@/shell/testing'
import AmountRangeFilter from './AmountRangeFilter.vue'
import DatePresetFilter from './DatePresetFilter.vue'
import FilterPanel from './FilterPanel.vue'
import PickFilter from './PickFilter.vue'

vi.mock('@/shell/notice', () => ({ toast: vi.fn() }))

const lin = { name: '林子墨', keys: { suserId: 3 } }

/**
 * `ends` adds settings to the amount filter, `more` adds controls after the two standard ones, and
 * `keeps` goes to the picker. The panel is already open when this returns.
 */
async function openPanel(ends = {}, more: () => unknown[] = () => [], keeps = false) {
  const ready = vi.fn()
  const apply = vi.fn()
  const pick = vi.fn(async () => lin as typeof lin | undefined)
  const { host, widget } = await mount<{ toggle(): void; close(): void }>(
    FilterPanel,
    { onReady: ready, onApply: apply },
    () => [
      h(AmountRangeFilter, { label: '金额', from: 'samount', to: 'eamount', ...ends }),
      h(PickFilter, { label: '销售员', none: { suserId: '' }, pick, keeps }),
      ...more(),
    ],
  )
  const tap = async (text: string) => {
    // The whole trimmed text must match, and the first such button in document order is clicked.
    const button = [...host.querySelectorAll('button')].find((one) => one.textContent?.trim() === text)
    button!.click()
    await nextTick()
    await nextTick()
  }
  const type = async (...amounts: string[]) => {
    // The boxes are filled in document order, so the first amount is the lower limit. Pass one
    // amount for each box.
    for (const [index, box] of host.querySelectorAll('input').entries()) {
      box.value = amounts[index]!
      box.dispatchEvent(new Event('input'))
      await nextTick()
    }
  }
  widget.toggle()
  await nextTick()
  return { host, widget, ready, apply, pick, tap, type }
}

test('确定 applies all filters at once; closing the panel in another way restores them', async () => {
  const { host, widget, ready, apply, tap, type } = await openPanel()
  // The initial fields are delivered through `onReady`, before anything is applied.
  expect(ready).toHaveBeenCalledWith({ samount: '', eamount: '', suserId: '' })
  await tap('指定')
  await type('100', '2000')
  await tap('请选择')
  await tap('确定')
  expect(apply).toHaveBeenLastCalledWith({ samount: 100, eamount: 2000, suserId: 3 })

  widget.toggle()
  // 重置 changes just the controls. Without 确定, closing brings back the name and both amounts, and
  // nothing is applied again.
  await tap('重置')
  expect(host.textContent).not.toContain(lin.name)
  widget.close()
  await nextTick()
  expect(host.textContent).toContain(lin.name)
  expect([...host.querySelectorAll('input')].map(({ value }) => value)).toEqual(['100', '2000'])
  expect(apply).toHaveBeenCalledTimes(1)
})

test.each([
  [false, ''], [true, 3],
])('cancelling a picker clears its filter, unless `keeps` is set (%s)', async (keeps, sent) => {
  const { apply, pick, tap } = await openPanel({}, undefined, keeps)
  await tap('请选择')
  // The first choice succeeded. This one resolves to undefined, as after a cancelled picker, and
  // the button is now found by the chosen name.
  pick.mockResolvedValueOnce(undefined)
  await tap(lin.name)
  await tap('确定')
  expect(apply).toHaveBeenLastCalledWith({ samount: '', eamount: '', suserId: sent })
})

// With whole days, the custom range starts one month ago, or yesterday if 昨天 was tapped before.
// Otherwise its start is empty.
test.each([
  [true, [], dayjs().subtract(1, 'month')],
  [true, ['昨天'], dayjs().subtract(1, 'day')],
  [false, [], undefined],
])('a custom range (whole days: %s) is initially that of the previous preset: %j', async (days, presets, from) => {
  const { apply, tap } = await openPanel({}, () => [h(DatePresetFilter, { label: '日期', from: 'from', to: 'to', days })])
  for (const preset of [...presets, '自定义时间']) await tap(preset)
  // The first button closes the custom range, the second one the panel.
  await tap('确定')
  await tap('确定')
  expect(apply).toHaveBeenCalledWith(expect.objectContaining({ from: from ? from.format('YYYY-MM-DD 00:00:00') : '' }))
})

// An empty limit is sent as 0 by default. With `blank`, a 0 is sent as that value unless `zero` is
// set. A lower limit without an upper one passes with `openEnd`, but 10 to 9 is still refused.
test.each([
  [{}, ['100', ''], undefined],
  [{}, ['10', '9'], undefined],
  [{}, ['9', '10'], [9, 10]],
  [{}, ['', '10'], [0, 10]],
  [{}, ['', ''], [0, 0]],
  [{ blank: '' }, ['100', ''], undefined],
  [{ blank: '' }, ['0', '10'], ['', 10]],
  [{ blank: '', openEnd: true }, ['100', ''], [100, '']],
  [{ blank: '', openEnd: true }, ['10', '9'], undefined],
  [{ blank: '', zero: true }, ['0', '0'], [0, 0]],
])('an amount filter with the settings %j and the limits %j sends %j', async (ends, amounts, sent) => {
  // The mocked toast is shared by all cases, so a call from an earlier one would satisfy the check
  // at the end.
  vi.mocked(toast).mockClear()
  const { apply, tap, type } = await openPanel(ends)
  await tap('指定')
  await type(...amounts)
  await tap('确定')
  if (sent) expect(apply).toHaveBeenCalledWith({ samount: sent[0], eamount: sent[1], suserId: '' })
  else {
    expect(apply).not.toHaveBeenCalled()
    expect(toast).toHaveBeenCalledWith('结算金额应大于开始金额')
  }
})
