/** A storage that works from memory where the browser's is full or forbidden. */
function lasting(open: () => Storage) {
  const memory = new Map<string, string>()

  function attempt<T>(use: (storage: Storage) => T) {
    try {
      return use(open())
    } catch {
      return undefined
    }
  }

  return {
    get: (key: string) => memory.get(key) ?? attempt((storage) => storage.getItem(key)) ?? null,
    set(key: string, text: string) {
      memory.delete(key)
      const stored = attempt((storage) => {
        storage.setItem(key, text)
        return true
      })
      if (stored) return
      // An older text that cannot be replaced must not come back.
      attempt((storage) => storage.removeItem(key))
      memory.set(key, text)
    },
    remove(key: string) {
      memory.delete(key)
      attempt((storage) => storage.removeItem(key))
    },
    clear() {
      memory.clear()
      attempt((storage) => storage.clear())
    },
  }
}

export type Lasting = ReturnType<typeof lasting>

/** What outlives the page: the session and a few preferences. */
export const device = lasting(() => localStorage)
/** What belongs to this tab. */
export const tab = lasting(() => sessionStorage)

/** A record kept as JSON, or nothing when it is missing or damaged. */
export function storedRecord<T extends object>(key: string, storage = device): T | undefined {
  try {
    const value: unknown = JSON.parse(storage.get(key) ?? 'null')
    return value && typeof value === 'object' ? (value as T) : undefined
  } catch {
    return undefined
  }
}
