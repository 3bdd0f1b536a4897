import { defineStore } from 'pinia'
import { toast } from './notice'
import type { Need } from './rightsTable'
import { device, storedRecord, tab, type Lasting } from './storage'
import { emptyStores } from './store'

/** A company option: action 0 is on, 1 is off. */
interface CustomOption {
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

/** Options that screens ask for, each kept under its name here: the type of the option. */
const FLAGS = {
  /** Partners have sub-accounts. */
  showSub: 8,
  /** Documents have to name a project. */
  project: 9,
  /** Contracts are delivered by themselves. */
  zdjf: 4,
  /** Nobody adds approvers to those of the flow. */
  isAddsp: 16,
  /** A sales contract can get a project of its own. */
  isAutoProject: 15,
  /** Contracts without tax can be invoiced. */
  isOpenInvoice: 10,
  /** The stock module. */
  stock: 100,
} as const

type SessionFlag = keyof typeof FLAGS

const flagKeys = Object.keys(FLAGS) as SessionFlag[]
/** Further copies of the user's record that belong to what is stored. No screen reads them. */
const COPY_KEYS = ['otherSOCustomer', 'expenseOrderBxr', 'expenseOrderReciver']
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

/** The text of a flag: "0" for on, empty for off; the stock module's is its action, "1" for off. */
function flagText(flag: SessionFlag, user: LoginUser) {
  const action = user.customOptions?.find((option) => option.type === FLAGS[flag])?.action
  if (action === undefined || action === null) return undefined
  return flag !== 'stock' && String(action) === '1' ? '' : String(action)
}

function keep(storage: Lasting, key: string, text?: string | null) {
  if (text === undefined || text === null) storage.remove(key)
  else storage.set(key, text)
}

/** Signing in and switching the company both end here: the one place that writes a session. */
export function applySession(user: LoginUser) {
  const record = JSON.stringify(user)
  keep(device, 'token', user.token)
  keep(device, 'userpermissions', JSON.stringify(user.permissions ?? []))
  keep(device, 'userId', String(user.id))
  for (const key of ['currentUser', ...COPY_KEYS]) keep(device, key, record)
  for (const flag of flagKeys) keep(device, flag, flagText(flag, user))
  restoreSession()
}

export const signedIn = () => !!device.get('token')

/** Whether the session that is stored is this tab's. Another tab may have signed in or switched the company meanwhile. */
function isOwn() {
  const { token, currentUser } = useSession()
  return device.get('token') === token && String(storedRecord<LoginUser>('currentUser')?.orgId) === String(currentUser.orgId)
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

/** Ends the session on this device: nothing of the user stays for the next one. */
export function clearSession() {
  device.clear()
  tab.clear()
  emptyStores()
}

/** Signing out keeps the markers of the device, such as guides that were finished. */
export function signOut() {
  const markers = DEVICE_KEYS.map((key) => [key, device.get(key)] as const)
  clearSession()
  for (const [key, text] of markers) if (text !== null) device.set(key, text)
}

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

/** Ids arrive as numbers and as texts. */
export function isMe(userId: unknown) {
  return userId !== undefined && userId !== null && String(userId) === String(useSession().userId)
}
