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

function keep(storage: Storage, key: string, text?: string | null) {
  if (text === undefined || text === null) storage.removeItem(key)
  else storage.setItem(key, text)
}

/** Signing in and switching the company both end here: the one place that writes a session. */
export function applySession(user: LoginUser) {
  const record = JSON.stringify(user)
  keep(localStorage, 'token', user.token)
  keep(localStorage, 'userpermissions', JSON.stringify(user.permissions ?? []))
  keep(localStorage, 'userId', String(user.id))
  for (const key of ['currentUser', ...PARTY_KEYS]) keep(localStorage, key, record)
  for (const flag of flagKeys) keep(localStorage, flag, flagText(flag, user))
  restoreSession()
}

/** Changes the signed-in user's own record, also for the next start. */
export function updateUser(fields: Partial<LoginUser>) {
  const currentUser = { ...signIn.state.currentUser, ...fields }
  keep(localStorage, 'currentUser', JSON.stringify(currentUser))
  signIn.UserUpdateCurrentUser({ currentUser })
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
  for (const key of ['token', 'userpermissions', ...flagKeys]) keep(sessionStorage, key, localStorage.getItem(key))
  signIn.UserUpdateToken({ token })
  const user = storedRecord<LoginUser>('currentUser')
  if (!user) return
  signIn.UserUpdateCurrentUser({ currentUser: user })
  signIn.UserUpdateUserId({ userId: user.id })
  signIn.CorpIdUpdate({ corpId: user.mainCorpId ?? '' })
  presetFields(Object.fromEntries(PARTY_KEYS.map((key) => [key, user])))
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
