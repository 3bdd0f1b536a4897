import { STOCK_MODULE, type CustomOption, type Role } from '../../src/account/records'
import { now } from './clock'
import type { Call } from './operations'
import { newId, registerState, table } from './store'

export interface Company {
  orgId: number
  orgAbbrName: string
  orgName: string
  /** Parent company, or -1. */
  pid: number
  corpId: string
  status: number
  startPeriod: string
  business: string
  taxCode: string
  bankName: string
  bankAccount: string
  contact: string
  phone: string
  address: string
  createTime: string
  options: CustomOption[]
  /** The user who created the company as a subsidiary within the app. */
  founderId?: number
}

/** A user account. Data that differs by company is in `Membership`. */
export interface Person {
  id: number
  realName: string
  mobile: string
  email: string
  imgUrl: string
  openingBank: string
  bankAccount: string
  /** Salt and hash; missing until the person sets a password. */
  password?: string
  /** The currently selected company. */
  orgId?: number
  /** Industry code that selects the menu for new documents. */
  matterChoose: string
}

interface RolePeriod {
  id: number
  rid: number
  startTime: string
  endTime: string
}

enum StaffStatus {
  ACTIVE = 0,
  DISABLED = 1,
  LEFT = 2,
}
export const { ACTIVE, LEFT } = StaffStatus

interface Membership {
  id: number
  userId: number
  deptId?: number
  leaderId?: number
  /** Role history, the current role first. */
  jsList: RolePeriod[]
  status: StaffStatus
  /** Role in the external invoice service. */
  appRoleId: string
}

export interface Department {
  deptId: number
  deptName: string
  pid: number
  status: number
  dingtalkId: number
}

export const companies = registerState<Company[]>([])
export const people = registerState<Person[]>([])

export const memberships = table<Membership, 'id'>('id')
export const roles = table<Role, 'id'>('id')
export const departments = table<Department, 'deptId'>('deptId')

export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

export const companyOf = (orgId: unknown) => companies.find((company) => company.orgId === Number(orgId))
export const person = (id: unknown) => people.find((one) => one.id === Number(id))
export const nameOf = (id: unknown) => person(id)?.realName ?? ''
export const optionOn = (company: Company, type: number) =>
  company.options.some((option) => option.type === type && option.action === 0)
export const stockOn = (company: Company) => optionOn(company, STOCK_MODULE)

export const membership = (company: Company, userId: unknown) =>
  memberships.of(company).find((one) => one.userId === Number(userId))

/** True if the person is the direct superior of `userId`. */
export const leads = (company: Company, { id }: Pick<Person, 'id'>, userId: unknown) =>
  membership(company, userId)?.leaderId === id

const [OWN, SUBORDINATES] = ['1', '2']

/**
 * Filters list rows by owner, depending on `self` in the request: '1' for the user's own rows, '2' for rows of the user's
 * direct subordinates, anything else for all rows.
 */
export function matchesOwnerFilter(
  call: Pick<Call, 'company' | 'user' | 'body'>, ownerId: number, own = ownerId === call.user.id,
) {
  const { company, user, body } = call
  const self = String(body.self ?? '')
  return self === OWN ? own : self !== SUBORDINATES || leads(company, user, ownerId)
}

function asEmployee(company: Company, one: Membership) {
  const { id, realName, mobile, email, imgUrl, openingBank, bankAccount, matterChoose } = person(one.userId)!
  const role = roles.find(company, one.jsList[0]?.rid)
  return {
    id,
    userId: id,
    realName,
    userName: realName,
    mobile,
    email,
    imgUrl,
    openingBank,
    bankAccount,
    matterChoose,
    deptId: one.deptId,
    deptName: departments.find(company, one.deptId)?.deptName ?? '',
    roleCode: role?.code ?? '',
    roleName: role?.name ?? '',
    /** User id in the host app. */
    dingId: `ding${id}`,
    status: one.status,
  }
}

/** A user with the role and department in one company, as sent to the app. */
export type Employee = ReturnType<typeof asEmployee>

export function employee(company: Company, userId: unknown) {
  const one = membership(company, userId)
  return one && asEmployee(company, one)
}

export const employees = (company: Company) =>
  memberships.of(company).filter((one) => one.status === ACTIVE).map((one) => asEmployee(company, one))

export const withRole = (company: Company, ...codes: string[]) =>
  employees(company).filter((one) => codes.includes(one.roleCode))

/** Assigns a role and ends the previous one. */
export function giveRole(company: Company, one: Membership, code: string) {
  const role = roles.of(company).find((candidate) => candidate.code === code)
  const current = one.jsList[0]
  if (!role || current?.rid === role.id) return
  const startTime = now()
  if (current) current.endTime = startTime
  one.jsList.unshift({ id: newId(), rid: role.id, startTime, endTime: '' })
}
