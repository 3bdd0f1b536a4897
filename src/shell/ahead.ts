import { signedIn } from './session'
import { device, storedRecord } from './storage'

/** A response whose body has been read. */
export interface TextResponse {
  status: number
  text: string
}

/** A request that a script in the page's head has sent before the app's code was loaded: see `build/firstScreens.ts`. */
interface Prefetched {
  request: string
  answer: Promise<TextResponse>
  controller: AbortController
}

declare global {
  interface Window {
    /** Prefetched requests by address. */
    ahead?: Record<string, Prefetched | undefined>
  }
}

/** Prefetched answers are stale this many milliseconds after the page has started to load. */
const MAX_AGE = 30_000

/**
 * Returns the prefetched request if it equals `request`. Also stores `request` without its token, so that the next start
 * prefetches it.
 */
export function takePrefetched(address: string, request: RequestInit) {
  if (!window.ahead || !signedIn()) return undefined
  const { token: _secret, ...params } = JSON.parse(request.body as string) as Record<string, unknown>
  device.set('ahead', JSON.stringify({ ...storedRecord('ahead'), [address]: { ...request, body: JSON.stringify(params) } }))
  const prefetched = window.ahead[address]
  delete window.ahead[address]
  return prefetched?.request === JSON.stringify(request) && performance.now() < MAX_AGE ? prefetched : undefined
}
