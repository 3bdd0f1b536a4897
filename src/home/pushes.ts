import { takeDeepLink } from '@/shell/arrival'
import { runtime, whenRuntimeReady } from '@/shell/host/plus'
import { goMessageLink } from '@/shell/messageLinks'
import { alert } from '@/shell/notice'
import { sameId, signedIn, useSession } from '@/shell/session'

/** Opens a pending deep link once, above Home. If it belongs to another company, the user has to switch first. */
export function openArrival() {
  const link = signedIn() && takeDeepLink()
  if (!link) return
  const orgId = new URLSearchParams(link).get('orgId')
  if (link.startsWith('#')) location.hash = link
  else if (orgId && !sameId(orgId, useSession().currentUser.orgId)) void alert('该单据属于其他公司，请切换公司后再打开链接')
  else void goMessageLink(link)
}

let following = false

/** Opens the deep link of a push notification when the user taps it, on any screen. Registers the listener only once. */
export function followPushes() {
  if (following) return
  following = true
  whenRuntimeReady(() => runtime()?.push?.addEventListener?.('click', openArrival))
}
