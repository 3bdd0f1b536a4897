import { settings } from './settings'
import { storedRecord } from './storage'
import { defineSlice, presetFields, resetDrafts } from './store'
import { toast } from './notice'

/** A company option: action 0 is on, 1 is off. */
export interface CustomOption {
  type: number
  action: number | string
}

export interface LoginUser {
  id: number
  token: string
  orgId: number | string | null
  mainCorpId?: string
  orgAbbrName?: string
  realName: string
  /** The code of the role, not its name. */
  roleName: string
  deptId?: number
  deptName?: string
  mobile?: string
  imgUrl?: string
  permissions: string[]
  customOptions: CustomOption[]
}

const FLAGS = {
  showSub: 8,
  project: 9,
  zdjf: 4,
  isAddsp: 16,
  isAutoProject: 15,
  isOpenInvoice: 10,
  stock: 100,
} as const

export type SessionFlag = keyof typeof FLAGS

const flagKeys = Object.keys(FLAGS) as SessionFlag[]
/** The advance and expense forms start from these copies of the user's record. */
const PARTY_KEYS = ['otherSOCustomer', 'expenseOrderBxr', 'expenseOrderReciver']
/** What belongs to the device, not to the user. */
const DEVICE_KEYS = ['cid', 'newerStep', 'newerListStep', 'closeTips', 'deliverCT']

export const signIn = defineSlice(
  () => ({
    token: undefined as string | undefined,
    currentUser: {} as Partial<LoginUser>,
    userId: undefined as number | undefined,
    corpId: '',
    openToken: settings.serviceToken,
  }),
  {
    UserUpdateToken: 'token',
    UserUpdateCurrentUser: 'currentUser',
    UserUpdateUserId: 'userId',
    CorpIdUpdate: 'corpId',
  },
)

/** The text of a flag: "0" for on, empty for off; the stock module's is its action, "1" for off. */
function flagText(flag: SessionFlag, user: LoginUser) {
  const action = user.customOptions?.find((option) => option.type === FLAGS[flag])?.action
  if (action === undefined || action === null) return undefined
  return flag !== 'stock' && String(action) === '1' ? '' : String(action)
}

function take(user: LoginUser) {
  signIn.UserUpdateToken({ token: user.token })
  signIn.UserUpdateCurrentUser({ currentUser: user })
  signIn.UserUpdateUserId({ userId: user.id })
  signIn.CorpIdUpdate({ corpId: user.mainCorpId ?? '' })
  presetFields(Object.fromEntries(PARTY_KEYS.map((key) => [key, user])))
}

/** Signing in and switching the company both end here: the one place that writes a session. */
export function applySession(user: LoginUser) {
  const record = JSON.stringify(user)
  const kept: Record<string, string | undefined> = {
    token: user.token,
    userpermissions: JSON.stringify(user.permissions ?? []),
  }
  for (const flag of flagKeys) kept[flag] = flagText(flag, user)
  for (const storage of [sessionStorage, localStorage]) {
    for (const [key, text] of Object.entries(kept)) {
      if (text === undefined) storage.removeItem(key)
      else storage.setItem(key, text)
    }
  }
  localStorage.setItem('currentUser', record)
  localStorage.setItem('userId', String(user.id))
  for (const key of PARTY_KEYS) localStorage.setItem(key, record)
  take(user)
}

/** Signing out keeps the markers of the device, such as guides that were finished. */
export function signOut() {
  const markers = DEVICE_KEYS.map((key) => [key, localStorage.getItem(key)] as const)
  clearSession()
  for (const [key, text] of markers) if (text !== null) localStorage.setItem(key, text)
}

export const signedIn = () => !!localStorage.getItem('token')

/** Takes up the stored session, so that a reload on any screen keeps user and company. */
export function restoreSession() {
  const token = localStorage.getItem('token')
  if (!token) return
  for (const key of ['token', 'userpermissions', ...flagKeys]) {
    const text = localStorage.getItem(key)
    if (text !== null) sessionStorage.setItem(key, text)
  }
  const user = storedRecord<LoginUser>('currentUser')
  if (user) take({ ...user, token })
  else signIn.UserUpdateToken({ token })
}

/** Ends the session on this device: nothing of the user stays for the next one. */
export function clearSession() {
  localStorage.clear()
  sessionStorage.clear()
  signIn.UserUpdateToken()
  signIn.UserUpdateCurrentUser({ currentUser: {} })
  signIn.UserUpdateUserId()
  signIn.CorpIdUpdate({ corpId: '' })
  resetDrafts()
  presetFields(Object.fromEntries(PARTY_KEYS.map((key) => [key, {}])))
}

export function can(permission: string) {
  if (permission === '-1') return true
  const permissions = storedRecord<string[]>('userpermissions', sessionStorage)
  return Array.isArray(permissions) && permissions.includes(permission)
}

/** Whether the user may; says so when not. */
export function allowed(permission: string) {
  const may = can(permission)
  if (!may) toast('您无此权限')
  return may
}

export function flagOn(flag: Exclude<SessionFlag, 'stock'>) {
  return sessionStorage.getItem(flag) === '0'
}

export function stockOn() {
  return sessionStorage.getItem('stock') === '0'
}

/** Ids arrive as numbers and as texts. */
export function isMe(userId: unknown) {
  return userId !== undefined && userId !== null && String(userId) === String(signIn.state.userId)
}
