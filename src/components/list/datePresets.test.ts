/*
 * Checks the request fields of presetRange on fixed dates, several of them at the edge of a week,
 * month or year.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { presetRange } from './datePresets'

afterEach(() => void vi.useRealTimers())

// 2022-07-10 is a Sunday, so its week began (0 + 6) % 7 = 6 days earlier. A month before 31 March
// is clamped to 28 February.
test.each([
  ['2022-07-10', '3', '2022-07-04 00:00:00', '2022-07-10 23:59:59'],
  ['2022-07-11', '3', '2022-07-11 00:00:00', '2022-07-17 23:59:59'],
  ['2022-03-31', '5', '2022-02-01 00:00:00', '2022-02-28 23:59:59'],
  ['2022-01-01', '2', '2021-12-31 00:00:00', '2021-12-31 23:59:59'],
  ['2022-07-10', '7', '1900-01-01 00:00:00', '2022-07-10 23:59:59'],
  ['2022-07-10', '', '', ''],
  ['2022-07-10', '4', '2022-07-01 00:00:00', '2022-07-31 23:59:59'],
  ['2022-07-10', '4', '2022-07-01 00:00:00', '2022-07-10 23:59:59', true],
])('on %s, preset "%s" runs from %s to %s', (today, preset, from, to, toDate = false) => {
  vi.useFakeTimers({ now: new Date(`${today}T15:30:00`) })
  expect(presetRange(preset, toDate)).toEqual([from, to])
})
