/*
 * Drives `useShares` without a component: rows are ticked in a given order, then the shares and
 * the rest are compared. It covers reallocation on every tick, shares that stay as they are, and
 * typed amounts. Ticking a row a second time unticks it.
 */
import { expect, test } from 'vitest'
import { useShares } from './useShares'

interface Term {
  id: number
  open: number
}
/**
 * The 500.1 makes the arithmetic decimal: 800 - 700.1 has to be exactly 99.9, which plain
 * floating-point subtraction does not give.
 */
const [a, b, c]: Term[] = [{ id: 1, open: 200 }, { id: 2, open: 500.1 }, { id: 3, open: 900 }]

function begin(amount: number, reallocate: boolean, ...ticked: Term[]) {
  const shares = useShares<Term>({ id: ({ id }) => id, amount: () => amount, open: ({ open }) => open, reallocate })
  ticked.forEach(shares.toggle)
  return shares
}

/** The ids in the order of ticking, each with its share. */
const sharesOf = (shares: ReturnType<typeof begin>) => shares.list.map(({ row, amount }) => [row.id, amount])

test.each<[string, number, Term[], number[][], number]>([
  ['fills up the first rows', 300, [a, b], [[1, 200], [2, 100]], 0],
  ['goes by the order of ticking', 300, [b, a], [[2, 300], [1, 0]], 0],
  ['leaves a rest if the rows have too little open', 800, [a, b], [[1, 200], [2, 500.1]], 99.9],
  ['gives the share of an unticked row to the others', 300, [a, b, a], [[2, 300]], 0],
])('reallocating on every tick %s', (_, amount, ticked, list, rest) => {
  const shares = begin(amount, true, ...ticked)
  expect([sharesOf(shares), shares.rest]).toEqual([list, rest])
})

test('without reallocation a row keeps its share, the next one gets the rest, and no row can be ticked once that is 0', () => {
  // Row a takes its 200 and b the remaining 400, so the tick on c is ignored.
  const shares = begin(600, false, a, b, c)
  expect(sharesOf(shares)).toEqual([[1, 200], [2, 400]])
  expect([shares.locked(c), shares.locked(a)]).toEqual([true, false])
  shares.toggle(a)
  expect([sharesOf(shares), shares.of(a)]).toEqual([[[2, 400]], 0])
  // 650 exceeds both the limit and the amount, and the rest becomes -50. Row b can still be
  // unticked, because only unticked rows are locked.
  shares.give(b, 650)
  shares.toggle(b)
  shares.toggle(c)
  expect(sharesOf(shares)).toEqual([[3, 600]])
})

test('rows with typed amounts start at 0, also when they are ticked again', () => {
  const shares = useShares<Term>({ id: ({ id }) => id, open: ({ open }) => open, typed: () => true })
  shares.toggle(a)
  shares.give(a, 150)
  shares.toggle(b)
  expect([sharesOf(shares), shares.total]).toEqual([[[1, 150], [2, 0]], 150])
  // Unticking deletes the entry with its 150, and ticking adds a new one behind b.
  shares.toggle(a)
  shares.toggle(a)
  expect(sharesOf(shares)).toEqual([[2, 0], [1, 0]])
})
