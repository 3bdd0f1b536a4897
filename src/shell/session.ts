import { defineStore } from 'pinia'
import { clearTab } from './arrival'
import { toast } from './notice'
import type { Need } from './rightsTable'
import { entriesOf, FLAGS, type LoginUser, type SessionFlag } from './sessionEntries'
import { device, storedRecord, tab, type Lasting } from './storage'
import { emptyStores } from './store'

export type { LoginUser }

const flagKeys = Object.keys(FLAGS) as SessionFlag[]
/** What belongs to the device, not to the user. */
const DEVICE_KEYS = ['cid', 'newerStep', 'newerListStep', 'closeTips', 'deliverCT']

export const useSession = defineStore('session', {
  state: () => ({
    token: undefined as string | undefined,
    currentUser: {} as Partial<LoginUser>,
    userId: undefined as number | undefined,
    corpId: '',
  }),
})

function keep(storage: Lasting, key: string, text?: string | null) {
  if (text === undefined || text === null) storage.remove(key)
  else storage.set(key, text)
}

/** Signing in and switching the company both end here: the one place that writes a session. */
export function applySession(user: LoginUser) {
  for (const [key, text] of entriesOf(user)) keep(device, key, text)
  restoreSession()
}

export const signedIn = () => !!device.get('token')

/** Who works here, and for which company: what belongs to them is shown to nobody else. */
export const owner = () => `${useSession().userId} ${useSession().currentUser.orgId}`

/** Whether the session that is stored is this tab's. Another tab may have signed in or switched the company meanwhile. */
function isOwn() {
  const { token, currentUser } = useSession()
  return device.get('token') === token && sameId(storedRecord<LoginUser>('currentUser')?.orgId || 0, currentUser.orgId || 0)
}

/** Changes the signed-in user's own record, also for the next start. */
export function updateUser(fields: Partial<LoginUser>) {
  const session = useSession()
  const own = isOwn()
  session.currentUser = { ...session.currentUser, ...fields }
  if (own) keep(device, 'currentUser', JSON.stringify(session.currentUser))
}

/** Takes up the stored session, so that a reload on any screen keeps user and company. */
export function restoreSession() {
  const token = device.get('token')
  if (!token) return
  for (const key of ['token', 'userpermissions', ...flagKeys]) keep(tab, key, device.get(key))
  const session = useSession()
  session.token = token
  const user = storedRecord<LoginUser>('currentUser')
  if (!user) return
  session.currentUser = user
  session.userId = user.id
  session.corpId = user.mainCorpId ?? ''
}

/** Takes up the session that another tab has begun meanwhile, if there is one. */
export function followOtherTab() {
  if (!signedIn() || isOwn()) return false
  emptyStores()
  restoreSession()
  return true
}

/** Ends the session on this device: nothing stays for the next user but these keys. */
export function clearSession(kept: string[] = []) {
  const entries = kept.map((key) => [key, device.get(key)] as const)
  device.clear()
  clearTab()
  for (const [key, text] of entries) keep(device, key, text)
  // Some begin with what the device knows.
  emptyStores()
}

/** Guides that were finished stay so. */
export const signOut = () => clearSession(DEVICE_KEYS)

export function can(permission: Need) {
  if (permission === '-1') return true
  const permissions = storedRecord<string[]>('userpermissions', tab)
  return Array.isArray(permissions) && permissions.includes(permission)
}

/** Whether the user may; says so when not. */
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

/** Administrators and accountants: whoever may know what the company has. */
export function inFinance() {
  return ['cjgly', 'cwry'].includes(useSession().currentUser.roleName ?? '')
}

/**
 * Ids arrive as numbers and as texts. Where there is none, nothing is the same; where that is a choice of its own, as no project
 * is, both sides name it: `sameId(one || 0, other || 0)`.
 */
export const sameId = (one: unknown, other: unknown) =>
  one !== undefined && one !== null && one !== '' && String(one) === String(other)

export const isMe = (userId: unknown) => sameId(userId, useSession().userId)
