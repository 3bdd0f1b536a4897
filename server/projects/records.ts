import {
  ENDED, RUNNING, type BudgetStatus, type ExpensePlan, type Origin, type PeriodKind, type ProjectStatus,
} from '../../src/projects/records'
import { now, table, type Attachment, type Company } from '../core'

export interface Project {
  projectId: number
  projectNo: string
  projectName: string
  groupId?: number
  /** Creator, person in charge and team. */
  userId: number
  responsibleId?: number
  memberUser: number[]
  introduction: string
  fjList?: Attachment[]
  status: ProjectStatus
  /** What it becomes once it is approved. */
  finished?: boolean
  /** A change of it waits or was refused; meanwhile documents still choose it. */
  inUse?: boolean
  system: Origin
  createTime: string
}

interface ProjectGroup {
  groupId: number
  groupCode: string
  groupName: string
  introduction: string
  fjList?: Attachment[]
  userId: number
  status: ProjectStatus
  createTime: string
}

export interface Period {
  index: number
  amount: number
  beginTime: string
  endTime: string
}

/** What one type of expense may cost in the periods of a span, or all of them together. */
export interface Item {
  id: number
  expenditureId?: number
  /** Documents may go over it if their users say so. */
  excessSubmit: boolean
  periods: Period[]
}

export interface Span {
  id: number
  /** What it is divided into. */
  budgetType: PeriodKind
  budgetYearBegin: string
  budgetYearEnd: string
  items: Item[]
}

/** One version of a budget. */
export interface Budget {
  id: number
  /** The same in all versions of one budget: the id of the first. */
  firstId: number
  version: number
  /** Another version has taken its place. */
  replaced: boolean
  status: BudgetStatus
  summary: string
  editor: number
  editDate: string
  projectId?: number
  projectName: string
  incomeAmount: number
  budgetType: ExpensePlan
  spans: Span[]
  remarks: string
  fjList: Attachment[]
}

export const projects = table<Project, 'projectId'>('projectId')
export const projectGroups = table<ProjectGroup, 'groupId'>('groupId')
export const budgets = table<Budget, 'id'>('id')

export const endOf = ({ spans }: Budget) => spans.map(({ budgetYearEnd }) => budgetYearEnd).sort().pop() ?? ''

/** Running budgets end by themselves. */
export const statusOf = (budget: Budget) => (budget.status === RUNNING && endOf(budget) < now() ? ENDED : budget.status)

/** The budget that a project has, whatever becomes of it until its end. */
export const budgetOf = (company: Company, projectId?: number) =>
  budgets.of(company).find((one) => !!projectId && one.projectId === projectId && !one.replaced && endOf(one) >= now())
