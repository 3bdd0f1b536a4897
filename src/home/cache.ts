import { recordOf, type Envelope } from '@/shell/http'
import { owner } from '@/shell/session'
import { device, storedRecord } from '@/shell/storage'

interface Kept extends Envelope {
  /** User and company that the data belongs to. */
  owner?: string
}

/** Caches data of Home on the device, to show it at once on the next visit. */
export function cache(key: string, data: object) {
  device.set(key, JSON.stringify({ status: 200, message: '', data, owner: owner() } satisfies Kept))
}

/** Returns the cached data if it belongs to the current user and company. */
export function cached<T extends object>(key: string) {
  const found = storedRecord<Kept>(key)
  return found?.owner === owner() ? recordOf<T>(found.data) : undefined
}
