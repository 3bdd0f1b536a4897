/**
 * Deep copy of arrays, maps and plain objects. Shared references remain shared among the copies. Frozen objects and class
 * instances are not copied.
 */
export function copy<T>(value: T, copies = new Map<unknown, unknown>()): T {
  if (typeof value !== 'object' || value === null) return value
  const known = copies.get(value)
  if (known) return known as T
  const remember = <Copy>(made: Copy) => {
    copies.set(value, made)
    return made
  }
  if (Array.isArray(value)) {
    const list = remember<unknown[]>([])
    for (const one of value) list.push(copy(one, copies))
    return list as T
  }
  if (value instanceof Map) {
    const map = remember(new Map())
    for (const [key, one] of value) map.set(key, copy(one, copies))
    return map as T
  }
  if (Object.getPrototypeOf(value) !== Object.prototype || Object.isFrozen(value)) return value
  const record = remember<Record<string, unknown>>({})
  for (const key of Object.keys(value)) record[key] = copy((value as Record<string, unknown>)[key], copies)
  return record as T
}
