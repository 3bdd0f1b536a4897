import type { Right } from '../../src/shell/rightsTable'
import { at, now } from './clock'
import { Refusal, refuse } from './refusal'
import { ACTIVE, companyOf, employee, person, type Company, type Employee } from './people'
import { permissionsOf } from './permissions'
import { personIdOf } from './sessions'
import { transaction } from './undo'

/** Parameters of a request, without the token. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Body = Record<string, any>

export interface Call {
  user: Employee
  company: Company
  body: Body
  /** Session token, only for operations that manage sessions. */
  token: string
  can(permission: Right): boolean
}

/** The acting user and the current company. */
export type Who = Pick<Call, 'company' | 'user'>

interface OpenCall {
  body: Body
  token: string
}

/** Marks an operation that needs no session. */
export const anyone = Symbol('anyone')

/** A permission, or several of which one is enough, or a function that refuses users without access. */
type Permission = Right | readonly Right[] | ((call: Call) => void)
type Run = (call: Call) => unknown

interface Register {
  (path: string, run: Run): void
  (path: string, needs: Permission, run: Run): void
  (path: string, needs: typeof anyone, run: (call: OpenCall) => unknown): void
}

const operations = new Map<string, { needs?: Permission | typeof anyone; run: Run }>()

const register = (method: string): Register => (path: string, first: unknown, second?: unknown) => {
  const name = `${method} ${path}`
  if (operations.has(name)) throw new Error(`${name} is registered twice`)
  const needs = second ? (first as Permission | typeof anyone) : undefined
  operations.set(name, { needs, run: (second ?? first) as Run })
}

/** Registers an operation. Its return value becomes `data` of the response. */
export const post = register('POST')
export const get = register('GET')

class Reply {
  constructor(readonly message: string, readonly data: unknown) {}
}

/** A response with a custom success message. */
export const reply = (message: string, data: unknown = null) => new Reply(message, data)

export interface Envelope {
  status: number
  message: string
  data: unknown
}

/** Operations that return the current company. They accept any company id, since the app uses them to update an outdated one. */
const ANY_COMPANY = ['/api/sys/selectSignOrg', '/api/sys/switchOrg']

/** Returns the user of a session, with the current company and permissions. Refuses if the app still uses another company. */
export function callerOf(token: unknown, orgId: unknown, path = ''): Omit<Call, 'body' | 'token'> {
  const id = personIdOf(token)
  if (!id) refuse(401, '登录已失效，请重新登录')
  const company = companyOf(person(id)?.orgId)
  const user = company && employee(company, id)
  if (!ANY_COMPANY.includes(path) && Number(orgId || 0) !== (company?.orgId ?? 0)) {
    refuse(218, '当前操作公司已切换,请重新登录')
  }
  if (!user || user.status !== ACTIVE) refuse('您还没有可用的账套')
  const permissions = permissionsOf(user.roleCode)
  return { user, company, can: (permission) => permissions.includes(permission) }
}

let keeper: Keeper | undefined
/** Who may delete attachments stored by the running operation: its user, and anyone with one of the permissions it needs. */
export const currentKeeper = () => keeper

export interface Keeper {
  userId: number
  rights: readonly Right[]
}

/** Runs a function that stores attachments. The user, or anyone with one of the permissions, may delete them later. */
export function ownedBy<T>(user: Employee | undefined, rights: readonly Right[], store: () => T) {
  const outer = keeper
  keeper = user && { userId: user.id, rights }
  try {
    return store()
  } finally {
    keeper = outer
  }
}

function run(name: string, call: Call): Envelope {
  const operation = operations.get(name)
  if (!operation) {
    console.warn(`There is no operation ${name}`)
    refuse(404, `没有这项服务：${name}`)
  }
  const { needs } = operation
  const rights = typeof needs === 'string' ? [needs] : typeof needs === 'object' ? needs : []
  if (rights.length && !rights.some(call.can)) refuse('您无此权限')
  if (typeof needs === 'function') needs(call)
  // All records of an operation get the same time. An error rolls back all its changes.
  const result = at(now(), () => ownedBy(call.user, rights, () => transaction(() => operation.run(call))))
  return result instanceof Reply
    ? { status: 200, message: result.message, data: result.data }
    : { status: 200, message: '操作成功', data: result ?? null }
}

export function answer(method: string, path: string, { token, ...body }: Body, orgId: unknown): Envelope {
  const name = `${method} ${path}`
  try {
    const caller = operations.get(name)?.needs === anyone ? undefined : callerOf(token, orgId, path)
    return run(name, { ...(caller as Call), body, token: String(token ?? '') })
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, message: error.message, data: error.data }
    console.error(`${name} failed:`, error)
    return { status: 500, message: '服务器出错了，请稍后再试', data: null }
  }
}

/** Runs an operation as a user without a request, to create demo data. A refusal is thrown as an error. */
export function perform<T = unknown>(company: Company, user: Employee, path: string, body: Body = {}) {
  const permissions = permissionsOf(user.roleCode)
  const can = (permission: Right) => permissions.includes(permission)
  return run(`POST ${path}`, { company, user, can, body: JSON.parse(JSON.stringify(body)), token: '' }).data as T
}
