/*
 * Checks when the search bar emits a search, and with which keyword. `searchBar` returns the spy
 * with helpers that type and cancel, and fake timers let the tests stop just before and just after
 * the delay.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mount } from '@/shell/testing'
import SearchBar from './SearchBar.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function searchBar(props = {}) {
  const onSearch = vi.fn()
  const { host } = await mount(SearchBar, { ...props, onSearch })
  const box = host.querySelector('input')!
  return {
    onSearch,
    async type(text: string) {
      box.value = text
      box.dispatchEvent(new Event('input'))
      await nextTick()
    },
    async cancel() {
      // The cancel button is looked up only after the focus has been rendered.
      box.dispatchEvent(new Event('focus'))
      await nextTick()
      host.querySelector<HTMLElement>('.cancel')!.click()
      // Advancing by 0 ms runs what is already due, without reaching the delay of a pending
      // search.
      await vi.advanceTimersByTimeAsync(0)
    },
  }
}

test('typing is debounced: one search after the last keystroke', async () => {
  const { onSearch, type } = await searchBar()
  await type('合')
  // The second input restarts the wait: 999 ms after it there is still no search, although 1899 ms
  // have passed since the first.
  vi.advanceTimersByTime(900)
  await type('合同')
  vi.advanceTimersByTime(999)
  expect(onSearch).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(onSearch.mock.calls).toEqual([[{ keyword: '合同' }]])
})

test('取消 clears the keyword and searches at once, and only once', async () => {
  const { onSearch, type, cancel } = await searchBar()
  await type('合同')
  await cancel()
  // Going past the delay shows that the pending search for 合同 was dropped.
  vi.advanceTimersByTime(2000)
  expect(onSearch.mock.calls).toEqual([[{ keyword: '' }]])
})

test('取消 after clearing the field by hand keeps the pending search', async () => {
  const { onSearch, type, cancel } = await searchBar({ modelValue: '合同', interval: 10 })
  await type('')
  await cancel()
  expect(onSearch).not.toHaveBeenCalled()
  vi.advanceTimersByTime(10)
  expect(onSearch.mock.calls).toEqual([[{ keyword: '' }]])
})
