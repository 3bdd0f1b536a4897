import { tab } from './storage'

/*
 * What is opened from outside: a shared link, a push, an address. It is kept until the server has answered in the session in
 * which it was opened. Where that had ended, Home opens it after the sign-in.
 */
const KEY = 'link'
/** A reload elsewhere does not open it again; only the next session does. */
const OPENED = 'linkOpened'

export function arrive(link: string, opened = false) {
  tab.set(KEY, link)
  if (opened) tab.set(OPENED, '1')
  else tab.remove(OPENED)
}

/** The page's own address forgets a shared link: a later step back to it opens nothing. */
export function arriveByLink() {
  const address = new URL(location.href)
  if (!address.searchParams.has('link')) return
  arrive(address.search)
  address.searchParams.delete('link')
  history.replaceState(history.state, '', address)
}

/** What is still to be opened. Whoever asks opens it. */
export function takeArrival() {
  if (tab.get(OPENED)) return undefined
  tab.set(OPENED, '1')
  return tab.get(KEY)
}

/** The session lives, and what was opened in it has been seen. */
export function settleArrival() {
  if (tab.get(OPENED)) tab.remove(KEY)
}

/** Ends a session in this tab. What arrived belongs to nobody yet. */
export function clearTab() {
  const link = tab.get(KEY)
  tab.clear()
  if (link) tab.set(KEY, link)
}
