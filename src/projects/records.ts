import type { Approvable } from '@/components/approval/useApproval'
import type { Attachment } from '@/components/files/attachment'
import type { Statuses } from '@/shell/status'

/** Status of projects and project groups. Groups need no approval, so they are only OPEN or FINISHED. */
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
  /** The creator and the manager of the project. */
  userId: number
  userName: string
  responsibleId?: number
  responsibleName: string
  /** The project members as returned by the server, and their ids for saving. */
  memberName: { id: number; name: string }[]
  memberUser: number[]
  introduction: string
  fjList: Attachment[]
  status: ProjectStatus
  /** 是 if the project is finished, or will be after its approval, otherwise 否. */
  statusName: string
  /** New projects send it as a string. */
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

/** How the expenses of a budget are planned: one amount per period, or one per period and expense type. */
export enum ExpensePlan {
  BY_TOTAL = 1,
  BY_TYPE = 2,
}
export const { BY_TOTAL, BY_TYPE } = ExpensePlan

/** The periods that a span is divided into. */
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

/** The budget of one expense type in a span or, in a budget by total, of the whole span. */
export interface BudgetItem {
  id?: number
  expenditureId?: number
  typeName?: string
  /** Documents that exceed the budget can be submitted. */
  excessSubmit: boolean | number | string
  budgetType?: PeriodKind
  budgetSumAmount?: number
  /** Total and periods as returned by the server. For saving, these are `budgetSumAmount` and `detailDimensionFormList`. */
  sumAmount?: number
  detailDimensionList?: Period[]
  detailDimensionFormList?: Period[]
}

/** A time span of a budget, mostly a year, divided into periods. */
export interface BudgetSpan {
  id?: number
  budgetType: PeriodKind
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

/** Budget and expenses of one expense type. */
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

/** Planned and actual expenses of a span, by period. */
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
