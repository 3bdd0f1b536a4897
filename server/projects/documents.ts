/** The documents that count against the budgets of projects, and the demo budgets. */
import dayjs from 'dayjs'
import { ON_HOLD, PAID, PARTLY_PAID, REFUND, UNPAID } from '../../src/expense/records'
import type { SpendingRecord } from '../../src/kits/spending/records'
import { periodsOf } from '../../src/projects/periodTable'
import {
  BY_TOTAL, BY_TYPE, BY_USER, DRAFT, MONTHS, OPEN, QUARTERS, WAITING, YEAR, type PeriodKind,
} from '../../src/projects/records'
import { isOneOf } from '../../src/shell/status'
import { at, booked, cents, daysAgo, demoData, matches, perform, withRole, type Body, type Company } from '../core'
import { reports } from '../expense'
import type { Report } from '../expense/records'
import { partners } from '../masterdata'
import { ABORTED, contracts, DONE, PURCHASES, RUNNING, typeName, WAITING as IN_APPROVAL, type Contract } from '../sales'
import { shownRecord, spendingRecords } from '../spending'
import { approval } from './budgets'
import { budgets, projects } from './records'
import { addSpendingSource, spentOn, total, type Spending } from './spending'

/** The amount of a purchase contract that counts: all of it after submission, but only the settled part once it has ended. */
function committed({ status, amount }: Pick<Contract, 'status' | 'amount'>, settled: number) {
  // While a contract of 800 is in approval or running, 800 counts even if 300 is settled. Once it
  // is done or aborted, 300 counts. In any other state, such as a draft, it counts as 0.
  if (isOneOf(status, IN_APPROVAL, RUNNING)) return amount
  return isOneOf(status, DONE, ABORTED) ? settled : 0
}

addSpendingSource((company, projectId) =>
  contracts.of(company)
    .filter(({ docType }) => docType === PURCHASES)
    .flatMap((contract) => {
      const { sellsOrderId, agreed } = contract
      // A pending change can move a contract to another project. Both projects have to see it
      // then, because either version may turn out to be the valid one.
      if (![contract.projectId, agreed?.projectId].includes(projectId)) return []
      const settled = booked(company, 'payable', {}, { contractId: sellsOrderId })
      // Gives 0 for a version that belongs to another project, so the comparison below never picks
      // an amount that this project does not bear.
      const costOf = (one: typeof agreed | Contract) => (one?.projectId === projectId ? committed(one, settled) : 0)
      // A pending change may be approved or rejected, so the version with the higher amount counts.
      const one = agreed && costOf(agreed) > costOf(contract) ? agreed : contract
      // If a contract over 800 is being changed to 500, 800 counts until the change is approved,
      // and 500 after that. A change from 500 to 800 counts as 800 at once.
      if (!costOf(one)) return []
      const common = {
        documents: [sellsOrderId], typeId: one.orderType, typeName: typeName(company, one), date: one.signTime,
        title: one.sellsOrderAbstract, sellsOrderNo: one.sellsOrderNo,
        payee: partners.find(company, one.relatedId)?.relatedName ?? '',
      }
      // The amount is split into a settled part, which is booked, and the open rest. With 800 in
      // force, 500 requested and 200 settled, the parts are 200 and 600, and asked is 300: what
      // the present version itself still needs. Parts of 0 are dropped, so a fully settled
      // contract gives one entry.
      return [
        { ...common, amount: settled, booked: true },
        { ...common, amount: cents(costOf(one) - settled), asked: cents(costOf(contract) - settled), booked: false },
      ].filter(({ amount }) => amount)
    }))

/**
 * In these states a report counts as booked, and a refund starts to give money back.
 */
const APPROVED = [UNPAID, PARTLY_PAID, PAID, ON_HOLD]

/**
 * Leaves out documents and booked, because the two callers below determine them differently.
 */
const asSpent = (line: SpendingRecord, erNo?: string): Omit<Spending, 'documents' | 'booked'> => ({
  typeId: line.expensesType, typeName: line.typeName, date: line.expensesDate, amount: line.amount, title: line.serviceName, erNo,
  payee: line.reciver,
})

/** Whether a report settles a contract that has a project: the contract counts already, so the report must not count again. */
function countsInContract(company: Company, { sellOrderId }: Pick<Report, 'sellOrderId'>) {
  // If the contract has no project, neither now nor in its agreed version, it counts nowhere, and
  // the report counts for its own project instead.
  const contract = contracts.find(company, sellOrderId)
  return !!(contract?.projectId ?? contract?.agreed?.projectId)
}

/** Spending records count as soon as they are saved, with or without a report. */
addSpendingSource((company, projectId) =>
  spendingRecords(company).flatMap((row) => {
    const report = reports.find(company, row.erId)
    // The project of the record itself takes precedence, then that of its report, then that of its
    // contract. A record in a report for project A that names project B counts for B.
    const spentFor = row.projectId ?? report?.projectId ?? contracts.find(company, row.sellsOrderId)?.projectId
    if (spentFor !== projectId || (report && countsInContract(company, report))) return []
    // Both ids are listed, so the entry can be found through the record and through its report. A
    // record without a report, or in one that is not approved yet, counts as not booked.
    return [{
      ...asSpent(shownRecord(company)(row), report?.erNo ?? row.recordNo), documents: [row.recordId, row.erId],
      booked: !!report && isOneOf(report.status, ...APPROVED),
    }]
  }))

/** Refunds have negative amounts, so that the money can be spent again. */
addSpendingSource((company, projectId) =>
  reports.of(company)
    .filter((one) => one.erCategory === REFUND && isOneOf(one.status, ...APPROVED) && !countsInContract(company, one))
    .flatMap(({ erId, erNo, projectId: ofReport, lines = [] }) =>
      lines
        .filter((line) => (line.projectId ?? ofReport) === projectId)
        .map((line) => ({ ...asSpent(line, erNo), documents: [erId], booked: true }))))

/** A round amount above the present spending. */
const enoughFor = (spent: Spending[]) => Math.ceil((total(spent) * 1.2 + 20_000) / 10_000) * 10_000

/**
 * Plans each period from the spending that falls into it. A period with 83,000 spent gets 83,000 *
 * 1.2 + 20,000 = 119,600, rounded up to 120,000; one without spending gets 20,000. The undefined
 * type stands for an item that covers all types.
 */
function spanOf(kind: PeriodKind, year: number, spent: Spending[], types: (number | undefined)[]): Body {
  return {
    budgetType: kind, budgetYearBegin: `${year}-01-01`, budgetYearEnd: `${year}-12-31`,
    expensesDetailFormList: types.map((expenditureId) => ({
      expenditureId, excessSubmit: '1',
      detailDimensionFormList: periodsOf(kind, year).map((period) => ({
        ...period,
        amount: enoughFor(spent.filter(({ typeId, date }) =>
          matches(expenditureId, typeId) && date >= period.beginTime && date <= period.endTime)),
      })),
    })),
  }
}

const kinds = [MONTHS, QUARTERS, MONTHS, YEAR]
/**
 * Positions in the list of the nine projects with the highest spending, each showing one special
 * case. Those at 2, 3 and 4 simply end up in force.
 */
const [CHANGED, BY_TYPES, OLD, SENT, KEPT, STOPPED] = [0, 1, 5, 6, 7, 8]

/** Creates budgets in all states for the projects with the highest spending. */
demoData((company) => {
  const [writer] = withRole(company, 'cwry')
  const [boss] = withRole(company, 'cjgly')
  const year = dayjs().year()
  const busy = projects.of(company)
    .filter(({ system, status }) => system === BY_USER && status === OPEN)
    .map(({ projectId, projectName }) => ({ projectId, projectName, spent: spentOn(company, projectId) }))
    .sort((a, b) => total(b.spent) - total(a.spent))
  // The first budget is dated 60 days ago and the ninth 20 days ago.
  busy.slice(0, 9).forEach(({ projectId, projectName, spent }, index) => at(daysAgo(60 - index * 5), () => {
    const byType = index === BY_TYPES
    // A budget by type gets items for at most four of the types that occur, so spending on further
    // types remains outside it.
    const types = byType ? [...new Set(spent.map(({ typeId }) => typeId))].slice(0, 4) : [undefined]
    const body = {
      summary: `${projectName}预算`, projectId, budgetType: byType ? BY_TYPE : BY_TOTAL, status: index === KEPT ? DRAFT : WAITING,
      incomeAmount: enoughFor(spent) + 800_000,
      remarks: index % 3 ? '' : '按合同交付计划编制，超出部分须说明原因。',
      budgetExpensesList: (index === OLD ? [year - 1] : [year - 1, year])
        .map((one) => spanOf(kinds[index % kinds.length], one, spent, types)),
    }
    // The budgets pass through the same handlers as requests of a client, so save checks them too.
    // Fields in more replace those of body.
    const send = (path: string, more: Body = {}) =>
      budgets.get(company, perform(company, writer, `/api/bgBudgetAll/${path}`, { ...body, ...more }))
    const budget = send('addBudget')
    // One budget stays in approval and one stays a draft, so neither may reach the agreement
    // below.
    if ([SENT, KEPT].includes(index)) return
    approval.agree(company, budget)
    // The first budget is in force by now, so editing it adds a second version, and agreeing to
    // that one replaces the first.
    if (index === CHANGED) approval.agree(company, send('editBudget', { id: budget.id, remarks: '增加备件费用' }))
    if (index === STOPPED) perform(company, boss, '/api/bgBudgetAll/stopBudget', { id: budget.id })
  }))
})
