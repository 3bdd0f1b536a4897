import { refuse } from './refusal'

interface Undo {
  undo: () => void
  /** The added or changed record. */
  record?: object
}

let undos: Undo[] | undefined

/** Registers how to undo a change if the running operation fails or is refused. */
export const onRollback = (undo: () => void, record?: object) => void undos?.push({ undo, record })

/** Finds infinite numbers in records: `Number` returns them for texts like "1e400". */
const hasInfinity = (value: unknown): boolean =>
  (typeof value === 'object' && value ? Object.values(value).some(hasInfinity) : value === Infinity || value === -Infinity)

/**
 * Runs a function as a transaction: an error rolls back all changes registered by `onRollback`. Refuses changes that would store
 * an infinite number.
 */
export function transaction<T>(run: () => T): T {
  const outer = undos
  const own: Undo[] = []
  undos = own
  try {
    const result = run()
    if ([...new Set(own.map(({ record }) => record))].some(hasInfinity)) refuse('数字过大，请检查金额和数量')
    outer?.push(...own)
    return result
  } catch (error) {
    undos = undefined
    own.reverse().forEach(({ undo }) => undo())
    throw error
  } finally {
    undos = outer
  }
}

/** Returns a function that restores the current fields of an object and of all objects inside it, without replacing them. */
export function saveState(value: unknown): () => unknown {
  if (typeof value !== 'object' || value === null) return () => value
  const record = value as Record<string, unknown>
  const fields = Object.entries(record).map(([key, inner]) => [key, saveState(inner)] as const)
  return () => {
    if (Array.isArray(record)) record.length = 0
    else for (const key of Object.keys(record)) delete record[key]
    for (const [key, restore] of fields) record[key] = restore()
    return record
  }
}

/** Sets a map entry, or deletes it if there is no value. A rollback restores the previous entry. */
export function put<K, V>(map: Map<K, V>, key: K, value?: V) {
  const former = map.get(key)
  onRollback(() => (former === undefined ? map.delete(key) : map.set(key, former)))
  if (value === undefined) map.delete(key)
  else map.set(key, value)
}
