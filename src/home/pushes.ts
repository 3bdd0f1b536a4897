import { runtime, whenRuntimeReady } from '@/shell/host/plus'
import { goMessageLink } from '@/shell/messageLinks'

let following = false

/** Once Home has been shown, a tapped push opens what it is about, whichever screen is open. */
export function followPushes() {
  if (following) return
  following = true
  whenRuntimeReady(() => {
    runtime()?.push?.addEventListener?.('click', ({ payload }) => {
      if (typeof payload === 'string') void goMessageLink(payload)
    })
  })
}
