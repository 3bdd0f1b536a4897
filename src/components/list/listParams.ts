import { defineStore } from 'pinia'
import { inject } from 'vue'
import type { Params } from '@/shell/nav'
import { visitKey } from '@/shell/visits'

/** The kind and title that each list was last opened with. */
const useLastKinds = defineStore('lastKinds', { state: () => ({ kinds: {} as Record<string, Params> }) })

/**
 * The parameters of a list that serves several kinds of documents. Entered without any, after a detail or an editor,
 * it is again the list that it was.
 */
export function useListParams<T extends object = Params>() {
  const { name, params } = inject(visitKey)!
  const { status: _tab, self: _whose, ...kind } = params
  const { kinds } = useLastKinds()
  if (Object.keys(kind).length) kinds[name] = kind
  else Object.assign(params, kinds[name])
  return params as Partial<T>
}
