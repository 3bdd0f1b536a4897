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
export const FLAGS = {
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

export type SessionFlag = keyof typeof FLAGS

/** Further copies of the user's record that belong to what is stored. No screen reads them. */
const COPY_KEYS = ['otherSOCustomer', 'expenseOrderBxr', 'expenseOrderReciver']

/** The text of a flag: "0" for on, empty for off; the stock module's is its action, "1" for off. */
function flagText(flag: SessionFlag, user: LoginUser) {
  const action = user.customOptions?.find((option) => option.type === FLAGS[flag])?.action
  if (action === undefined || action === null) return undefined
  return flag !== 'stock' && String(action) === '1' ? '' : String(action)
}

/** What the device keeps of whoever has signed in. What has no text is not kept. */
export const entriesOf = (user: LoginUser): [key: string, text: string | undefined][] => [
  ['token', user.token],
  ['userpermissions', JSON.stringify(user.permissions ?? [])],
  ['userId', String(user.id)],
  ...['currentUser', ...COPY_KEYS].map((key): [string, string] => [key, JSON.stringify(user)]),
  ...(Object.keys(FLAGS) as SessionFlag[]).map((flag): [string, string | undefined] => [flag, flagText(flag, user)]),
]
