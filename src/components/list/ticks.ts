import { computed, reactive, ref, shallowReactive } from 'vue'
import { toast } from '@/shell/notice'
import { sameId } from '@/shell/session'
import { openLayerWhile } from '@/shell/visits'
import type { PagedList, Query } from './pagedList'

interface Settings<Row> {
  /** Initially ticked: these rows, or those for which the function returns true. */
  checked?: Row[] | ((row: Row) => boolean)
  /** Returns true for rows whose tick cannot be changed. */
  locked?: (row: Row) => boolean
  /** Returns why a row cannot be ticked. The user sees this text after a tap. */
  fault?: (row: Row) => string | false
  /** Only one row can be ticked at a time. */
  single?: boolean
}

/** The ticks of a list, as its tick boxes use them. */
export interface Tickable<Row> {
  has(row: Row): boolean
  locked(row: Row): boolean
  toggle(row: Row): void
  /**
   * Called after a reload: updates ticked rows and unticks missing ones. Unless `all` rows are loaded, missing rows at the end
   * stay ticked, since they may have moved to the next page.
   */
  renew?(previous: Row[], rows: Row[], all: boolean): void
}

export interface Ticks<Row> extends Tickable<Row> {
  clear(): void
  /** The ticked rows in the order of ticking, including those that the current search does not show. */
  readonly rows: Row[]
  /** The rows that the user has ticked or unticked. */
  readonly added: Row[]
  readonly removed: Row[]
}

/** Identifies a row in a `Map`: by its id or, without one, by the row itself. */
export const keyOf = <Row extends object>(row: Row, id: unknown) => (sameId(id, id) ? String(id) : row)

/** The ticked rows of a list. They are identified by id, so they survive searching, paging and reloading. */
export function useTicks<Row extends object>(
  idKey: keyof Row & string,
  { checked = [], locked = () => false, fault, single }: Settings<Row> = {},
): Ticks<Row> {
  const id = (row: Row) => keyOf(row, row[idKey])
  const initial = Array.isArray(checked) ? checked : []
  const ids = new Set(initial.map(id))
  const tickedAtFirst = typeof checked === 'function' ? checked : (row: Row) => ids.has(id(row))
  const added = shallowReactive(new Map<unknown, Row>())
  const removed = shallowReactive(new Map<unknown, Row>())

  const has = (row: Row) => added.has(id(row)) || (tickedAtFirst(row) && !removed.has(id(row)))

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
    renew(previous, rows, all) {
      const now = new Map(rows.map((row) => [id(row), row]))
      // Backwards: the rows after the last one that is still in the list may have moved to the next page.
      let isCovered = all
      for (const key of previous.map(id).reverse()) {
        const row = now.get(key)
        isCovered ||= !!row
        if (!added.has(key)) continue
        if (row) added.set(key, row)
        else if (isCovered) added.delete(key)
      }
    },
    clear() {
      added.clear()
      removed.clear()
    },
    get rows() {
      return [...initial.filter(has), ...added.values()]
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
 * Batch mode: tick boxes show only after a tap on a button, until 取消 or a step back. Entering the mode changes the list's query
 * by `begun`, leaving it by `ended`.
 */
export function useBatch<Row extends object>(list: PagedList<Row>, ticks: Ticks<Row>, begun: Query, ended: Query) {
  const on = ref(false)
  function setMode(now: boolean) {
    on.value = now
    ticks.clear()
    list.search(now ? begun : ended)
  }
  const end = () => setMode(false)
  openLayerWhile(on, end)
  /** True if the list is empty: batch mode would have no rows. */
  const idle = computed(() => list.last && !list.rows.length)
  return reactive({ on, idle, begin: () => setMode(true), end })
}
