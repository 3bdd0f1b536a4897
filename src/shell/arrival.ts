import { tab } from './storage'

/*
 * Deep links: shared links, push messages and typed addresses. A link is stored until the server has accepted the session in
 * which it was opened. If that session has expired, Home opens the link after the next sign-in.
 */
const KEY = 'link'
/** Set once the link has been opened, so that a reload does not open it again. The end of the session clears it. */
const OPENED = 'linkOpened'

export function saveDeepLink(link: string, opened = false) {
  tab.set(KEY, link)
  if (opened) tab.set(OPENED, '1')
  else tab.remove(OPENED)
}

/** Moves a shared link out of the page's address, so that a later step back to that address does not open it again. */
export function saveLinkOfPage() {
  const address = new URL(location.href)
  if (!address.searchParams.has('link')) return
  saveDeepLink(address.search)
  address.searchParams.delete('link')
  history.replaceState(history.state, '', address)
}

/** Returns the link that still has to be opened, and marks it as opened. */
export function takeDeepLink() {
  if (tab.get(OPENED)) return undefined
  tab.set(OPENED, '1')
  return tab.get(KEY)
}

/** Called when the server has accepted the session: an opened link is no longer needed. */
export function forgetOpenedLink() {
  if (tab.get(OPENED)) tab.remove(KEY)
}

/** Clears this tab's storage at the end of a session, but keeps the deep link for the next sign-in. */
export function clearTab() {
  const link = tab.get(KEY)
  tab.clear()
  if (link) tab.set(KEY, link)
}
