import { expect, test } from 'vitest'
import { useTicks } from './ticks'

test('what is read anew changes the ticked rows, and takes away those that have gone, but none that it does not concern', () => {
  const ticks = useTicks<{ id: number; open: number }>('id')
  for (const id of [1, 2, 3, 4]) ticks.toggle({ id, open: 5 })
  const former = [2, 3, 4].map((id) => ({ id, open: 5 }))
  // The first one was ticked in another search, and the last one may stand on the next page now.
  ticks.renew!(former, [{ id: 3, open: 4 }], false)
  expect(ticks.rows).toEqual([{ id: 1, open: 5 }, { id: 3, open: 4 }, { id: 4, open: 5 }])
  ticks.renew!(former, [{ id: 3, open: 4 }], true)
  expect(ticks.rows).toEqual([{ id: 1, open: 5 }, { id: 3, open: 4 }])
})
