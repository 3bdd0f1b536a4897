/*
 * Drives `device` through a localStorage that refuses writes, then through a missing one, which
 * works because the global is looked up on each access.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { device } from './storage'

afterEach(() => vi.unstubAllGlobals())

test('new values are kept in memory if the storage is full or disabled', () => {
  const stored = new Map([['token', 'old']])
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    removeItem: (key: string) => stored.delete(key),
    setItem() {
      throw new DOMException('', 'QuotaExceededError')
    },
  })
  device.set('token', 'new')
  // Size 0 shows that the failed write also removed "old".
  expect([device.get('token'), stored.size]).toEqual(['new', 0])

  vi.stubGlobal('localStorage', undefined)
  device.set('userId', '5')
  expect([device.get('userId'), device.get('cid')]).toEqual(['5', null])
  device.clear()
  expect(device.get('userId')).toBeNull()
})
