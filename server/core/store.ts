import { copy } from './copy'
import type { Company } from './people'
import { refuse } from './refusal'
import { onRefusal, put, remember } from './undo'

let lastId = 1000
/** No two records of any kind share an id, so that an id taken from the wrong record finds nothing. */
export const newId = () => ++lastId

type Kept = unknown[] | Map<unknown, unknown>

const everything: Kept[] = []
/** Whatever outlives a request and is in no table is kept in such a list or map: it is empty when the server begins again. */
export function kept<Container extends Kept>(container: Container) {
  everything.push(container)
  return container
}

function fill(container: Kept, content: Kept) {
  if (Array.isArray(container)) {
    container.length = 0
    for (const one of content) container.push(one)
  } else {
    container.clear()
    for (const [key, one] of content as Map<unknown, unknown>) container.set(key, one)
  }
}

export function emptyStore() {
  lastId = 1000
  for (const container of everything) fill(container, [])
}

/** Remembers all there is, and gives a way to put it back, as often as one likes. */
export function snapshot() {
  const [id, contents] = [lastId, copy(everything)]
  return () => {
    lastId = id
    const copies = copy(contents)
    // What a test has added since then is empty again.
    everything.forEach((container, index) => fill(container, copies[index] ?? []))
  }
}

const removed: ((company: Company, id: number) => void)[] = []
/** What hangs on records of any kind goes with them. */
export const onRemove = (follow: (company: Company, id: number) => void) => void removed.push(follow)

const tables: ((company: Company) => object[])[] = []
/** The records of all kinds. */
export const recordsOf = (company: Company) => tables.flatMap((of) => of(company))

/** The records of one kind, kept apart by company, in the order in which they were added. */
export function table<Row extends object, Key extends keyof Row & string>(idKey: Key) {
  const byCompany = kept(new Map<number, Row[]>())
  const byId = kept(new Map<number, { row: Row; orgId: number }>())

  function of({ orgId }: Company) {
    const rows = byCompany.get(orgId) ?? []
    byCompany.set(orgId, rows)
    return rows
  }
  tables.push(of)

  /** Ids arrive as numbers and as texts. */
  function find(company: Company, id: unknown) {
    const entry = byId.get(Number(id))
    return entry?.orgId === company.orgId ? entry.row : undefined
  }

  return {
    of,
    /** The record, or nothing. To change it, take it by `get`. */
    find,
    idOf: (row: Row) => Number(row[idKey]),
    /** The record to work on, or a refusal where there is none. */
    get(company: Company, id: unknown) {
      const row = find(company, id) ?? refuse('数据不存在或已被删除')
      onRefusal(remember(row))
      return row
    },
    add(company: Company, fields: Omit<Row, Key>) {
      const row = { ...fields, [idKey]: newId() } as Row
      const rows = of(company)
      rows.push(row)
      onRefusal(() => rows.splice(rows.indexOf(row), 1))
      put(byId, Number(row[idKey]), { row, orgId: company.orgId })
      return row
    },
    remove(company: Company, row: Row) {
      const rows = of(company)
      const index = rows.indexOf(row)
      if (index < 0) return
      rows.splice(index, 1)
      onRefusal(() => rows.splice(index, 0, row))
      put(byId, Number(row[idKey]))
      removed.forEach((follow) => follow(company, Number(row[idKey])))
    },
  }
}

export type Table<Row extends object> = ReturnType<typeof table<Row, keyof Row & string>>

type Fill = (company: Company) => void
const basics: Fill[] = []
const demo: Fill[] = []

/** What every company starts with, a newly registered one too: tax rates, first period, warehouse and the like. */
export const newCompany = (fill: Fill) => void basics.push(fill)
/** What only the two demo companies hold. Runs in the order of the areas, after the basics of all of them. */
export const demoData = (fill: Fill) => void demo.push(fill)

export const fillBasics = (company: Company) => basics.forEach((fill) => fill(company))
export const fillDemo = (companies: Company[]) => demo.forEach((fill) => companies.forEach(fill))
