import { copy } from './copy'
import type { Company } from './people'
import { refuse } from './refusal'
import { onRollback, put, saveState } from './undo'

let lastId = 1000
/** Ids are unique across all kinds of records, so that an id of the wrong kind finds nothing. */
export const newId = () => ++lastId

type Kept = unknown[] | Map<unknown, unknown>

const containers: Kept[] = []
/** Registers an array or map that keeps data between requests, so that it is emptied and restored with the store. */
export function registerState<Container extends Kept>(container: Container) {
  containers.push(container)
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
  for (const container of containers) fill(container, [])
}

/** Copies all data. The returned function restores it and can be called repeatedly. */
export function snapshot() {
  const [id, contents] = [lastId, copy(containers)]
  return () => {
    lastId = id
    const copies = copy(contents)
    // Containers that a test has registered since then are emptied.
    containers.forEach((container, index) => fill(container, copies[index] ?? []))
  }
}

const removeListeners: ((company: Company, id: number) => void)[] = []
/** Registers a callback for deleted records of any kind, to delete or release dependent data. */
export const onRemove = (listener: (company: Company, id: number) => void) => void removeListeners.push(listener)

const tables: ((company: Company) => object[])[] = []
/** Records of all tables. */
export const recordsOf = (company: Company) => tables.flatMap((of) => of(company))

/** Creates a table. Its records are separated by company and in order of creation. */
export function table<Row extends object, Key extends keyof Row & string>(idKey: Key) {
  const byCompany = registerState(new Map<number, Row[]>())
  const byId = registerState(new Map<number, { row: Row; orgId: number }>())

  function of({ orgId }: Company) {
    const rows = byCompany.get(orgId) ?? []
    byCompany.set(orgId, rows)
    return rows
  }
  tables.push(of)

  /** Accepts ids as numbers and as texts, since requests contain both. */
  function find(company: Company, id: unknown) {
    const entry = byId.get(Number(id))
    return entry?.orgId === company.orgId ? entry.row : undefined
  }

  return {
    of,
    /** Returns a record to read, or undefined. Use `get` to change it. */
    find,
    idOf: (row: Row) => Number(row[idKey]),
    /** Returns a record to change, with rollback if the operation fails. Refuses if there is no such record. */
    get(company: Company, id: unknown) {
      const row = find(company, id) ?? refuse('数据不存在或已被删除')
      onRollback(saveState(row), row)
      return row
    },
    add(company: Company, fields: Omit<Row, Key>) {
      const row = { ...fields, [idKey]: newId() } as Row
      const rows = of(company)
      rows.push(row)
      onRollback(() => rows.splice(rows.indexOf(row), 1), row)
      put(byId, Number(row[idKey]), { row, orgId: company.orgId })
      return row
    },
    remove(company: Company, row: Row) {
      const rows = of(company)
      const index = rows.indexOf(row)
      if (index < 0) return
      rows.splice(index, 1)
      onRollback(() => rows.splice(index, 0, row))
      put(byId, Number(row[idKey]))
      removeListeners.forEach((listener) => listener(company, Number(row[idKey])))
    },
  }
}

export type Table<Row extends object> = ReturnType<typeof table<Row, keyof Row & string>>

type Fill = (company: Company) => void
const basics: Fill[] = []
const demo: Fill[] = []

/** Registers initial data of every company, including newly registered ones: tax rates, a warehouse, form fields and the like. */
export const newCompany = (fill: Fill) => void basics.push(fill)
/** Registers data of the two demo companies. Created after the initial data, in the order in which the areas are imported. */
export const demoData = (fill: Fill) => void demo.push(fill)

export const fillBasics = (company: Company) => basics.forEach((fill) => fill(company))
export const fillDemo = (companies: Company[]) => demo.forEach((fill) => companies.forEach(fill))
