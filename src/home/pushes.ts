import { takeArrival } from '@/shell/arrival'
import { runtime, whenRuntimeReady } from '@/shell/host/plus'
import { goMessageLink } from '@/shell/messageLinks'
import { alert } from '@/shell/notice'
import { sameId, signedIn, useSession } from '@/shell/session'

/** What was opened from outside opens once, above Home. Whose company it belongs to is for the user to choose. */
export function openArrival() {
  const link = signedIn() && takeArrival()
  if (!link) return
  const orgId = new URLSearchParams(link).get('orgId')
  if (link.startsWith('#')) location.hash = link
  else if (orgId && !sameId(orgId, useSession().currentUser.orgId)) void alert('该单据属于其他公司，请切换公司后再打开链接')
  else void goMessageLink(link)
}

let following = false

/** Once Home has been shown, a tapped push opens what it is about, whichever screen is open. */
export function followPushes() {
  if (following) return
  following = true
  whenRuntimeReady(() => runtime()?.push?.addEventListener?.('click', openArrival))
}
