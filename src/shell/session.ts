import { defineStore } from 'pinia'
import { clearTab } from './arrival'
import { toast } from './notice'
import type { Need } from './rightsTable'
import { entriesOf, FLAGS, type LoginUser, type SessionFlag } from './sessionEntries'
import { device, storedRecord, tab, type SafeStorage } from './storage'
import { emptyStores } from './store'

export type { LoginUser }

const flagKeys = Object.keys(FLAGS) as SessionFlag[]
/** Storage keys that survive signing out, since they belong to the device: finished guides, for example. */
const DEVICE_KEYS = ['cid', 'newerStep', 'newerListStep', 'closeTips', 'deliverCT']

export const useSession = defineStore('session', {
  state: () => ({
    token: undefined as string | undefined,
    currentUser: {} as Partial<LoginUser>,
    userId: undefined as number | undefined,
    corpId: '',
  }),
})

function setOrRemove(storage: SafeStorage, key: string, text?: string | null) {
  if (text === undefined || text === null) storage.remove(key)
  else storage.set(key, text)
}

/** Stores the session after signing in or switching the company. Nothing else writes a whole session. */
export function applySession(user: LoginUser) {
  for (const [key, text] of entriesOf(user)) setOrRemove(device, key, text)
  restoreSession()
}

export const signedIn = () => !!device.get('token')

/** Identifies user and company. Data stored under another owner is never shown. */
export const owner = () => `${useSession().userId} ${useSession().currentUser.orgId}`

/** Whether this tab's session is the stored one. Another tab may have signed in or switched the company since. */
function ownsStoredSession() {
  const { token, currentUser } = useSession()
  return device.get('token') === token && sameId(storedRecord<LoginUser>('currentUser')?.orgId || 0, currentUser.orgId || 0)
}

/** Updates the user's record in this tab and, unless another tab has replaced the session, in the storage. */
export function updateUser(fields: Partial<LoginUser>) {
  const session = useSession()
  const own = ownsStoredSession()
  session.currentUser = { ...session.currentUser, ...fields }
  if (own) setOrRemove(device, 'currentUser', JSON.stringify(session.currentUser))
}

/** Loads the stored session, so that a reload on any screen keeps user and company. */
export function restoreSession() {
  const token = device.get('token')
  if (!token) return
  for (const key of ['token', 'userpermissions', ...flagKeys]) setOrRemove(tab, key, device.get(key))
  const session = useSession()
  session.token = token
  const user = storedRecord<LoginUser>('currentUser')
  if (!user) return
  session.currentUser = user
  session.userId = user.id
  session.corpId = user.mainCorpId ?? ''
}

/** Switches to the session that another tab has started since. Returns false if there is none. */
export function followOtherTab() {
  if (!signedIn() || ownsStoredSession()) return false
  emptyStores()
  restoreSession()
  return true
}

/** Ends the session on this device and clears its storage, except for the keys in `kept`. */
export function clearSession(kept: string[] = []) {
  const entries = kept.map((key) => [key, device.get(key)] as const)
  device.clear()
  clearTab()
  for (const [key, text] of entries) setOrRemove(device, key, text)
  // After the storage, since some stores read their initial state from it.
  emptyStores()
}

export const signOut = () => clearSession(DEVICE_KEYS)

export function can(permission: Need) {
  if (permission === '-1') return true
  const permissions = storedRecord<string[]>('userpermissions', tab)
  return Array.isArray(permissions) && permissions.includes(permission)
}

/** Returns whether the user has a permission, and shows a toast if not. */
export function allowed(permission: Need) {
  const may = can(permission)
  if (!may) toast('您无此权限')
  return may
}

export function flagOn(flag: Exclude<SessionFlag, 'stock'>) {
  return tab.get(flag) === '0'
}

export function stockOn() {
  return tab.get('stock') === '0'
}

/** Administrators and accountants, who may see the company's funds. */
export function inFinance() {
  return ['cjgly', 'cwry'].includes(useSession().currentUser.roleName ?? '')
}

/**
 * Compares ids, which arrive as numbers or as texts. Missing ids are never the same. Where "none" is a valid choice, for example
 * no project, pass 0 for it: `sameId(one || 0, other || 0)`.
 */
export const sameId = (one: unknown, other: unknown) =>
  one !== undefined && one !== null && one !== '' && String(one) === String(other)

export const isMe = (userId: unknown) => sameId(userId, useSession().userId)
