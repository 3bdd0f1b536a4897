import { employees, withRole, type Company } from '../people'
import { table } from '../store'

/** Below 7 one fixed approver, 7 anyone of a role, above 7 a slot whose people the submitter chooses. */
export const FIXED = 1
export const ADDED = 5
export const ROLE = 7
export const SLOT = 8

export interface FlowNode {
  verifierId: number
  type: number
  /** What a role or a slot is called. */
  name?: string
  userId?: number
  roles?: string[]
}

export interface Flow {
  flowId: number
  category: number
  /** Only for this sub-kind; for all without it. */
  tabType?: string
  /** From this amount on. */
  from: number
  nodes: FlowNode[]
  /** Who gets a copy. */
  copies: number[]
}

export const flows = table<Flow, 'flowId'>('flowId')

/** The flow of a document: one for its sub-kind goes before one for all, one for its amount before a lower one. */
export function flowFor(company: Company, category: unknown, tabType: unknown, amount: unknown): Flow | undefined {
  return flows
    .of(company)
    .filter((flow) => flow.category === Number(category))
    .filter((flow) => flow.tabType === undefined || flow.tabType === String(tabType))
    .filter((flow) => flow.from <= Math.abs(Number(amount) || 0))
    .sort((a, b) => Number(b.tabType !== undefined) - Number(a.tabType !== undefined) || b.from - a.from)[0]
}

/** Who may approve at a node. */
export function usersAt(company: Company, { userId, roles }: FlowNode) {
  if (roles) return withRole(company, ...roles)
  return employees(company).filter(({ id }) => userId === undefined || id === userId)
}

export const nodeById = (company: Company, verifierId: unknown) =>
  flows.of(company).flatMap(({ nodes }) => nodes).find((node) => node.verifierId === Number(verifierId))
