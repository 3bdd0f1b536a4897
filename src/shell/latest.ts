import { getCurrentScope, onScopeDispose } from 'vue'

/**
 * Guards against late answers: the returned function resolves with the answer to the latest request. For earlier requests, and
 * once the calling screen has been left for good, it resolves with undefined.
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
