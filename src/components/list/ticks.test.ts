import { expect, test } from 'vitest'
import { useTicks } from './ticks'

test('what is read anew changes the ticked rows, and takes away those that have gone, but none that it does not concern', () => {
  const ticks = useTicks<{ id: number; open: number }>('id')
  for (const id of [1, 2, 3]) ticks.toggle({ id, open: 5 })
  // The first one was ticked in another search.
  ticks.renew!([{ id: 2, open: 5 }, { id: 3, open: 5 }], [{ id: 3, open: 4 }])
  expect(ticks.rows).toEqual([{ id: 1, open: 5 }, { id: 3, open: 4 }])
})
