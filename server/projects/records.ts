import { ENDED, RUNNING } from '../../src/projects/records'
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
  /** 0 open, 1 finished, 2 refused, 3 waits for approval. */
  status: number
  /** What it becomes once it is approved. */
  finished?: boolean
  /** A change of it waits or was refused; meanwhile documents still choose it. */
  inUse?: boolean
  /** 1 belongs to the system, 2 made by a user. */
  system: number
  createTime: string
}

interface ProjectGroup {
  groupId: number
  groupCode: string
  groupName: string
  introduction: string
  fjList?: Attachment[]
  userId: number
  /** 0 open, 1 finished. */
  status: number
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
  /** 1 by month, 2 by quarter, 3 a year, 4 any other time. */
  budgetType: number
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
  status: number
  summary: string
  editor: number
  editDate: string
  projectId?: number
  projectName: string
  incomeAmount: number
  /** 1 in total, 2 by type of expense. */
  budgetType: number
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
