import { defineStore } from 'pinia'
import { inject, watchEffect } from 'vue'
import type { Params } from '@/shell/nav'
import { visitKey } from '@/shell/visits'

/** The kind and title that each list last had. */
const useLastKinds = defineStore('lastKinds', { state: () => ({ kinds: {} as Record<string, Params> }) })

function kindParams({ status: _tab, self: _whose, ...kind }: Params) {
  return kind
}

/**
 * The parameters of a list that serves several kinds of documents. Entered without any, after a detail or an editor,
 * it is again the list that it was.
 */
export function useListParams<T extends object = Params>() {
  const { name, params } = inject(visitKey)!
  const { kinds } = useLastKinds()
  if (!Object.keys(kindParams(params)).length) Object.assign(params, kinds[name])
  // Whoever returns to it may bring another kind.
  watchEffect(() => void (kinds[name] = kindParams(params)))
  return params as Partial<T>
}
