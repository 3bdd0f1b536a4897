import { recordOf, type Envelope } from '@/shell/http'
import { owner } from '@/shell/session'
import { device, storedRecord } from '@/shell/storage'

interface Kept extends Envelope {
  /** Whose it is. */
  owner?: string
}

/** Has what Home shows wait for the next visit. */
export function keep(key: string, data: object) {
  device.set(key, JSON.stringify({ status: 200, message: '', data, owner: owner() } satisfies Kept))
}

/** What the last visit of this user in this company has kept. */
export function kept<T extends object>(key: string) {
  const found = storedRecord<Kept>(key)
  return found?.owner === owner() ? recordOf<T>(found.data) : undefined
}
