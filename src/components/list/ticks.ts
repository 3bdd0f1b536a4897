import { computed, reactive, ref, shallowReactive } from 'vue'
import { toast } from '@/shell/notice'
import { sameId } from '@/shell/session'
import { openLayerWhile } from '@/shell/visits'
import type { PagedList, Query } from './pagedList'

interface Settings<Row> {
  /** Ticked from the start: these records, or the rows of which it is true once they are seen. */
  checked?: Row[] | ((row: Row) => boolean)
  /** Rows whose tick cannot be changed. */
  locked?: (row: Row) => boolean
  /** Why a row cannot be ticked: whoever tries reads it. */
  fault?: (row: Row) => string | false
  /** Only one row is ticked at a time. */
  single?: boolean
}

/** What a list with boxes asks. */
export interface Tickable<Row> {
  has(row: Row): boolean
  locked(row: Row): boolean
  toggle(row: Row): void
  /**
   * These rows have been read anew: what is ticked changes with them, or is gone. Unless they are `all`, what stood below the
   * last one that is still there may only have moved on to a further page.
   */
  renew?(former: Row[], rows: Row[], all: boolean): void
}

export interface Ticks<Row> extends Tickable<Row> {
  clear(): void
  /** The ticked records in the order of ticking, also those that no search shows any more. */
  readonly rows: Row[]
  /** What the user has ticked and unticked since the start. */
  readonly added: Row[]
  readonly removed: Row[]
}

/** By what rows are known to be the same: their id or, without one, the row itself. */
export const keyOf = <Row extends object>(row: Row, id: unknown) => (sameId(id, id) ? String(id) : row)

/** What is ticked in a list, by id: it outlives searching, paging and a reload. */
export function useTicks<Row extends object>(
  idKey: keyof Row & string,
  { checked = [], locked = () => false, fault, single }: Settings<Row> = {},
): Ticks<Row> {
  const id = (row: Row) => keyOf(row, row[idKey])
  const given = Array.isArray(checked) ? checked : []
  const ids = new Set(given.map(id))
  const fromStart = typeof checked === 'function' ? checked : (row: Row) => ids.has(id(row))
  const added = shallowReactive(new Map<unknown, Row>())
  const removed = shallowReactive(new Map<unknown, Row>())

  const has = (row: Row) => added.has(id(row)) || (fromStart(row) && !removed.has(id(row)))

  return {
    has,
    locked,
    toggle(row) {
      if (locked(row)) return
      const why = fault?.(row)
      if (why) return toast(why)
      const [changed, undone] = has(row) ? [removed, added] : [added, removed]
      if (single && changed === added) added.clear()
      if (!undone.delete(id(row))) changed.set(id(row), row)
    },
    renew(former, rows, all) {
      const now = new Map(rows.map((row) => [id(row), row]))
      let known = all
      for (const key of former.map(id).reverse()) {
        const row = now.get(key)
        known ||= !!row
        if (!added.has(key)) continue
        if (row) added.set(key, row)
        else if (known) added.delete(key)
      }
    },
    clear() {
      added.clear()
      removed.clear()
    },
    get rows() {
      return [...given.filter(has), ...added.values()]
    },
    get added() {
      return [...added.values()]
    },
    get removed() {
      return [...removed.values()]
    },
  }
}

/**
 * For a list whose rows have boxes only while several are dealt with at once: a button begins that, 取消 and a step back end it.
 * Both look for what is named here.
 */
export function useBatch<Row extends object>(list: PagedList<Row>, ticks: Ticks<Row>, begun: Query, ended: Query) {
  const on = ref(false)
  function turn(now: boolean) {
    on.value = now
    ticks.clear()
    list.search(now ? begun : ended)
  }
  const end = () => turn(false)
  openLayerWhile(on, end)
  /** There is nothing to begin with. */
  const idle = computed(() => list.last && !list.rows.length)
  return reactive({ on, idle, begin: () => turn(true), end })
}
