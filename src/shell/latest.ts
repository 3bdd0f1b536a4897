/**
 * Guards against late answers: gives what was asked for last and, for everything asked for before it, nothing.
 * `const answer = await latest(call(…)); if (!answer) return`
 */
export function onlyLatest() {
  let newest = 0
  return async <T>(answer: Promise<T>): Promise<T | undefined> => {
    const mine = ++newest
    const given = await answer
    return mine === newest ? given : undefined
  }
}
