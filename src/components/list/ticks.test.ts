import { expect, test } from 'vitest'
import { useTicks } from './ticks'

test('a reload updates the ticked rows and unticks missing ones, except those of other searches or pages', () => {
  const ticks = useTicks<{ id: number; open: number }>('id')
  for (const id of [1, 2, 3, 4]) ticks.toggle({ id, open: 5 })
  const previous = [2, 3, 4].map((id) => ({ id, open: 5 }))
  // Row 1 was ticked in another search, and row 4 may have moved to the next page.
  ticks.renew!(previous, [{ id: 3, open: 4 }], false)
  expect(ticks.rows).toEqual([{ id: 1, open: 5 }, { id: 3, open: 4 }, { id: 4, open: 5 }])
  ticks.renew!(previous, [{ id: 3, open: 4 }], true)
  expect(ticks.rows).toEqual([{ id: 1, open: 5 }, { id: 3, open: 4 }])
})
