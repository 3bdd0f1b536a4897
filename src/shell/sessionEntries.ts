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

/** Company options that screens read: storage key and option type. */
export const FLAGS = {
  /** Partners have sub-accounts. */
  showSub: 8,
  /** Documents require a project. */
  project: 9,
  /** Contracts are delivered automatically. */
  zdjf: 4,
  /** Users cannot add approvers to those of the approval flow. */
  isAddsp: 16,
  /** A new sales contract can create its own project. */
  isAutoProject: 15,
  /** Contracts without tax can be invoiced. */
  isOpenInvoice: 10,
  /** The stock module. */
  stock: 100,
} as const

export type SessionFlag = keyof typeof FLAGS

/** Storage keys with further copies of the user's record. They are part of the stored data, though no screen reads them. */
const COPY_KEYS = ['otherSOCustomer', 'expenseOrderBxr', 'expenseOrderReciver']

/** Stored value of an option: "0" for on, "" for off. For the stock module, "1" is off. */
function flagText(flag: SessionFlag, user: LoginUser) {
  const action = user.customOptions?.find((option) => option.type === FLAGS[flag])?.action
  if (action === undefined || action === null) return undefined
  return flag !== 'stock' && String(action) === '1' ? '' : String(action)
}

/** Storage entries of the signed-in user. Entries without a text are removed. */
export const entriesOf = (user: LoginUser): [key: string, text: string | undefined][] => [
  ['token', user.token],
  ['userpermissions', JSON.stringify(user.permissions ?? [])],
  ['userId', String(user.id)],
  ...['currentUser', ...COPY_KEYS].map((key): [string, string] => [key, JSON.stringify(user)]),
  ...(Object.keys(FLAGS) as SessionFlag[]).map((flag): [string, string | undefined] => [flag, flagText(flag, user)]),
]
