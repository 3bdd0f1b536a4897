import Decimal from 'decimal.js'
import { refuse } from './refusal'

interface PageQuery {
  page?: unknown
  rows?: unknown
}

/** One page of the rows, or all of them where the query names no size. Page 0 is the first page, like page 1. */
export function page<T, V = T>(all: T[], query: PageQuery, view: (row: T) => V = (row) => row as unknown as V) {
  const size = Number(query.rows) || all.length || 1
  const pageNum = Math.max(Number(query.page) || 1, 1)
  const pages = Math.ceil(all.length / size)
  return {
    list: all.slice((pageNum - 1) * size, pageNum * size).map(view),
    isLastPage: pageNum >= pages,
    pageNum,
    pages,
    total: all.length,
  }
}

/** The rows of which one of the named fields holds the keyword. */
export function search<T extends object>(rows: T[], keyword: unknown, ...fields: (keyof T & string)[]) {
  const text = textOf(keyword).toLowerCase()
  if (!text) return rows
  return rows.filter((row) => fields.some((field) => String(row[field] ?? '').toLowerCase().includes(text)))
}

/** A text as it was sent, without the spaces around it. */
export const textOf = (value: unknown) => String(value ?? '').trim()

/** Whether something was sent at all: 0 was. */
export const given = (value: unknown) => value !== undefined && value !== null && value !== ''

/** Whether a date text or an amount lies between two limits; a missing limit does not count. */
export function between(value: unknown, from: unknown, to: unknown) {
  if (typeof value === 'number') {
    return (!given(from) || value >= Number(from)) && (!given(to) || value <= Number(to))
  }
  const text = String(value ?? '')
  // A day as the upper limit means all of it.
  const last = String(to)
  return (!given(from) || text >= String(from)) && (!given(to) || text.slice(0, last.length) <= last)
}

/** Whether a row passes a filter: every value does where nothing is wanted. */
export const matches = (wanted: unknown, value: unknown) => !given(wanted) || String(wanted) === String(value)

/** Whether two ids are there and the same, as number or as text. */
export const sameId = (one: unknown, other: unknown) => given(one) && String(one) === String(other)

/** Of rows from the same second, the one added last stands first. */
export function newestFirst<T extends object>(rows: T[], time: keyof T & string) {
  return [...rows].reverse().sort((a, b) => String(b[time] ?? '').localeCompare(String(a[time] ?? '')))
}

/** The rows that have a key in common, by that key, in the order in which the first of each stands. */
export function byKey<Row, Key>(rows: Row[], keyOf: (row: Row) => Key) {
  const groups = new Map<Key, Row[]>()
  for (const row of rows) {
    const key = keyOf(row)
    const group = groups.get(key)
    if (group) group.push(row)
    else groups.set(key, [row])
  }
  return groups
}

/** Half away from zero to cents. */
export const cents = (amount: Decimal.Value) => new Decimal(amount || 0).toDecimalPlaces(2, Decimal.ROUND_HALF_UP).toNumber()

/** The exact sum, in cents. */
export function sum<T>(rows: T[], amount: (row: T) => Decimal.Value | null | undefined) {
  return cents(rows.reduce((total, row) => total.plus(amount(row) || 0), new Decimal(0)))
}

/** Whatever a document draws on stands on it once. */
export function once<T>(rows: T[], id: (row: T) => number) {
  if (new Set(rows.map(id)).size < rows.length) refuse('同一条记录只能添加一次')
  return rows
}
