import { expect, test } from 'vitest'
import { useShares } from './useShares'

interface Term {
  id: number
  open: number
}
const [a, b, c]: Term[] = [{ id: 1, open: 200 }, { id: 2, open: 500.1 }, { id: 3, open: 900 }]

function begin(amount: number, anew: boolean, ...ticked: Term[]) {
  const shares = useShares<Term>({ id: ({ id }) => id, amount: () => amount, open: ({ open }) => open, anew })
  ticked.forEach(shares.toggle)
  return shares
}

/** The ids in the order of ticking, each with its share. */
const told = (shares: ReturnType<typeof begin>) => shares.list.map(({ row, amount }) => [row.id, amount])

test.each<[string, number, Term[], number[][], number]>([
  ['the first ones are filled up', 300, [a, b], [[1, 200], [2, 100]], 0],
  ['the order counts', 300, [b, a], [[2, 300], [1, 0]], 0],
  ['what does not fit is left', 800, [a, b], [[1, 200], [2, 500.1]], 99.9],
  ['taking one away shares out anew', 300, [a, b, a], [[2, 300]], 0],
])('anew: %s', (_, amount, ticked, list, rest) => {
  const shares = begin(amount, true, ...ticked)
  expect([told(shares), shares.rest]).toEqual([list, rest])
})

test('kept: a share stays, the next row is offered the rest, and with nothing left none can be ticked', () => {
  const shares = begin(600, false, a, b, c)
  expect(told(shares)).toEqual([[1, 200], [2, 400]])
  expect([shares.locked(c), shares.locked(a)]).toEqual([true, false])
  shares.toggle(a)
  expect([told(shares), shares.of(a)]).toEqual([[[2, 400]], 0])
  shares.give(b, 650)
  shares.toggle(b)
  shares.toggle(c)
  expect(told(shares)).toEqual([[3, 600]])
})

test('rows that the user fills begin with nothing, also after being unticked', () => {
  const shares = useShares<Term>({ id: ({ id }) => id, open: ({ open }) => open, typed: () => true })
  shares.toggle(a)
  shares.give(a, 150)
  shares.toggle(b)
  expect([told(shares), shares.total]).toEqual([[[1, 150], [2, 0]], 150])
  shares.toggle(a)
  shares.toggle(a)
  expect(told(shares)).toEqual([[2, 0], [1, 0]])
})
