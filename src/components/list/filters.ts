import { inject, onScopeDispose, shallowRef, type InjectionKey, type ShallowRef } from 'vue'
import type { Query } from './pagedList'

/** One control of a filter panel as the panel sees it. */
export interface Filter {
  keys(): Query
  /** Tells the user what is wrong and answers false. */
  check(): boolean
  /** Marks the present value as the one in force, and goes back to it. */
  keep(): void
  restore(): void
  reset(): void
}

export const filtersKey: InjectionKey<Set<Filter>> = Symbol('filters')

/**
 * The value of a filter control: a draft until the panel's 确定. Change it by putting in a new value; `toKeys` gives
 * what the request carries for it.
 */
export function useFilter<Value>(
  initial: () => Value,
  toKeys: (value: Value) => Query,
  check: (value: Value) => boolean = () => true,
): ShallowRef<Value> {
  const value = shallowRef(initial())
  let kept = value.value
  const filter: Filter = {
    keys: () => toKeys(value.value),
    check: () => check(value.value),
    keep: () => (kept = value.value),
    restore: () => (value.value = kept),
    reset: () => (value.value = initial()),
  }
  const panel = inject(filtersKey, undefined)
  panel?.add(filter)
  onScopeDispose(() => panel?.delete(filter))
  return value
}

/** The two ways of a range: open, or with the limits given beside. */
export const LIMITS = [
  { label: '不限', value: false },
  { label: '指定', value: true },
]

/** Whose documents a list shows, and how they came about. */
export const OWNERS = [{ label: '全部', value: '' }, { label: '我的', value: '1' }, { label: '下属', value: '2' }]
export const SOURCES = [{ label: '全部', value: '' }, { label: '人工', value: '1' }, { label: '导入', value: '2' }]
