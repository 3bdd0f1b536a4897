/** A deep copy of plain data. Editors work on a copy, so that cancelling changes nothing. */
export function deepClone<T>(value: T): T {
  if (value instanceof Date) return new Date(value) as T
  if (Array.isArray(value)) return value.map(deepClone) as T
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, deepClone(member)])) as T
}
