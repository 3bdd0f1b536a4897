import { employees, withRole, type Company } from '../people'
import { table } from '../store'

/** Step types: below 7 a fixed approver, 7 anyone with a role, above 7 a slot for which the submitter chooses approvers. */
export const FIXED = 1
export const ADDED = 5
export const ROLE = 7
export const SLOT = 8

export interface FlowNode {
  verifierId: number
  type: number
  /** Name of the role or slot. */
  name?: string
  userId?: number
  roles?: string[]
}

export interface Flow {
  flowId: number
  category: number
  /** Restricts the flow to one sub-kind. */
  tabType?: string
  /** Minimum amount. */
  from: number
  nodes: FlowNode[]
  /** User ids of the copy recipients. */
  copies: number[]
}

export const flows = table<Flow, 'flowId'>('flowId')

/** Selects a flow. One for the sub-kind takes precedence over a general one, then the highest minimum amount. */
export function flowFor(company: Company, category: unknown, tabType: unknown, amount: unknown): Flow | undefined {
  return flows
    .of(company)
    .filter((flow) => flow.category === Number(category))
    .filter((flow) => flow.tabType === undefined || flow.tabType === String(tabType))
    .filter((flow) => flow.from <= Math.abs(Number(amount) || 0))
    .sort((a, b) => Number(b.tabType !== undefined) - Number(a.tabType !== undefined) || b.from - a.from)[0]
}

/** Employees who may approve at a node. */
export function usersAt(company: Company, { userId, roles }: FlowNode) {
  if (roles) return withRole(company, ...roles)
  return employees(company).filter(({ id }) => userId === undefined || id === userId)
}

export const nodeById = (company: Company, verifierId: unknown) =>
  flows.of(company).flatMap(({ nodes }) => nodes).find((node) => node.verifierId === Number(verifierId))
