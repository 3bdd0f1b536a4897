import { runtime, whenRuntimeReady } from '@/shell/host/plus'
import { goMessageLink } from '@/shell/messageLinks'
import { alert } from '@/shell/notice'
import { useSession } from '@/shell/session'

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

/** A document that somebody has shared opens once, above Home. Whose company it belongs to is for the user to choose. */
export function openSharedLink() {
  const address = new URL(location.href)
  const { search, searchParams } = address
  if (!searchParams.has('link')) return
  const orgId = searchParams.get('orgId')
  searchParams.delete('link')
  history.replaceState(history.state, '', address)
  if (orgId && orgId !== String(useSession().currentUser.orgId)) void alert('该单据属于其他公司，请切换公司后再打开链接')
  else void goMessageLink(search)
}
