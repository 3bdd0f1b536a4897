import { signedIn } from './session'
import { device, storedRecord } from './storage'

/** An answer that has come whole. */
export interface Received {
  status: number
  text: string
}

/** A request that the page itself has sent, long before this code was there. The build says how. */
interface Early {
  request: string
  answer: Promise<Received>
  controller: AbortController
}

declare global {
  interface Window {
    /** By address. */
    ahead?: Record<string, Early | undefined>
  }
}

/** An answer that waits longer for its screen is no longer news. */
const FRESH = 30_000

/** The same request, if it is already on its way. The next start will send it ahead, too, with the token of then. */
export function sentAhead(address: string, request: RequestInit) {
  if (!window.ahead || !signedIn()) return undefined
  const { token: _secret, ...asked } = JSON.parse(request.body as string) as Record<string, unknown>
  device.set('ahead', JSON.stringify({ ...storedRecord('ahead'), [address]: { ...request, body: JSON.stringify(asked) } }))
  const early = window.ahead[address]
  delete window.ahead[address]
  return early?.request === JSON.stringify(request) && performance.now() < FRESH ? early : undefined
}
