import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { Statuses } from '@/shell/status'

/** What projects and their groups can be. Only projects wait for approval, and can be refused. */
export enum ProjectStatus {
  OPEN = 0,
  FINISHED = 1,
  REFUSED = 2,
  CHECKED = 3,
}
export const { OPEN, FINISHED, REFUSED, CHECKED } = ProjectStatus

export enum Origin {
  SYSTEM = 1,
  BY_USER = 2,
}
export const { SYSTEM, BY_USER } = Origin

export interface Project extends Approvable {
  projectId: number
  projectNo: string
  projectName: string
  groupId?: number | ''
  groupName: string
  /** Who wrote it, and who is in charge. */
  userId: number
  userName: string
  responsibleId?: number
  responsibleName: string
  /** The team as it is stored, and its ids as they are sent. */
  memberName: { id: number; name: string }[]
  memberUser: number[]
  introduction: string
  fjList: Attachment[]
  status: ProjectStatus
  /** Whether it is finished, or will be once it is approved: 是 or 否. */
  statusName: string
  /** New ones send it as a text. */
  system: Origin | string
  createTime: string
}

export type ProjectRow = Project & { verifierUserId?: number | null }

export interface ProjectGroup {
  groupId: number
  groupCode: string
  groupName: string
  introduction: string
  fjList: Attachment[]
  status: ProjectStatus
  statusName?: string
  createTime: string
}

export enum BudgetStatus {
  DRAFT = 1,
  WAITING = 2,
  RUNNING = 3,
  STOPPED = 4,
  ENDED = 5,
}
export const { DRAFT, WAITING, RUNNING, STOPPED, ENDED } = BudgetStatus

export const budgetStatuses: Statuses<BudgetStatus> = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [WAITING]: { status: '待审批', meaning: 'waiting' },
  [RUNNING]: { status: '执行中', meaning: 'running' },
  [STOPPED]: { status: '已中止', meaning: 'stopped' },
  [ENDED]: { status: '已结束', meaning: 'done' },
}

/** How the expenses of a budget are planned: one amount for each period, or one for each type of expense in it. */
export enum ExpensePlan {
  BY_TOTAL = 1,
  BY_TYPE = 2,
}
export const { BY_TOTAL, BY_TYPE } = ExpensePlan

/** What a span of time is divided into. */
export enum PeriodKind {
  MONTHS = 1,
  QUARTERS = 2,
  YEAR = 3,
  CUSTOM = 4,
}
export const { MONTHS, QUARTERS, YEAR, CUSTOM } = PeriodKind

export interface Period {
  label?: string
  index: number
  amount: number | string
  beginTime: string
  endTime: string
}

/** One type of expense in a span, or all of them. */
export interface BudgetItem {
  id?: number
  expenditureId?: number
  typeName?: string
  /** Whether documents may go over it. */
  excessSubmit: boolean | number | string
  budgetType?: PeriodKind
  budgetSumAmount?: number
  /** The total and the periods of a stored item. */
  sumAmount?: number
  detailDimensionList?: Period[]
  detailDimensionFormList?: Period[]
}

export interface BudgetSpan {
  id?: number
  /** Its periods: MONTHS, QUARTERS, YEAR or CUSTOM. */
  budgetType: PeriodKind
  /** BY_TOTAL or BY_TYPE, like the budget. */
  expensesType: ExpensePlan
  budgetYearBegin: string
  budgetYearEnd: string
  budgetSumAmount: number
  excessSubmit?: boolean | number | string
  expensesDetailFormList: BudgetItem[]
}

export interface Budget extends Approvable {
  id: number
  summary: string
  /** Who wrote it. */
  editor: number
  editorName: string
  editDate: string
  projectId?: number
  projectName: string
  incomeAmount: number
  budgetType: number | string
  budgetExpensesList: BudgetSpan[]
  remarks: string
  fjList: Attachment[]
  status: BudgetStatus
  expensesAmount: number
  alreadyIncomeAmount: number
  alreadyExpensesAmount: number
  serviceId?: number
}

export interface BudgetRow {
  id: number
  summary: string
  projectName: string
  incomeAmount: number
  expensesAmount: number
  profitBudget: number
  endTime: string
  status: BudgetStatus
  createBy: number
  verifierUserId?: number | null
  verifierUserName: string
}

/** How far the budget for one type of expense is used. */
export interface ExpenseUse {
  typeServiceName: string
  expenditureId?: number
  sumAmount: number
  unRecordedExpense: number
  bookedExpense: number
  availableBudget: number
}

export interface IncomeUse {
  incomeTypeName: string
  incomeAmount: number
  actualIncome: number
  overcharged: string
}

/** What each period of a span may cost, and what it has cost. */
export interface SpanUse {
  budgetAmount: number[]
  expenseFactAmount: number[]
  budgetYearBegin: string
  budgetYearEnd: string
}

export interface OpenExpense {
  typeName: string
  serviceName: string
  erNo: string
  sellsOrderNo: string
  receiptName: string
  expensesDate: string
  amount: number
}

export interface BookedExpense {
  rowName: string
  categoryName: string
  orderNo: string
  businessDate: string
  amount: number
}
