import { inject, onScopeDispose, shallowRef, type InjectionKey, type ShallowRef } from 'vue'
import type { Query } from './pagedList'

/** A filter control, as its panel uses it. */
export interface Filter {
  keys(): Query
  /** Returns whether the value is valid. If not, shows an error. */
  check(): boolean
  /** Remembers the current value, which `restore` sets again. */
  keep(): void
  restore(): void
  reset(): void
}

export const filtersKey: InjectionKey<Set<Filter>> = Symbol('filters')

/**
 * The value of a filter control, which takes effect with 确定 in the panel. To change it, assign a new object. `toKeys` returns the
 * request fields for a value.
 */
export function useFilter<Value>(
  initial: () => Value,
  toKeys: (value: Value) => Query,
  check: (value: Value) => boolean = () => true,
): ShallowRef<Value> {
  const value = shallowRef(initial())
  let applied = value.value
  const filter: Filter = {
    keys: () => toKeys(value.value),
    check: () => check(value.value),
    keep: () => (applied = value.value),
    restore: () => (value.value = applied),
    reset: () => (value.value = initial()),
  }
  const panel = inject(filtersKey, undefined)
  panel?.add(filter)
  onScopeDispose(() => panel?.delete(filter))
  return value
}

/** Options of a range filter: no limits, or those that the user enters. */
export const LIMITS = [
  { label: '不限', value: false },
  { label: '指定', value: true },
]

/** Filter options: whose documents a list shows, and how they were created. */
export const OWNERS = [{ label: '全部', value: '' }, { label: '我的', value: '1' }, { label: '下属', value: '2' }]
export const SOURCES = [{ label: '全部', value: '' }, { label: '人工', value: '1' }, { label: '导入', value: '2' }]
