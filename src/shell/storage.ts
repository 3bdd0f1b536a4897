export function sessionSet(key: string, value: unknown) {
  sessionStorage.setItem(key, String(value))
}

/** The stored text; the default also stands in for an empty one, so a flag that is off reads as the default. */
export function sessionGet(key: string, fallback = '') {
  return sessionStorage.getItem(key) || fallback
}

/** A record kept as JSON, or nothing when it is missing or damaged. */
export function storedRecord<T extends object>(key: string, storage: Storage = localStorage): T | undefined {
  try {
    const value: unknown = JSON.parse(storage.getItem(key) ?? 'null')
    return value && typeof value === 'object' ? (value as T) : undefined
  } catch {
    return undefined
  }
}
