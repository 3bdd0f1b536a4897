import { defineStore } from 'pinia'
import { inject, watchEffect } from 'vue'
import type { Params } from '@/shell/nav'
import { visitKey } from '@/shell/visits'

/** The last parameters of each list, such as kind and title. */
const useLastKinds = defineStore('lastKinds', { state: () => ({ kinds: {} as Record<string, Params> }) })

function kindParams({ status: _tab, self: _whose, ...kind }: Params) {
  return kind
}

/**
 * The route parameters of a list that serves several kinds of documents. If the list is opened without parameters, for example
 * after saving a document, its previous ones apply.
 */
export function useListParams<T extends object = Params>() {
  const { name, params } = inject(visitKey)!
  const { kinds } = useLastKinds()
  if (!Object.keys(kindParams(params)).length) Object.assign(params, kinds[name])
  // Returning to the list may pass the parameters of another kind.
  watchEffect(() => void (kinds[name] = kindParams(params)))
  return params as Partial<T>
}
