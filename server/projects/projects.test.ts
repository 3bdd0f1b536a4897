/*
 * Tests budgets, the spending that counts against them, and the approval of projects, by sending
 * requests as several signed-in users. The helpers at the top create a project, put a budget in
 * force and submit reports or purchase orders. Most tests start with a new project, so that
 * spending from elsewhere does not touch their numbers. All of them share the data of one run,
 * which is why totals of the company are compared before and after.
 */
import dayjs from 'dayjs'
import { beforeAll, expect, test } from 'vitest'
import { EMPLOYEE } from '../../src/components/pick/records'
import { PAID, REIMBURSEMENT } from '../../src/expense/records'
import { PURCHASES } from '../../src/kits/contract/records'
import { periodsOf } from '../../src/projects/periodTable'
import { BY_TOTAL, BY_TYPE, CUSTOM, MONTHS, YEAR } from '../../src/projects/records'
import type { PoolInvoice } from '../../src/kits/incoming/records'
import { booked, cents, today, type Body } from '../core'
import { companyOf } from '../core/people'
import { reports } from '../expense'
import { settlementOf } from '../expense/batch'
import { contracts } from '../sales'
import { signIn } from '../testing'
import { spentOn, total } from './spending'

type Ask = Awaited<ReturnType<typeof signIn>>
let finance: Ask
let boss: Ask
let buyer: Ask
let expense: number
let supplier: number

beforeAll(async () => {
  ;[finance, boss, buyer] = await Promise.all(['13800000002', '13800000027', '13800000004'].map(signIn))
  // The first expense type and the first supplier offered will do, because the tests depend on
  // amounts and dates and not on which ones these are.
  expense = (await finance('/api/sys/selectECType', {})).data.list[0].typeId
  supplier = (await buyer('/api/public/selectRelated', { bkkh: 1, page: 1, rows: 1 })).data.list[0].relatedId
})

/**
 * The counter gives each new project a name of its own.
 */
let count = 0
const newProject = async () => (await finance('/api/sys/project', { projectName: `测试项目${++count}` })).data as number

const thisYear = dayjs().year()
/** The profit that budgets expect for each month of this year. */
const profitsOf = () => Array.from({ length: 12 }, (_, month) => {
  const name = dayjs(`${thisYear}-01-01`).add(month, 'month').format('YYYY-MM')
  // The same month as from and to limits the sum to that month.
  return booked(companyOf(finance.user.orgId)!, 'budgeted', { from: name, to: name })
})
/**
 * Twelve periods with the same amount. No type is given, since this is used in budgets for all
 * types, whose flag travels as '1' or '0'.
 */
const monthly = (amount: number, excessSubmit: boolean) => ({
  budgetType: MONTHS, budgetYearBegin: `${thisYear}-01-01`, budgetYearEnd: `${thisYear}-12-31`,
  expensesDetailFormList: [{
    excessSubmit: excessSubmit ? '1' : '0',
    detailDimensionFormList: periodsOf(MONTHS, thisYear).map((period) => ({ ...period, amount })),
  }],
})
/**
 * Plans 12 * 1,000 = 12,000 by default, against an income of 20,000. Status 2 submits the budget
 * at once instead of keeping a draft. With excessSubmit false the budget is binding: a
 * confirmation does not help.
 */
const budgetFor = (projectId: number, amount = 1000, excessSubmit = true): Body => ({
  summary: '测试预算', projectId, incomeAmount: 20_000, budgetType: BY_TOTAL, status: 2,
  budgetExpensesList: [monthly(amount, excessSubmit)],
})
const read = async (id: unknown) => (await boss('/api/bgBudgetAll/getOneBudget', { id })).data
async function agree(id: number) {
  // The id of the approval step changes with each submission, so it is read from the budget just
  // before agreeing.
  const { verifierUser } = await read(id)
  expect((await boss('/api/sys/modifyStatus', { wfvtId: verifierUser.wfvtId, status: 1 })).status).toBe(200)
}
/**
 * Finance submits and the boss agrees, so the returned id belongs to a version that already limits
 * spending.
 */
async function inForce(body: Body) {
  const { data } = await finance('/api/bgBudgetAll/addBudget', body)
  await agree(data)
  return data as number
}

/**
 * The fields in more come last, so a test can replace the single line in details by lines of its
 * own.
 */
const claim = (projectId: number, amount: number, more: Body = {}) => finance('/api/es/saveEr', {
  erType: REIMBURSEMENT, status: 2, erSubject: '测试报销', payeeType: EMPLOYEE, payeeId: finance.user.id, projectId,
  details: [{ expensesType: expense, amount }], ...more,
})
const order = (projectId: number | undefined, amount: number, more: Body = {}) => buyer('/api/om/submitsellsorder', {
  docType: PURCHASES, signTime: today(), sellsOrderAbstract: '测试采购', relatedId: supplier, amount, projectId, ...more,
})

async function agreeTo(ask: Ask, id?: number) {
  const { data } = await ask('/api/sys/getBillAll', { getType: 1, page: 0, rows: 0 })
  // Without an id the first entry of the inbox is taken, so call it that way only when the bill in
  // question is known to be on top.
  const { wfvtId } = id ? data.list.find(({ billId }: { billId: number }) => billId === id) : data.list[0]
  expect((await ask('/api/sys/modifyStatus', { wfvtId, status: 1 })).status).toBe(200)
}

test('a budget counts reports, records and purchases once each, and exceeding it needs a confirmation', async () => {
  const projectId = await newProject()
  const id = await inForce(budgetFor(projectId))
  const { data: recordId } = await finance('/api/es/addExpenditureRecord', { amount: 300, expensesType: expense, projectId })
  const { data: record } = await finance('/api/es/ExpenditureRecordOne', { recordId })
  // The record of 300 is now part of a report that adds 600. It must not count twice: 900 of this
  // month's 1,000 are used.
  expect((await claim(projectId, 0, { details: [record, { expensesType: expense, amount: 600 }] })).status).toBe(200)
  // 900 + 100.01 is one cent more than the month allows.
  expect((await claim(projectId, 100.01)).status).toBe(308)
  // 900 + 150 = 1,050 exceeds the month by 50. The 0 in excessSubmit tells the client that the
  // user may confirm, which the next request does.
  expect(await order(projectId, 150)).toMatchObject({
    status: 308, message: expect.stringContaining('超出预算50.00元'), data: { excessSubmit: 0 },
  })
  const { data: sellsOrderId } = await order(projectId, 150, { excessSubmit: true })
  expect(sellsOrderId).toBeGreaterThan(0)
  // The plan is twelve months of 1,000. The used amount consists of 300, 600 and 150, and leaves
  // 10,950 available in the year, although this month is overspent.
  expect(await read(id)).toMatchObject({ expensesAmount: 12_000, alreadyExpensesAmount: 1050 })

  const { data: { expensesDetailList } } = await boss('/api/bgBudgetExpenses/expenditureDetail', { budgetId: id, projectId })
  expect(expensesDetailList).toMatchObject([
    { sumAmount: 12_000, unRecordedExpense: 1050, bookedExpense: 0, availableBudget: 10_950 },
  ])
  const { data: open } = await boss('/api/om/expenseList', { budgetId: id, projectId })
  // The default sort compares text, which gives the right order here because the amounts have
  // three digits each.
  expect(open.map(({ amount }: { amount: number }) => amount).sort()).toEqual([150, 300, 600])
})

test('a binding budget cannot be exceeded until a new version allows a higher amount', async () => {
  const projectId = await newProject()
  const id = await inForce(budgetFor(projectId, 100, false))
  // Sends the confirmation along, to show that a binding budget refuses 120 in a month of 100 all
  // the same. The answer therefore has 1 in excessSubmit.
  const over = () => claim(projectId, 120, { excessSubmit: true })
  expect(await over()).toMatchObject({ status: 308, data: { excessSubmit: 1 } })
  // A separate second budget for the project is refused; a change has to go through editBudget.
  expect((await finance('/api/bgBudgetAll/addBudget', budgetFor(projectId))).message).toContain('已有预算')

  const { data: changed } = await finance('/api/bgBudgetAll/editBudget', { ...budgetFor(projectId, 200, false), id })
  // The first version stays in force with status 3 while the new one waits with status 2, so the
  // limit of 100 still applies on the next line.
  expect([await read(id), await read(changed)]).toMatchObject([{ status: 3 }, { status: 2 }])
  expect((await over()).status).toBe(308)
  await agree(changed)
  expect((await over()).status).toBe(200)
  const { data: versions } = await boss('/api/bgBudgetAll/getVersionList', { id: changed })
  expect(versions).toEqual([{ id: changed, versionNo: 'V2' }, { id, versionNo: 'V1' }])

  // The first 120 fits into 200, but a second one makes 240.
  expect((await over()).status).toBe(308)
  // After the stop no version is in force, so the same expense passes without a limit.
  await boss('/api/bgBudgetAll/stopBudget', { id: changed, force: 1 })
  expect((await over()).status).toBe(200)
  // Restoring the first version stops the other one.
  await boss('/api/bgBudgetAll/restoreBudget', { id, force: 1 })
  // The 240 spent by now exceed the 100 a month of the first version, which does not prevent its
  // return.
  expect([await read(id), await read(changed)]).toMatchObject([{ status: 3 }, { status: 4 }])
})

test('a budget whose time is over keeps its expenses, and cannot be restored', async () => {
  const projectId = await newProject()
  const lastYear = `${thisYear - 1}-12-31`
  // A span of one single day that has passed, so this budget is over as soon as it is approved.
  const past = await inForce({ ...budgetFor(projectId), budgetExpensesList: [custom(lastYear, lastYear, 500)] })
  // Editing the ended budget adds a version for this year instead of changing the old one.
  const { data: present } = await finance('/api/bgBudgetAll/editBudget', { ...budgetFor(projectId), id: past })
  await agree(present)
  for (const [amount, expensesDate] of [[20, lastYear], [90, today()]]) {
    await finance('/api/es/addExpenditureRecord', { amount, expensesDate, expensesType: expense, projectId })
  }
  const open = async (budgetId: number) => (await boss('/api/om/expenseList', { budgetId, projectId })).data
  // Each version lists the expenses dated within its own spans: 20 from last year and 90 from
  // today.
  expect([await open(past), await open(present)]).toMatchObject([[{ amount: 20 }], [{ amount: 90 }]])
  expect((await boss('/api/bgBudgetAll/restoreBudget', { id: past, force: 1 })).message).toContain('已结束')
  // The refused restore must not have stopped the present version on its way.
  expect(await read(present)).toMatchObject({ status: 3 })
})

test('an expense can use up the rest of several items and spans, and is listed once', async () => {
  const projectId = await newProject()
  const items = (...amounts: number[]) => ({
    budgetType: YEAR, budgetYearBegin: `${thisYear}-01-01`, budgetYearEnd: `${thisYear}-12-31`,
    expensesDetailFormList: amounts.map((amount) => ({
      expenditureId: expense, excessSubmit: false, detailDimensionFormList: [{ ...periodsOf(YEAR, thisYear)[0], amount }],
    })),
  })
  // The span covers today alone, while its item is taken from the helper for whole years. It
  // therefore has the same expense type as the other items and adds 30 to what can be spent today.
  const day = custom(today(), today(), 30)
  day.expensesDetailFormList = items(30).expensesDetailFormList
  const budgetId = await inForce({ ...budgetFor(projectId), budgetType: BY_TYPE, budgetExpensesList: [items(100, 50), day] })
  // The items of 100 and 50 and the day's 30 make 180, so 180.01 is one cent too much.
  expect((await claim(projectId, 180.01)).message).toContain('超出预算0.01元')
  expect((await claim(projectId, 180)).status).toBe(200)
  expect((await claim(projectId, 0.01)).status).toBe(308)
  // The claim draws on three items but must appear as one entry with its full amount.
  expect((await boss('/api/om/expenseList', { budgetId, projectId })).data).toMatchObject([{ amount: 180 }])
})

// The second case replaces the line of goods by an empty list and sets the tax rate on the
// contract itself.
test.each([
  ['with lines', {}],
  ['without lines', { taxRate: 0.13, devo: [] }],
])('a purchase contract %s counts in full from its submission on, even if it is settled', async (_agreed, more) => {
  const projectId = await newProject()
  // Reassigned further down when a new version comes into force, so that use then reads the
  // figures of that version.
  let budgetId = await inForce(budgetFor(projectId, 900))
  const use = async () =>
    (await boss('/api/bgBudgetExpenses/expenditureDetail', { budgetId, projectId })).data.expensesDetailList[0]
  const { data: goods } = await buyer('/api/sys/getsysService', { docType: PURCHASES, page: 1, rows: 1 })
  const { data: types } = await buyer('/api/sys/selectECType', { docType: PURCHASES })
  // With an id this submits a change of the existing contract, without one a new contract. more is
  // spread last, so that the second case can override taxRate and devo.
  const submit = (amount: number, id?: number) => order(projectId, amount, {
    orderType: types.list[0].typeId, taxRate: null,
    devo: [{ serviceId: goods.list[0].serviceId, quantity: 1, price: amount, amount, taxRate: 0.13 }],
    sevo: [{ termName: '一次性付清', ration: 1, settlementDate: today() }], sellsOrderId: id, ...more,
  })
  const { data: id } = await submit(800)
  const head = await signIn('13800000016')
  await agreeTo(head, id)
  // An approved contract without any settlement counts in full, but not as booked.
  expect(await use()).toMatchObject({ unRecordedExpense: 800, bookedExpense: 0 })
  // A lower contract amount is accepted if it fits the new, lower budget. Until it is approved, the old amount still counts.
  ;({ data: budgetId } = await finance('/api/bgBudgetAll/editBudget', { ...budgetFor(projectId, 600, false), id: budgetId }))
  await agree(budgetId)
  // The new limit is 600, so a change to 700 is refused and one to 500 is accepted, although the
  // 800 in force is above the limit already.
  expect((await submit(700, id)).status).toBe(308)
  expect((await submit(500, id)).status).toBe(200)
  expect(await use()).toMatchObject({ unRecordedExpense: 800 })
  // Even 50 is refused, because the old 800 still counts while the change is pending. If the
  // requested 500 counted, 550 would fit.
  expect((await claim(projectId, 50)).status).toBe(308)
  await agreeTo(head, id)
  expect(await use()).toMatchObject({ unRecordedExpense: 500 })
  // Creates the settlement of the contract, which finance then approves. From there on the 500
  // must move from open to booked and not appear in both.
  expect((await buyer('/api/es/batchReceivable', { sellsOrderIds: [id] })).status).toBe(200)
  await agreeTo(finance)
  // Twelve months of 600 make 7,200, less the 500 booked leaves 6,700.
  expect(await use()).toMatchObject({ unRecordedExpense: 0, bookedExpense: 500, availableBudget: 6700 })
})

test('a binding budget also limits reopened contracts, settlements with their own project and the invoice pool', async () => {
  const projectId = await newProject()
  // The invoices of the pool may be from last year.
  const span = custom(`${thisYear - 1}-01-01`, `${thisYear}-12-31`, 100)
  await inForce({ ...budgetFor(projectId), budgetExpensesList: [span] })
  const head = await signIn('13800000016')
  const { data: { list: [{ typeId: orderType }] } } = await buyer('/api/sys/selectECType', { docType: PURCHASES })
  const sevo = [{ termName: '一次性付清', ration: 1, settlementDate: today() }]
  // Returns a contract that is already approved. The empty devo makes the given amount count
  // directly.
  async function running(project: number | undefined, amount: number) {
    const { data } = await order(project, amount, { orderType, sevo, taxRate: 0.13, devo: [] })
    await agreeTo(head, data)
    return data as number
  }
  const sellsOrderId = await running(projectId, 80)
  const turn = (status: number) => boss('/api/om/resetSellOrderStatus', { sellsOrderId, status, force: 2 })
  // Ending the contract releases its 80, because none of it was settled. That makes room for the
  // claim of 30.
  expect((await turn(7)).status).toBe(200)
  expect((await claim(projectId, 30)).status).toBe(200)
  // Reopening would make 80 + 30 = 110 against a binding 100.
  expect(await turn(3)).toMatchObject({ status: 308, data: { excessSubmit: 1 } })

  // This contract has no project, so its 80 does not count against the budget by itself.
  const contract = contracts.get(companyOf(buyer.user.orgId)!, await running(undefined, 80))
  const [{ settlementId, amount }] = contract.sevo
  const settle = (project?: number) => buyer('/api/es/saveEr', {
    ...settlementOf(companyOf(buyer.user.orgId)!, contract, { settlementId, amount }), status: 2, projectId: project,
  })
  // A settlement that names the project counts by its own amount, and 30 + 80 exceeds 100. Without
  // a project the same settlement is accepted below.
  expect(await settle(projectId)).toMatchObject({ status: 308 })
  expect((await settle()).status).toBe(200)

  const { data: pool } = await finance('/api/sys/app/getAppQbxInvoiceList', { page: 1, rows: 50 })
  // An invoice above 100 exceeds the budget by itself, so the result does not depend on what else
  // has been spent.
  const row = pool.find(({ selectFlag, jxfp }: PoolInvoice) => !selectFlag && Number(jxfp.invoiceMoney) > 100)
  const esRecordList = [{ ...row, expensesType: expense, projectId }]
  expect((await finance('/api/sys/app/createEsRecordList', { esRecordList })).status).toBe(308)
})

test('a budget of last year still limits expenses that are dated last year', async () => {
  const projectId = await newProject()
  const [from, to] = [`${thisYear - 1}-01-01`, `${thisYear - 1}-12-31`]
  await inForce({ ...budgetFor(projectId), budgetExpensesList: [custom(from, to, 50)] })
  const spend = async (expensesDate: string) =>
    (await claim(projectId, 0, { details: [{ expensesType: expense, amount: 60, expensesDate }] })).status
  // The date of the expense decides, not the day of submission: 60 exceeds the 50 of last year,
  // even on its very last day, while today lies in no span and has no limit.
  expect([await spend(to), await spend(today())]).toEqual([308, 200])
})

test('a budget by type also shows the spending on other types, and spreads its profit over the months', async () => {
  const projectId = await newProject()
  // Skips the first type, which expense already holds, and takes the second as one that the budget
  // does not cover.
  const { data: { list: [, { typeId: other }] } } = await finance('/api/sys/selectECType', {})
  // Other budgets of the company may have booked profit in the same months, so only the difference
  // is checked at the end.
  const before = await profitsOf()
  const budgetId = await inForce({
    ...budgetFor(projectId), incomeAmount: 2_400_000, budgetType: BY_TYPE, budgetExpensesList: [{
      budgetType: YEAR, budgetYearBegin: `${thisYear}-01-01`, budgetYearEnd: `${thisYear}-12-31`,
      expensesDetailFormList: [{
        expenditureId: expense, detailDimensionFormList: [{ ...periodsOf(YEAR, thisYear)[0], amount: 1200 }],
      }],
    }],
  })
  for (const [expensesType, amount] of [[expense, 20], [other, 30]]) {
    await finance('/api/es/addExpenditureRecord', { amount, expensesType, projectId })
  }
  // The total contains the 30 spent on a type without an item of its own; the details below show
  // it as a separate row.
  expect((await read(budgetId)).alreadyExpensesAmount).toBe(50)
  const { data: { expensesDetailList } } = await boss('/api/bgBudgetExpenses/expenditureDetail', { budgetId, projectId })
  expect(expensesDetailList).toMatchObject([{ unRecordedExpense: 20 }, { typeServiceName: '预算外支出', unRecordedExpense: 30 }])
  // The id in that extra row must work as a filter too, so that a client can open the expenses
  // behind it.
  const { data: behind } = await boss('/api/om/expenseList', { budgetId, typeId: expensesDetailList[1].expenditureId })
  expect(behind).toMatchObject([{ amount: 30 }])
  const added = (await profitsOf()).map((amount, month) => cents(amount - before[month]))
  // The profit of 2,400,000 - 1,200 = 2,398,800 is spread evenly over twelve months.
  expect(added).toEqual(Array.from({ length: 12 }, () => 199_900))
})

test('refunded expenses can be spent again', async () => {
  const company = companyOf(finance.user.orgId)!
  // Takes a paid report without a contract, because a report that settles a contract with a
  // project does not count itself.
  const { erId, projectId } = reports.of(company).find((one) => one.status === PAID && one.projectId && !one.sellOrderId)!
  const left = () => total(spentOn(company, projectId!))
  const before = left()
  const { data: report } = await finance('/api/es/ErOnlyOne', { erId })
  const { data: refund } = await finance('/api/es/submitErReFund', {
    referErId: erId, details: [{ referRecordId: report.esDetails.list[0].recordId, amount: 5 }],
  })
  // A submitted refund changes nothing yet; the money becomes available with the approval below.
  expect(left()).toBe(before)
  const { data: inbox } = await finance('/api/sys/getBillAll', { getType: 1, page: 0, rows: 0 })
  const { wfvtId } = inbox.list.find(({ billId }: { billId: number }) => billId === refund)
  await finance('/api/sys/modifyStatus', { wfvtId, status: 1 })
  expect(left()).toBe(cents(before - 5))
})

/**
 * Must stay above the table of refused budgets, which calls it while the module loads. The tests
 * further up use it inside their callbacks, which run later.
 */
const custom = (begin: string, end: string, amount: number) => ({
  budgetType: CUSTOM, budgetYearBegin: begin, budgetYearEnd: end,
  expensesDetailFormList: [{ detailDimensionFormList: [{ beginTime: begin, endTime: end, amount }] }],
})

// Each row breaks one rule and leaves the rest of budgetFor valid, so the message shows which
// check refused. The amount 0 is fine for a period but makes the total 0, and the two monthly
// spans share both their first and their last day.
test.each([
  ['不能早于开始时间', { budgetExpensesList: [custom('2027-05-02', '2027-05-01', 10)] }],
  ['不能小于0', { budgetExpensesList: [custom('2027-05-01', '2027-05-01', -10)] }],
  ['总额不能小于等于零', { budgetExpensesList: [custom('2027-05-01', '2027-05-01', 0)] }],
  ['年份不得重复', { budgetExpensesList: [monthly(1, true), monthly(2, true)] }],
  ['请输入摘要', { summary: ' ' }],
])('a budget is refused: %s', async (message, fields) => {
  const answer = await finance('/api/bgBudgetAll/addBudget', { ...budgetFor(await newProject()), ...fields })
  expect(answer).toMatchObject({ status: 500, message: expect.stringContaining(message) })
})

test('a changed project needs approval, but can still be chosen until then', async () => {
  const [trader, head] = await Promise.all(['13800000032', '13800000031'].map(signIn))
  const { data: projectId } = await trader('/api/sys/project', { projectName: '门店改造', status: 3, statusName: '否' })
  // Counts the matches in the list from which users choose a project: 1 if it is offered and 0 if
  // not.
  const offered = async () =>
    (await trader('/api/sys/selectErProject', { status: 0, excludeFinished: true, keyword: '门店改造' })).data.list.length
  const project = async () => (await head('/api/sys/getProject', { projectId })).data
  const decide = async (status: number) =>
    head('/api/sys/modifyStatus', { wfvtId: (await project()).verifierUser.wfvtId, status, backMessage: '测试' })
  // A new project is not offered until it has been approved for the first time.
  expect([await offered(), (await project()).status]).toEqual([0, 3])
  // While the first approval is pending, the project cannot be changed.
  expect((await trader('/api/sys/updateProject', { ...(await project()), introduction: '改' })).status).toBe(500)
  await decide(1)
  expect([await offered(), (await project()).status]).toEqual([1, 0])

  await trader('/api/sys/updateProject', { ...(await project()), status: 1 })
  // During the approval statusName carries the requested state: '是' leads to status 1 once
  // approved, and '否' led to 0 above.
  expect(await project()).toMatchObject({ status: 3, statusName: '是' })
  expect(await offered()).toBe(1)
  // Rejects the change. The project is then submitted again just as it was read, still asking to
  // be finished, and this time approved.
  await decide(2)
  await trader('/api/sys/updateProject', await project())
  await decide(1)
  // It is finished now, and excludeFinished removes it from the list.
  expect([await offered(), (await project()).status]).toEqual([0, 1])
})

test('linking a project to a group changes nothing else, and a group with projects cannot be deleted', async () => {
  const { data: groupId } = await boss('/api/sys/createOrUpdateProjectGroup', { groupName: '测试组' })
  const projectId = await newProject()
  const before = (await boss('/api/sys/getProject', { projectId })).data
  // Sends nothing but the two ids. The comparison below proves that fields missing from the
  // request keep their values.
  expect((await boss('/api/sys/updateProject', { groupId, projectId })).status).toBe(200)
  expect((await boss('/api/sys/getProject', { projectId })).data).toEqual({ ...before, groupId, groupName: '测试组' })
  expect((await boss('/api/sys/deleteProjectGroup', { groupId })).message).toContain('使用')
  // Once its only project is deleted, the group is no longer in use and can go.
  await boss('/api/sys/delData', { sourceTable: 'sys_project', value: projectId })
  expect((await boss('/api/sys/deleteProjectGroup', { groupId })).status).toBe(200)
})
