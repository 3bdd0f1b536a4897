import { getCurrentScope, onScopeDispose } from 'vue'

/**
 * Guards against late answers: returns the answer to the latest request, and undefined for all earlier requests and once the
 * calling screen has been left for good.
 * `const answer = await latest(call(…)); if (!answer) return`
 */
export function onlyLatest() {
  let latestRequest = 0
  if (getCurrentScope()) onScopeDispose(() => latestRequest++)
  return async <T>(answer: Promise<T>): Promise<T | undefined> => {
    const request = ++latestRequest
    const result = await answer
    return request === latestRequest ? result : undefined
  }
}
