/*
 * Checks that `onlyLatest` drops overtaken answers, with an effect scope in place of a screen.
 */
import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { onlyLatest } from './latest'

test('returns only the latest answer, and none after the screen has been left', async () => {
  const screen = effectScope()
  const latest = screen.run(onlyLatest)!
  expect(await Promise.all([latest(Promise.resolve(1)), latest(Promise.resolve(2))])).toEqual([undefined, 2])
  const late = latest(Promise.resolve(3))
  // Raises the request counter from 3 to 4, so the pending third answer no longer matches.
  screen.stop()
  expect(await late).toBeUndefined()
})
