/*
 * Stores budgets as chains of versions that share a firstId, and moves a version from draft
 * through approval into force. A request passes through spansOf and save, which check and store
 * its content, and then through send, which hands it to approval; an agreement there calls
 * enforce. enforce stops the other versions and books the expected profit, and stopping or
 * deleting a budget takes that booking back. ENDED is not stored by this code but comes from
 * statusOf, so the stored status of a budget that is over can still be RUNNING.
 */
import dayjs from 'dayjs'
import {
  BY_TOTAL, BY_TYPE, CUSTOM, DRAFT, ENDED, RUNNING, STOPPED, WAITING, type BudgetRow, type BudgetSpan,
  type ExpensePlan,
} from '../../src/projects/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, attachments, between, book, cents, DATE_TIME, dayOf, matches, nameOf, newestFirst, newId, now, optionOn, page, post,
  refuse, refuseWithoutAccess, reply, sameId, search, shares, sum, textOf, timeOf, today, unbook, type Body, type Call,
  type Company, type Who,
} from '../core'
import { documentTypes } from '../masterdata'
import { budgetOf, budgets, endOf, projects, statusOf, type Budget, type Item, type Period, type Span } from './records'

const expensesOf = (items: Item[]) => sum(items.flatMap(({ periods }) => periods), ({ amount }) => amount)
const plannedExpenses = ({ spans }: Budget) => expensesOf(spans.flatMap(({ items }) => items))

/** The first day of a period, and of each further month in it. */
function monthsOf({ beginTime, endTime }: Period) {
  // A period from 15 January to 31 March gives 15 January, 1 February and 1 March. The first day
  // stays as it is, so that no profit is dated before the period begins.
  const days = [beginTime]
  for (let next = dayjs(beginTime).add(1, 'month').startOf('month'); !next.isAfter(endTime); next = next.add(1, 'month')) {
    days.push(next.format(DATE_TIME))
  }
  return days
}

/** Books the expected profit of a budget: split over its periods by their expenses, and evenly over the months of a period. */
function bookProfit(company: Company, budget: Budget) {
  const { id: documentId, projectId, incomeAmount, spans } = budget
  const periods = spans.flatMap(({ items }) => items.flatMap((item) => item.periods))
  // The expenses of the periods are the weights. With an income of 2,400,000 and one yearly period
  // of 1,200, the profit of 2,398,800 goes to that period, and each of its twelve months gets
  // 199,900.
  const parts = shares(cents(incomeAmount - plannedExpenses(budget)), periods.map(({ amount }) => amount))
  periods.forEach((period, index) => {
    const days = monthsOf(period)
    shares(parts[index], days.map(() => 1)).forEach((amount, at) =>
      amount && book(company, { kind: 'budgeted', amount, date: days[at], projectId, documentId }))
  })
}

/**
 * The result includes the given version itself, and keeps the order in which the versions are
 * stored.
 */
const versionsOf = (company: Company, { firstId }: Budget) => budgets.of(company).filter((one) => one.firstId === firstId)
/** Whether a version is a draft or in approval, so that it was never in force. */
const isNew = ({ status }: Budget) => isOneOf(status, DRAFT, WAITING)

function refuseSecond(company: Company, projectId?: number, firstId?: number) {
  // Another version of the same budget is no obstacle. A budget that is being added has no firstId
  // yet, so whichever budget is found here refuses it.
  const other = budgetOf(company, projectId)
  if (other && other.firstId !== firstId) refuse(`项目“${other.projectName}”已有预算“${other.summary}”`)
}

/** Puts a version in force and stops all others of the same budget. */
function enforce(who: Who, budget: Budget) {
  const { company } = who
  refuseSecond(company, budget.projectId, budget.firstId)
  for (const { id } of versionsOf(company, budget)) {
    // The comparison below is by identity, so callers must pass the stored object and not a copy.
    // Otherwise the version to be enforced would be stopped as well. Drafts and versions in
    // approval keep their status.
    const other = budgets.get(company, id)
    if (other === budget || isNew(other)) continue
    // This tests the stored status, so a version whose time is over is unbooked too. Without this
    // step the profit of both the old and the new version would stay booked.
    if (other.status === RUNNING) {
      unbook(company, id)
      approval.note(who, other, `由版本V${budget.version}取代`)
    }
    Object.assign(other, { status: STOPPED, replaced: true })
  }
  // Clearing replaced matters when an old version is restored, because listBudgetMobile hides
  // versions that have it set.
  Object.assign(budget, { status: RUNNING, replaced: false })
  bookProfit(company, budget)
}

const MAY_SEE = 'bg:bg:view'

/**
 * A rejection returns the version to DRAFT, so isNew holds again and the next save overwrites it
 * instead of adding another version.
 */
export const approval = approvable('budget', budgets, {
  number: 'summary', title: 'projectName', creator: 'editor', created: 'editDate',
  status: { waiting: WAITING, approved: RUNNING, rejected: DRAFT },
  approved: (budget, who) => enforce(who, budget),
  readers: () => [MAY_SEE],
})

/**
 * Accepts true, 1 and '1', because spanShown sends a boolean for budgets by type and '1' or '0'
 * for the others, and the client may return either. A missing value is false.
 */
const on = (value: unknown) => value === true || Number(value) === 1
/**
 * Extends an end date to its last second: '2027-05-01' becomes '2027-05-01 23:59:59'. This way a
 * period may begin and end on the same day, and expenses of the last day fall within it.
 */
const wholeDay = (value: unknown) => timeOf(value) && `${dayOf(timeOf(value))} 23:59:59`

function periodsOf(rows: Body[]): Period[] {
  return rows.map((row, index) => {
    // A missing or unreadable amount becomes 0, which a single period may have; save refuses a
    // budget only if its whole total is 0.
    const amount = cents(Number(row.amount) || 0)
    if (amount < 0) refuse('预算金额不能小于0')
    const [beginTime, endTime] = [timeOf(row.beginTime), wholeDay(row.endTime)]
    return beginTime && beginTime <= endTime ? { index: index + 1, amount, beginTime, endTime } : refuse('预算时段不正确')
  })
}

/** The spans from the rows of a request. Spans and items that are already stored keep their ids. */
function spansOf(company: Company, kind: ExpensePlan, rows: Body[], former: Span[]): Span[] {
  return rows.map((row) => {
    const known = former.find(({ id }) => sameId(row.id, id))
    const [budgetYearBegin, budgetYearEnd] = [timeOf(row.budgetYearBegin), wholeDay(row.budgetYearEnd)]
    if (!budgetYearBegin || budgetYearEnd < budgetYearBegin) refuse('预算时段的结束时间不能早于开始时间')
    // Former items are looked up within the matching former span only, so an item that arrives
    // under another span gets a new id. In a budget for all types expenditureId is dropped. The
    // periods may come under the name used in requests or under the one that spanShown gives them.
    const items = ((row.expensesDetailFormList ?? []) as Body[]).map((item) => ({
      id: known?.items.find(({ id }) => sameId(item.id, id))?.id ?? newId(),
      expenditureId: kind === BY_TYPE
        ? (documentTypes.find(company, item.expenditureId)?.typeId ?? refuse('请选择支出类型！'))
        : undefined,
      excessSubmit: on(item.excessSubmit),
      periods: periodsOf(item.detailDimensionFormList ?? item.detailDimensionList ?? []),
    }))
    if (!items.length) refuse('至少添加一个支出类型预算!')
    return { id: known?.id ?? newId(), budgetType: Number(row.budgetType) || CUSTOM, budgetYearBegin, budgetYearEnd, items }
  })
}

const hasDuplicates = (days: string[]) => new Set(days).size < days.length

const PROJECT_REQUIRED = 9

/** Saves the content sent by the editor: over a version that was never in force, otherwise as a new version. */
function save({ company, user, body }: Call, former?: Budget): Budget {
  const project = projects.find(company, body.projectId)
  if (!project && optionOn(company, PROJECT_REQUIRED)) refuse('请选择项目！')
  const budgetType = Number(body.budgetType) === BY_TYPE ? BY_TYPE : BY_TOTAL
  const spans = spansOf(company, budgetType, body.budgetExpensesList ?? [], former?.spans ?? [])
  if (!spans.length) refuse('至少添加一个预算时间段')
  // Spans may overlap and may share one of their two days: January to December and January to
  // March pass, since just the begin repeats. Two spans for the same year repeat both days and are
  // refused.
  if (hasDuplicates(spans.map((span) => span.budgetYearBegin)) && hasDuplicates(spans.map((span) => span.budgetYearEnd))) {
    refuse('添加预算失败，预算年份不得重复，请修改后重新提交。')
  }
  const fields = {
    summary: textOf(body.summary) || refuse('请输入摘要'),
    projectId: project?.projectId,
    projectName: project?.projectName ?? '',
    incomeAmount: cents(Number(body.incomeAmount) || 0),
    budgetType, spans,
    remarks: textOf(body.remarks),
    fjList: attachments(company, body.fjList, former?.fjList),
  }
  if (fields.incomeAmount < 0) refuse('收入预算金额不能小于0')
  if (expensesOf(spans.flatMap(({ items }) => items)) <= 0) refuse('添加预算失败，预算总额不能小于等于零，请修改后重新提交。')
  // This is the last check on the content. Nothing has been written to a stored budget so far, so
  // a refusal up to here leaves the former version as it was.
  refuseSecond(company, project?.projectId, former?.firstId)

  // A version that was never in force is changed in place, so its id, version number and editor
  // stay the same.
  if (former && isNew(former)) return Object.assign(former, fields)
  const versions = former ? versionsOf(company, former) : []
  // A budget has at most one version in the making; a second one would leave open which of them
  // follows the version in force.
  if (versions.some(isNew)) refuse('该预算已有修改中的版本')
  const budget = budgets.add(company, {
    ...fields, firstId: former?.firstId ?? 0, version: Math.max(0, ...versions.map(({ version }) => version)) + 1,
    replaced: false, status: DRAFT, editor: user.id, editDate: today(),
  })
  // The id exists only after add, so a first version gets its own id as firstId here. Later
  // versions have already taken over the firstId of the former one.
  budget.firstId ||= budget.id
  return budget
}

function send(call: Call, budget: Budget) {
  const { status, workflowInfo } = call.body
  if (Number(status) === WAITING) approval.submit(call, budget, workflowInfo)
  else {
    budget.status = DRAFT
    approval.keep(call, budget, workflowInfo)
  }
  return reply(budget.status === DRAFT ? '该预算已保存' : '该预算已提交', budget.id)
}

post('/api/bgBudgetAll/addBudget', 'bg:bg:add', (call) => send(call, save(call)))

post('/api/bgBudgetAll/editBudget', MAY_SEE, (call) => {
  const { company, body, can } = call
  const budget = budgets.get(company, body.id)
  // Everyone who may see a budget can submit a new version of it after it has ended.
  const openToOthers = statusOf(budget) === ENDED || (budget.status === RUNNING && can('bg:bg:change'))
  if (!openToOthers) approval.own(call, budget)
  // The running approval is withdrawn before save changes the content, so that nobody agrees to
  // content that was replaced in the meantime.
  if (budget.status === WAITING) approval.withdraw(call, budget)
  return send(call, save(call, budget))
})

/** The budget with this id; refuses if the user may not see it. */
export function readBudget(call: Call, id: unknown) {
  const budget = budgets.get(call.company, id)
  refuseWithoutAccess(call, budget.id)
  return budget
}

/**
 * The periods are taken out of each item, so that they appear just once, as detailDimensionList.
 * expensesOf needs them back for the sum, hence the item put together again for sumAmount.
 */
const spanShown = (company: Company, kind: ExpensePlan) => ({ items, ...span }: Span): BudgetSpan => ({
  ...span,
  expensesType: kind,
  budgetSumAmount: expensesOf(items),
  expensesDetailFormList: items.map(({ periods, ...item }) => ({
    ...item,
    // The client expects a boolean in budgets by type, and '1' or '0' in budgets for all types.
    excessSubmit: kind === BY_TYPE ? item.excessSubmit : item.excessSubmit ? '1' : '0',
    typeName: documentTypes.find(company, item.expenditureId)?.typeName ?? '',
    sumAmount: expensesOf([{ ...item, periods }]),
    detailDimensionList: periods,
  })),
})

export function shown(call: Call, budget: Budget) {
  // The three fields that link versions are removed from the answer. Below, status follows the
  // spread fields on purpose: the value from statusOf must win over the stored one.
  const { spans, firstId: _first, version: _version, replaced: _replaced, ...fields } = budget
  return {
    ...fields,
    ...approval.of(call, budget),
    status: statusOf(budget),
    editorName: nameOf(budget.editor),
    expensesAmount: plannedExpenses(budget),
    budgetExpensesList: spans.map(spanShown(call.company, budget.budgetType)),
  }
}

const row = (call: Call) => (budget: Budget): BudgetRow => {
  const { id, summary, projectName, incomeAmount, editor } = budget
  const expensesAmount = plannedExpenses(budget)
  return {
    id, summary, projectName, incomeAmount, expensesAmount, profitBudget: cents(incomeAmount - expensesAmount),
    endTime: endOf(budget), status: statusOf(budget), createBy: editor, ...approval.nextApprover(call, budget),
  }
}

post('/api/bgBudgetAll/listBudgetMobile', MAY_SEE, (call) => {
  const { company, body } = call
  // A stopped version stays listed until another one replaces it. While a new version waits for
  // approval, it is listed next to the one in force. The ranges for expenses and end apply to
  // values computed from the spans.
  const rows = search(budgets.of(company), body.keyword, 'summary').filter((budget) =>
    !budget.replaced && matches(body.status, statusOf(budget)) && matches(body.projectId, budget.projectId) &&
    between(endOf(budget), body.endBeginTime, body.endEndTime) &&
    between(budget.incomeAmount, body.incomeBudgetBegin, body.incomeBudgetEnd) &&
    between(plannedExpenses(budget), body.expensesBudgetBegin, body.expensesBudgetEnd))
  return page(newestFirst(rows, 'editDate'), body, row(call))
})

const MAY_STOP = 'bg:bg:pause'

post('/api/bgBudgetAll/stopBudget', MAY_STOP, (call) => {
  const budget = budgets.get(call.company, call.body.id)
  // statusOf also rules out a budget whose time is over, although its stored status is still
  // RUNNING.
  if (statusOf(budget) !== RUNNING) refuse('只能中止执行中的预算')
  unbook(call.company, budget.id)
  budget.status = STOPPED
  approval.note(call, budget, '中止')
  return reply('中止成功！')
})

/** Puts a stopped version in force again, instead of the present one. */
post('/api/bgBudgetAll/restoreBudget', MAY_STOP, (call) => {
  const budget = budgets.get(call.company, call.body.id)
  if (budget.status !== STOPPED) refuse('只能恢复已中止的预算')
  // This has to come before enforce, which would stop the present version in favour of one that no
  // longer covers any day.
  if (endOf(budget) < now()) refuse('该预算的时段已结束，不能恢复')
  enforce(call, budget)
  approval.note(call, budget, '恢复')
  return reply('恢复成功！')
})

post('/api/bgBudgetAll/deleteBudget', MAY_SEE, (call) => {
  const { company, body } = call
  const budget = budgets.get(company, body.id)
  const status = statusOf(budget)
  if (!isOneOf(status, DRAFT, STOPPED, ENDED)) refuse('只能删除待提交、已中止或已结束的预算')
  if (status !== ENDED) approval.own(call, budget)
  // With the current version, also delete those that it has replaced.
  const others = isNew(budget) || budget.replaced ? [] : versionsOf(company, budget).filter(({ replaced }) => replaced)
  // Deleting a draft or a replaced version removes that version alone. Deleting an ended budget
  // also removes its expected profit from the books.
  for (const one of [budget, ...others]) {
    unbook(company, one.id)
    budgets.remove(company, one)
  }
  return reply('删除成功！')
})

// No permission is named here because readBudget checks the access. Reversing the stored order
// puts the newest version first.
post('/api/bgBudgetAll/getVersionList', (call) =>
  versionsOf(call.company, readBudget(call, call.body.id))
    .filter((one) => !isNew(one))
    .map(({ id, version }) => ({ id, versionNo: `V${version}` }))
    .reverse())
