/** A browser storage with a fallback to memory, for when the storage is full or disabled. */
function safeStorage(open: () => Storage) {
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
      // Remove the old value, so that it cannot reappear after the failed write.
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

export type SafeStorage = ReturnType<typeof safeStorage>

/** Shared by all tabs and kept after they are closed: the session and a few preferences. */
export const device = safeStorage(() => localStorage)
/** Belongs to this tab and ends with it. */
export const tab = safeStorage(() => sessionStorage)

/** Returns a record that is stored as JSON, or undefined if it is missing or damaged. */
export function storedRecord<T extends object>(key: string, storage = device): T | undefined {
  try {
    const value: unknown = JSON.parse(storage.get(key) ?? 'null')
    return value && typeof value === 'object' ? (value as T) : undefined
  } catch {
    return undefined
  }
}
