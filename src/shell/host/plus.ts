import { saveDeepLink } from '../arrival'
import { device } from '../storage'

/** The parts of the HTML5+ runtime that the app uses. */
interface Runtime {
  navigator?: { setStatusBarBackground?: (colour: string) => void }
  push?: {
    getClientInfo?: () => { clientid?: string }
    addEventListener?: (event: 'receive' | 'click', run: (message: { payload?: unknown }) => void) => void
  }
  webview?: { create: (url: string, id: string, styles: object) => { show: () => void; close: () => void } }
  os?: { name?: string }
  runtime?: { openURL: (url: string) => void }
  android?: {
    runtimeMainActivity: () => { getPackageName: () => string; startActivity: (intent: Intent) => void }
    importClass: (name: 'android.content.Intent') => new () => Intent
  }
}

interface Intent {
  setAction: (action: string) => void
  putExtra: (name: string, value: string) => void
}

export const runtime = () => (window as { plus?: Runtime }).plus

let pushClient = device.get('cid')

/** The push id of this device. It survives clearing the storage. */
export const appCid = () => device.get('cid') ?? pushClient

/** Calls `run` once the runtime is ready. Outside the app package, it never is. */
export function whenRuntimeReady(run: () => void) {
  if (runtime()) run()
  else document.addEventListener('plusready', run, { once: true })
}

export function startRuntime() {
  const plus = runtime()
  plus?.navigator?.setStatusBarBackground?.('#26a2ff')
  const clientId = plus?.push?.getClientInfo?.().clientid
  if (clientId) {
    pushClient = clientId
    device.set('cid', clientId)
  }
  plus?.push?.addEventListener?.('click', ({ payload }) => {
    if (typeof payload === 'string') saveDeepLink(payload)
  })
  // Silent pushes contain nothing for the user.
  plus?.push?.addEventListener?.('receive', (message) => console.log(message))
}
