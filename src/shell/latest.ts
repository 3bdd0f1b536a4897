import { getCurrentScope, onScopeDispose } from 'vue'

/**
 * Guards against late answers: gives what was asked for last and, for everything asked for before it, nothing. Nobody gets an
 * answer once the screen that asks has been left for good.
 * `const answer = await latest(call(…)); if (!answer) return`
 */
export function onlyLatest() {
  let newest = 0
  if (getCurrentScope()) onScopeDispose(() => newest++)
  return async <T>(answer: Promise<T>): Promise<T | undefined> => {
    const mine = ++newest
    const given = await answer
    return mine === newest ? given : undefined
  }
}
