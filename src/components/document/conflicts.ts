/*
 * Three-way comparison of a record that several people edit: `base` is the version that the form has loaded, `stored` the current
 * version on the server, and `mine` the user's version.
 */
import type { Attachment } from '../files/attachment'
import { mergeRows, textOf, type Row } from './mergeRows'

const isRecord = (value: unknown): value is Row => !!value && typeof value === 'object' && !Array.isArray(value)

/** Merges a field, or a list row by row. Returns the stored value if the user has not changed it. */
function mergeField(own: unknown, before: unknown, now: unknown) {
  if (textOf(own) === textOf(before)) return now
  const lists = [own, before, now].every((list) => Array.isArray(list) && list.every(isRecord))
  return lists ? mergeRows(own as Row[], before as Row[], now as Row[]) : own
}

/**
 * Merges a record field by field. `sent` is an earlier version of the user whose answer was lost: later corrections of fields
 * that the server has saved are compared with it.
 */
export function mergeRecord<Form extends object>(mine: Form, base: Form, stored: Form, sent?: Form): Form {
  const fields = Object.entries(mine).map(([key, own]) => {
    const [before, now, earlier] = [base, stored, sent].map((form) => form?.[key as keyof Form])
    const isSaved = sent && textOf(mergeField(earlier, before, now)) === textOf(now)
    return [key, mergeField(own, isSaved ? earlier : before, now)]
  })
  return { ...stored, ...Object.fromEntries(fields) }
}

/** Under this key `editedIn` returns the id of a row. */
const ROW_ID = 'rowId'

type Item<Value> = NonNullable<Value> extends readonly (infer Row)[] ? Row : NonNullable<Value>

/**
 * Declares the fields that users edit, for `undoes`. Returns a function that picks them from a record. `names` lists plain
 * fields, `parts` has such a function for each list or nested record, and `id` is the id field of a row.
 */
export const editedIn = <Fields extends object>(
  names: (keyof Fields)[], parts: { [Key in keyof Fields]?: (item: Item<Fields[Key]>) => object } = {}, id?: keyof Fields,
) => (record: Fields): Row => ({
  ...Object.fromEntries(names.map((name) => [name, record[name]])),
  ...Object.fromEntries(Object.entries<(item: never) => object>(parts as never).map(([name, edited]) =>
    [name, [record[name as keyof Fields] ?? []].flat().map((item) => edited(item as never))])),
  ...(id && { [ROW_ID]: record[id] }),
})

/** Files are compared by id, since the server may sign their URLs again for each response. */
export const editedFile = editedIn<Attachment>(['attachmentId', 'attaName'], {}, 'attachmentId')

/** Ids of files and invoices, and the invoices themselves, whose date and seller the server may change. */
const CHANGED_ON_SAVING = ['attachmentId', 'invoiceId', 'invoice', 'jxfp']

/** Removes what the server changes on saving, to compare a sent version with the stored one. */
export const comparable = (version: object): object =>
  JSON.parse(JSON.stringify(version, (key, value) => (CHANGED_ON_SAVING.includes(key) ? undefined : value)))

const DAY = /^\d{4}-\d\d-\d\d$/

/**
 * Normalises a value: "1.50" equals 1.5, 0 equals an empty field, and midnight equals a date without time. The server may remove
 * spaces and line breaks at the ends of a text.
 */
const plain = (value: unknown) =>
  String(typeof value === 'boolean' ? Number(value) : value ?? '').trim()
    .replace(/^(-?\d+)(\.0+|(\.\d+?)0+)$/, '$1$3').replace(/^0$| 00:00:00$/, '')

/** A date equals any time on that day, since some clients send only the date. */
function isSameValue(one: unknown, other: unknown) {
  const [short, long] = [plain(one), plain(other)].sort((a, b) => a.length - b.length)
  return short === long || (DAY.test(short) && long.startsWith(short))
}

const keysOf = (...records: Row[]) => Object.keys(Object.assign({}, ...records))

/** Ignores the ids of rows, since the server may recreate the rows on saving. */
function isSame(one: unknown, other: unknown): boolean {
  if (Array.isArray(one) && Array.isArray(other)) return !without(one, other).length && !without(other, one).length
  if (!isRecord(one) || !isRecord(other)) return isSameValue(one, other)
  return keysOf(one, other).every((key) => key === ROW_ID || isSame(one[key], other[key]))
}

/** Returns the rows that `others` does not contain, regardless of the order. Equal rows are matched one to one. */
function without(rows: unknown[], others: unknown[]) {
  const left = [...others]
  return rows.filter((row) => {
    const at = left.findIndex((other) => isSame(row, other))
    if (at >= 0) left.splice(at, 1)
    return at < 0
  })
}

/** True if `mine` is the user's version of the row `before`. */
const isVersionOf = (mine: unknown, before: unknown) =>
  isRecord(mine) && isRecord(before) && before[ROW_ID] ? isSameValue(mine[ROW_ID], before[ROW_ID]) : isSame(mine, before)

/**
 * True if saving `mine` would undo a change between `base` and `stored`: a changed field, or a row that was changed, added or
 * removed. Compares the results of `editedIn`.
 */
export function undoes(mine: unknown, base: unknown, stored: unknown): boolean {
  if (isRecord(mine) && isRecord(base) && isRecord(stored)) {
    return keysOf(mine, base, stored).some((key) => undoes(mine[key], base[key], stored[key]))
  }
  const [own, before, now] = [mine, base, stored].map((value) => (Array.isArray(value) ? value : [value]))
  const added = without(now, before)
  const removed = without(before, now)
  return without(now, own).some((row) => added.some((one) => isSame(one, row))) ||
    without(own, now).some((row) => removed.some((one) => isVersionOf(row, one)))
}
