export type Row = Record<string, unknown>

/** Field names for "default row". The server uses several spellings. */
const DEFAULT_FIELDS = ['defalut', 'defaultAccount', 'defalutAccount']
const isDefaultRow = (row: Row) => DEFAULT_FIELDS.some((mark) => Number(row[mark]))

/** Marks a row as default with 1, or removes the mark with 0. */
export const marked = <Marked extends object>(row: Marked, value: number): Marked =>
  ({ ...row, ...Object.fromEntries(DEFAULT_FIELDS.filter((mark) => mark in row).map((mark) => [mark, value])) })

/** Ignores spaces and line breaks at the ends of texts, since the server may remove them. */
export const textOf = (value: unknown) =>
  JSON.stringify(value, (_key, part: unknown) => (typeof part === 'string' ? part.trim() : part))

const idsOf = (row: Row) => JSON.stringify(Object.entries(row).filter(([key, value]) => value && /id$/i.test(key)).sort())

const hasSameIds = (row: Row, other: Row) => idsOf(row) !== '[]' && idsOf(row) === idsOf(other)

const differ = (value: unknown, other: unknown) => textOf(value || '') !== textOf(other || '')

/** True if `other` has all values of `row`, apart from ids and default marks. */
const hasSameValues = (row: Row, other: Row) =>
  Object.keys(row).every((key) => /id$/i.test(key) || DEFAULT_FIELDS.includes(key) || !differ(row[key], other[key]))

/** The fields that the user has changed. Emptied fields may be missing in `own`, since drafts on the phone drop them. */
const changedFields = (own: Row, from: Row) =>
  Object.fromEntries(Object.keys({ ...from, ...own }).filter((key) => differ(own[key], from[key])).map((key) => [key, own[key]]))

/**
 * Finds rows in a later version of the list: by id or, if ids are missing or have changed, by values. Rows with several matches
 * stay unmatched.
 */
function matchRows(rows: Row[], later: Row[]) {
  const found = new Map<Row, Row>()
  const added = new Set(later)
  const sames = [(row: Row, other: Row) => hasSameIds(row, other) && hasSameValues(row, other), hasSameIds, hasSameValues]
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
 * Three-way merge of a list: `base` is the version that was loaded, `mine` the user's version and `stored` the current one on the
 * server. Rows that either side has removed stay removed. Fields that the user has changed win, and all others are taken from
 * `stored`.
 */
export function mergeRows(mine: Row[], base: Row[], stored: Row[]): Row[] {
  const myRows = matchRows(base, mine)
  const storedRows = matchRows(base, stored)
  // After a lost answer, rows that the user has added may be stored already.
  const alreadyStored = matchRows(myRows.added, storedRows.added).found
  /** For each stored row: the user's version, unless the user has removed the row, and the version to compare it with. */
  const versions = new Map<Row, { own?: Row; from: Row }>()
  storedRows.found.forEach((row, from) => versions.set(row, { own: myRows.found.get(from), from }))
  alreadyStored.forEach((row, added) => versions.set(row, { own: added, from: row }))

  const myDefault = mine.find(isDefaultRow)
  const previousDefault = base.find(isDefaultRow)
  const changesDefault = myDefault !== (previousDefault && myRows.found.get(previousDefault))

  const rows = stored.flatMap((row) => {
    const version = versions.get(row)
    if (version && !version.own) return []
    const changed = version?.own && !hasSameValues(version.own, version.from)
    return {
      row: changed ? { ...row, ...changedFields(version.own!, version.from) } : row,
      isDefault: changesDefault ? !!myDefault && version?.own === myDefault : isDefaultRow(row),
    }
  })
  const added = myRows.added.filter((row) => !alreadyStored.has(row)).map((row) => ({ row, isDefault: row === myDefault }))
  return [...rows, ...added].map(({ row, isDefault }) => (isDefaultRow(row) === isDefault ? row : marked(row, isDefault ? 1 : 0)))
}
