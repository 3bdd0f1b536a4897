/*
 * Conflicts between the user and colleagues who save the same record while it is open in a form. Every comparison has three
 * versions: `then` as the form was loaded, `now` as it is stored, `mine` as the user leaves it.
 */
import type { Attachment } from '../files/attachment'
import { mergeRows, type Row } from './mergeRows'

/** The key under which a row keeps its id. */
const ROW_ID = 'rowId'

const isRecord = (value: unknown): value is Row => !!value && typeof value === 'object' && !Array.isArray(value)
const textOf = (value: unknown) => JSON.stringify(value)

/** Merges a record field by field, and its lists row by row: what the user has not changed is taken from `now`. */
export function mergeRecord<Form extends object>(mine: Form, then: Form, now: Form): Form {
  const fields = Object.entries(mine).map(([key, own]) => {
    const [former, stored] = [then, now].map((form) => form[key as keyof Form])
    if (textOf(own) === textOf(former)) return [key, stored]
    const lists = [own, former, stored].every((list) => Array.isArray(list) && list.every(isRecord))
    return [key, lists ? mergeRows(own, former as Row[], stored as Row[]) : own]
  })
  return { ...now, ...Object.fromEntries(fields) }
}

type Item<Value> = NonNullable<Value> extends readonly (infer Row)[] ? Row : NonNullable<Value>

/**
 * Lists what users edit in a record, for comparing its versions: fields by their names, the rows of its lists and the records
 * within it by lists of their own. `id` is the field that tells a stored row from others.
 */
export const editedIn = <Fields extends object>(
  names: (keyof Fields)[], parts: { [Key in keyof Fields]?: (item: Item<Fields[Key]>) => object } = {}, id?: keyof Fields,
) => (record: Fields): Row => ({
  ...Object.fromEntries(names.map((name) => [name, record[name]])),
  ...Object.fromEntries(Object.entries<(item: never) => object>(parts as never).map(([name, edited]) =>
    [name, [record[name as keyof Fields] ?? []].flat().map((item) => edited(item as never))])),
  ...(id && { [ROW_ID]: record[id] }),
})

/** Files count by their ids: their addresses may be signed anew at each reading. */
export const editedFile = editedIn<Attachment>(['attachmentId', 'attaName'], {}, 'attachmentId')

/** For versions of which one holds new files or invoices: those get their ids when they are saved. */
export const withoutFileIds = (version: object): object =>
  JSON.parse(JSON.stringify(version, (key, value) => (['attachmentId', 'invoiceId'].includes(key) ? undefined : value)))

const DAY = /^\d{4}-\d\d-\d\d$/
/** Without zeros at the end of a decimal. 0 equals an empty field, and midnight a date without time. */
const plain = (value: unknown) =>
  String(typeof value === 'boolean' ? Number(value) : value ?? '')
    .replace(/^(-?\d+)(\.0+|(\.\d+?)0+)$/, '$1$3').replace(/^0$| 00:00:00$/, '')

/** A date equals a time on that day, since some clients send only the date. */
function isSameValue(one: unknown, other: unknown) {
  const [short, long] = [plain(one), plain(other)].sort((a, b) => a.length - b.length)
  return short === long || (DAY.test(short) && long.startsWith(short))
}

const keysOf = (...records: Row[]) => Object.keys(Object.assign({}, ...records))

/** Compares without the ids of rows, since the server may replace the rows of a list when it saves them. */
function isSame(one: unknown, other: unknown): boolean {
  if (Array.isArray(one) && Array.isArray(other)) return !without(one, other).length && !without(other, one).length
  if (!isRecord(one) || !isRecord(other)) return isSameValue(one, other)
  return keysOf(one, other).every((key) => key === ROW_ID || isSame(one[key], other[key]))
}

/** The rows that a list has more than another one, in any order. */
function without(rows: unknown[], others: unknown[]) {
  const left = [...others]
  return rows.filter((row) => {
    const at = left.findIndex((other) => isSame(row, other))
    if (at >= 0) left.splice(at, 1)
    return at < 0
  })
}

/** Whether a row of the form is that loaded row, edited or not. */
const continues = (row: unknown, loaded: unknown) =>
  isRecord(row) && isRecord(loaded) && loaded[ROW_ID] ? isSameValue(row[ROW_ID], loaded[ROW_ID]) : isSame(row, loaded)

/**
 * Whether saving `mine` would undo a change from `then` to `now`: of a field, or of a row that was changed, added or removed.
 * The versions hold only what users edit.
 */
export function undoes(mine: unknown, then: unknown, now: unknown): boolean {
  if (isRecord(mine) && isRecord(then) && isRecord(now)) {
    return keysOf(mine, then, now).some((key) => undoes(mine[key], then[key], now[key]))
  }
  const [own, former, stored] = [mine, then, now].map((value) => (Array.isArray(value) ? value : [value]))
  const added = without(stored, former)
  const removed = without(former, stored)
  return without(stored, own).some((row) => added.some((one) => isSame(one, row))) ||
    without(own, stored).some((row) => removed.some((one) => continues(row, one)))
}
