type Undo = () => void

let undos: Undo[] | undefined

/** Has something taken back when the operation that runs now is refused. */
export const onRefusal = (undo: Undo) => void undos?.push(undo)

/** Takes back what was done when it ends in a refusal, so that no operation leaves half its work behind. */
export function allOrNothing<T>(run: () => T): T {
  const outer = undos
  const own: Undo[] = []
  undos = own
  try {
    const result = run()
    outer?.push(...own)
    return result
  } catch (error) {
    undos = undefined
    own.reverse().forEach((undo) => undo())
    throw error
  } finally {
    undos = outer
  }
}

/** Gives back a record with all that is in it: the same objects, with the fields they have now. */
export function remember(value: unknown): () => unknown {
  if (typeof value !== 'object' || value === null) return () => value
  const record = value as Record<string, unknown>
  const fields = Object.entries(record).map(([key, inner]) => [key, remember(inner)] as const)
  return () => {
    if (Array.isArray(record)) record.length = 0
    else for (const key of Object.keys(record)) delete record[key]
    for (const [key, former] of fields) record[key] = former()
    return record
  }
}

/** Sets an entry of a map, or deletes it where there is no value. */
export function put<K, V>(map: Map<K, V>, key: K, value?: V) {
  const former = map.get(key)
  onRefusal(() => (former === undefined ? map.delete(key) : map.set(key, former)))
  if (value === undefined) map.delete(key)
  else map.set(key, value)
}
