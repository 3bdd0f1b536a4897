/*
 * Requests for projects, project groups and budgets. Lists come from `pages`, while single records
 * are read with `call`. The functions for the use of a budget take the loaded budget, derive the
 * request's ids from it and, where the server's format differs from what a section shows, convert
 * `data` but keep the rest of the envelope.
 */
import { confirmAndSend } from '@/components/document/send'
import { pages, type Source } from '@/components/list/pagedList'
import { dateFormat } from '@/shell/format'
import { ask, call, listOf, recordOf, type Envelope } from '@/shell/http'
import type {
  Budget, BudgetRow, BudgetSpan, ExpenseUse, IncomeUse, Project, ProjectGroup, ProjectRow, SpanUse,
} from './records'

const quiet = { quiet: true }

/** Leaves out an empty keyword. */
const searched = <Row>(source: Source<Row>): Source<Row> => ({ keyword, ...query }) =>
  source({ ...query, ...(!!keyword && { keyword }) })

/**
 * With `keyword: ''`, the request has no `keyword` field at all; other query fields pass through
 * unchanged.
 */
export const projectRows = searched(pages<ProjectRow>('/api/sys/selectErProject'))
export const groupRows = searched(pages<ProjectGroup>('/api/sys/getAllProjectGroup'))
export const readProject = (projectId: unknown) => call<Project>('/api/sys/getProject', { projectId }, quiet)
/**
 * Uses the address of the group list, narrowed by `groupId`.
 */
export const readGroup = (groupId: unknown) => call<ProjectGroup>('/api/sys/getAllProjectGroup', { groupId }, quiet)
export const deleteGroup = (groupId: number) =>
  confirmAndSend('是否删除此项目组？', '/api/sys/deleteProjectGroup', { groupId }, '删除成功！')

/**
 * Not wrapped in `searched`, so a keyword is passed on as it is, even if empty.
 */
export const budgetRows = pages<BudgetRow>('/api/bgBudgetAll/listBudgetMobile')
export const readBudget = (id: unknown) => call<Budget>('/api/bgBudgetAll/getOneBudget', { id }, quiet)
export const budgetVersions = (id: number) => ask('/api/bgBudgetAll/getVersionList', { id })

/**
 * These requests expect the budget's `id` under the name `budgetId`.
 */
const ofBudget = ({ id: budgetId, projectId }: Budget) => ({ budgetId, projectId })

export async function expenseUse(budget: Budget): Promise<Envelope<ExpenseUse[]>> {
  const answer = await call('/api/bgBudgetExpenses/expenditureDetail', ofBudget(budget), quiet)
  // The rows are nested one level deeper than usual. Status and message stay in the answer, so
  // callers can still detect a failure.
  return { ...answer, data: listOf(recordOf<{ expensesDetailList: unknown }>(answer.data)?.expensesDetailList) }
}
/** Converts the single record, if there is one, to rows of a section. */
export async function incomeUse(budget: Budget): Promise<Envelope<IncomeUse[]>> {
  const answer = await call('/api/bgBudgetExpenses/incomeDetails', ofBudget(budget), quiet)
  // A missing record becomes `[[]]`, which `flat` turns into an empty list; a record becomes a
  // list of one.
  return { ...answer, data: [recordOf<IncomeUse>(answer.data) ?? []].flat() }
}
/** Planned and actual expenses by period. */
export const spanUse = (budget: Budget, { budgetType, budgetYearBegin, budgetYearEnd }: BudgetSpan) =>
  call<SpanUse>('/api/bgBudgetExpenses/budgetStatisticsDetail', {
    ...ofBudget(budget), budgetType, budgetYearBegin, budgetYearEnd: `${dateFormat(budgetYearEnd)} 23:59:59`,
  }, quiet)

const whole = { page: 0, rows: 0 }

/**
 * Both expense lists filter by the same expense type, but this request calls it `typeId` and the
 * next one `expenditureId`.
 */
export const openExpenses = (budget: Budget, { expenditureId: typeId }: ExpenseUse) =>
  call('/api/om/expenseList', { ...whole, ...ofBudget(budget), typeId }, quiet)
export const bookedExpenses = (budget: Budget, { expenditureId }: ExpenseUse) =>
  call('/api/bgBudgetExpenses/expenditureDetailBookedRecord', {
    ...whole, ...ofBudget(budget), serviceId: budget.serviceId, expenditureId,
  }, quiet)
