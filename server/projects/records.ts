import {
  ENDED, RUNNING, type BudgetStatus, type ExpensePlan, type Origin, type PeriodKind, type ProjectStatus,
} from '../../src/projects/records'
import { now, table, type Attachment, type Company } from '../core'

export interface Project {
  projectId: number
  projectNo: string
  projectName: string
  groupId?: number
  /** The creator. */
  userId: number
  responsibleId?: number
  memberUser: number[]
  introduction: string
  fjList?: Attachment[]
  status: ProjectStatus
  /** The project will be FINISHED instead of OPEN once it is approved. */
  finished?: boolean
  /** Documents can still choose the project, since it was open before the change that is in approval or rejected. */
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

/** The planned amounts of one expense type, or of all types together, for the periods of a span. */
export interface Item {
  id: number
  expenditureId?: number
  /** Documents may exceed the amounts if their users confirm it. */
  excessSubmit: boolean
  periods: Period[]
}

export interface Span {
  id: number
  /** The length of its periods. */
  budgetType: PeriodKind
  budgetYearBegin: string
  budgetYearEnd: string
  items: Item[]
}

/** One version of a budget. */
export interface Budget {
  id: number
  /** The id of the first version, which is the same in all versions of a budget. */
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

/** The current status: a running budget has ended when its last day is over. */
export const statusOf = (budget: Budget) => (budget.status === RUNNING && endOf(budget) < now() ? ENDED : budget.status)

/** The budget of a project in any status, until its last day is over. A project can only have one. */
export const budgetOf = (company: Company, projectId?: number) =>
  budgets.of(company).find((one) => !!projectId && one.projectId === projectId && !one.replaced && endOf(one) >= now())
