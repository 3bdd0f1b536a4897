import Decimal from 'decimal.js'
import { refuse } from './refusal'

interface PageQuery {
  page?: unknown
  rows?: unknown
}

/** One page of the rows, or all rows if the query has no page size. Page 0 is the first page, like page 1. */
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

/** Rows that contain the keyword in at least one of the fields, ignoring case. */
export function search<T extends object>(rows: T[], keyword: unknown, ...fields: (keyof T & string)[]) {
  const text = textOf(keyword).toLowerCase()
  if (!text) return rows
  return rows.filter((row) => fields.some((field) => String(row[field] ?? '').toLowerCase().includes(text)))
}

/** Trimmed text of a request value; empty if it is missing. */
export const textOf = (value: unknown) => String(value ?? '').trim()

/** True if a request value is filled in. 0 counts as filled in. */
export const given = (value: unknown) => value !== undefined && value !== null && value !== ''

/** True if a date text or a number is within both limits, inclusive. Missing limits are ignored. */
export function between(value: unknown, from: unknown, to: unknown) {
  if (typeof value === 'number') {
    return (!given(from) || value >= Number(from)) && (!given(to) || value <= Number(to))
  }
  const text = String(value ?? '')
  // An upper limit without a time includes the whole day.
  const last = String(to)
  return (!given(from) || text >= String(from)) && (!given(to) || text.slice(0, last.length) <= last)
}

/** True if the value equals the filter, or if the filter is empty. */
export const matches = (wanted: unknown, value: unknown) => !given(wanted) || String(wanted) === String(value)

/** True if both ids are present and equal, no matter whether they are numbers or texts. */
export const sameId = (one: unknown, other: unknown) => given(one) && String(one) === String(other)

/** Sorts by time, descending. Of rows with the same time, the one added last comes first. */
export function newestFirst<T extends object>(rows: T[], time: keyof T & string) {
  return [...rows].reverse().sort((a, b) => String(b[time] ?? '').localeCompare(String(a[time] ?? '')))
}

/** Groups rows by key, in the order in which the keys first appear. */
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

/** Rounds to cents, half away from zero. */
export const cents = (amount: Decimal.Value) => new Decimal(amount || 0).toDecimalPlaces(2, Decimal.ROUND_HALF_UP).toNumber()

/** Sum without floating-point errors, rounded to cents. */
export function sum<T>(rows: T[], amount: (row: T) => Decimal.Value | null | undefined) {
  return cents(rows.reduce((total, row) => total.plus(amount(row) || 0), new Decimal(0)))
}

/** Refuses duplicates: a document may refer to the same record only once. */
export function refuseDuplicates<T>(rows: T[], id: (row: T) => number) {
  if (new Set(rows.map(id)).size < rows.length) refuse('同一条记录只能添加一次')
  return rows
}
