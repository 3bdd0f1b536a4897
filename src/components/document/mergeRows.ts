export type Row = Record<string, unknown>

/** Of the rows of a list one at most has such a mark. The server spells it in several ways. */
const MARKS = ['defalut', 'defaultAccount', 'defalutAccount']
const isMarked = (row: Row) => MARKS.some((mark) => Number(row[mark]))

/** Gives a row its marks, or takes them from it. */
export const marked = <Marked extends object>(row: Marked, value: number): Marked =>
  ({ ...row, ...Object.fromEntries(MARKS.filter((mark) => mark in row).map((mark) => [mark, value])) })

const idsOf = (row: Row) => JSON.stringify(Object.entries(row).filter(([key, value]) => value && /id$/i.test(key)).sort())

const hasSameIds = (row: Row, other: Row) => idsOf(row) !== '[]' && idsOf(row) === idsOf(other)

/** Whether the second row says all that the first does, ids and marks aside. */
const isRepeated = (row: Row, other: Row) =>
  Object.keys(row).every((key) =>
    /id$/i.test(key) || MARKS.includes(key) || JSON.stringify(row[key] || '') === JSON.stringify(other[key] || ''))

/** Finds rows in a later list: by their ids or, where these are missing or were given anew, by what they say. */
function follow(rows: Row[], later: Row[]) {
  const found = new Map<Row, Row>()
  const added = new Set(later)
  const sames = [(row: Row, other: Row) => hasSameIds(row, other) && isRepeated(row, other), hasSameIds, isRepeated]
  for (const isSame of sames) {
    for (const row of rows) {
      const [one, another] = found.has(row) ? [] : [...added].filter((other) => isSame(row, other))
      if (!one || another) continue
      found.set(row, one)
      added.delete(one)
    }
  }
  return { found, added: [...added] }
}

/**
 * A list that two people have changed, both beginning with `then`. What either has taken out stays out, a row that the user has
 * changed is his, and all others are as they are stored `now`.
 */
export function mergeRows(mine: Row[], then: Row[], now: Row[]): Row[] {
  const own = follow(then, mine)
  const stored = follow(then, now)
  // Where the answer was lost, what the user has added may be stored all the same.
  const twice = follow(own.added, stored.added).found
  /** What the user has made of a stored row, if he has it still, and of what. */
  const versions = new Map<Row, { own?: Row; from: Row }>()
  stored.found.forEach((row, from) => versions.set(row, { own: own.found.get(from), from }))
  twice.forEach((row, added) => versions.set(row, { own: added, from: row }))

  const chosen = mine.find(isMarked)
  const former = then.find(isMarked)
  const chooses = chosen !== (former && own.found.get(former))

  const rows = now.flatMap((row) => {
    const version = versions.get(row)
    if (version && !version.own) return []
    const changed = version?.own && !isRepeated(version.own, version.from)
    return { row: changed ? version.own! : row, isDefault: chooses ? !!chosen && version?.own === chosen : isMarked(row) }
  })
  const added = own.added.filter((row) => !twice.has(row)).map((row) => ({ row, isDefault: row === chosen }))
  return [...rows, ...added].map(({ row, isDefault }) => (isMarked(row) === isDefault ? row : marked(row, isDefault ? 1 : 0)))
}
