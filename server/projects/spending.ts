/** The spending of projects, and its check against their budgets. */
import { BY_TYPE, RUNNING } from '../../src/projects/records'
import { cents, dayOf, moneyText, refuse, sum, type Call, type Company } from '../core'
import { budgets, type Budget, type Item, type Period, type Span } from './records'

/** An amount that a project spends. A document can cause several of them; `documents` has its id in each. */
export interface Spending {
  /** The ids of a spending record and its report, or of a contract. */
  documents: (number | undefined)[]
  /** The type of the expense or purchase contract. */
  typeId?: number
  typeName: string
  date: string
  amount: number
  /**
   * The amount that counts when the document itself is checked. It is lower than `amount` while a change that reduces a contract
   * is pending: the change must not be refused because of the old amount.
   */
  asked?: number
  /** Approved and booked in the ledger. */
  booked: boolean
  title: string
  /** The number of the report or record; contracts have `sellsOrderNo` instead. */
  erNo?: string
  sellsOrderNo?: string
  payee: string
}

type Source = (company: Company, projectId: number) => Spending[]

const sources: Source[] = []

/** Registers a source of spending when the server starts. No amount may come from two sources. */
export const addSpendingSource = (source: Source) => void sources.push(source)
export const spentOn: Source = (company, projectId) => sources.flatMap((source) => source(company, projectId))

/** A period of a budget item, with the spending that counts there. */
export interface Slot {
  span: Span
  item: Item
  period: Period
  /** `amount` is the part that counts in this period, `of` the whole spending. */
  spent: (Spending & { of: Spending })[]
  /** Below 0 if the budget is exceeded. */
  left: number
}

export const isIn = ({ beginTime, endTime }: Period, { date }: Spending) => date >= beginTime && date <= endTime

const appliesTo = ({ budgetType }: Budget, { item, period }: Slot, spending: Spending) =>
  isIn(period, spending) && (budgetType !== BY_TYPE || item.expenditureId === spending.typeId)

const spentBy = (company: Company, { projectId }: Budget) => (projectId ? spentOn(company, projectId) : [])

/**
 * The periods of a budget with the spending that counts in each. An expense can belong to several periods and use up the rest of
 * all of them. Expenses are assigned in the order of their dates, and each takes from the period that ends first. This leaves the
 * longer periods to later expenses.
 */
export function slotsOf(company: Company, budget: Budget, counted = spentBy(company, budget)): Slot[] {
  const slots: Slot[] = budget.spans.flatMap((span) =>
    span.items.flatMap((item) => item.periods.map((period) => ({ span, item, period, spent: [], left: period.amount }))))
  const byEnd = [...slots].sort((a, b) => a.period.endTime.localeCompare(b.period.endTime))
  // Refunds come first, since they make room for all other spending.
  const inOrder = [...counted].sort((a, b) => Number(a.amount > 0) - Number(b.amount > 0) || a.date.localeCompare(b.date))
  for (const spending of inOrder) {
    let rest = spending.amount
    const take = (slot: Slot, amount: number) => {
      if (!amount) return
      slot.spent.push({ ...spending, amount, of: spending })
      slot.left = cents(slot.left - amount)
      rest = cents(rest - amount)
    }
    const own = byEnd.filter((slot) => appliesTo(budget, slot, spending))
    for (const slot of own) take(slot, Math.min(rest, Math.max(slot.left, 0)))
    // Assign the excess to an item that may be exceeded, if there is one.
    const last = own.find(({ item }) => item.excessSubmit) ?? own[0]
    if (last) take(last, rest)
  }
  return slots
}

/** For a budget by type: the spending in its periods on other types, which it does not limit. */
export const unplanned = (company: Company, budget: Budget, slots: Slot[]) =>
  spentBy(company, budget).filter((one) =>
    slots.some(({ period }) => isIn(period, one)) && !slots.some((slot) => appliesTo(budget, slot, one)))

export const total = (spent: Spending[]) => sum(spent, ({ amount }) => amount)

const OVER_BUDGET = 308

/**
 * Refuses a document that exceeds a budget. Call it after saving the document. If the budget may be exceeded, the user can
 * confirm that, and the client sends the document again with `excessSubmit`.
 */
export function checkBudget({ company, body }: Pick<Call, 'company' | 'body'>, documentId: number) {
  const isOf = ({ documents }: Spending) => documents.includes(documentId)
  const exceeded = budgets.of(company)
    // Budgets whose time is over still have this status: they limit documents with an earlier date.
    .filter(({ status }) => status === RUNNING)
    .flatMap((budget) => {
      const spent = spentBy(company, budget).map((one) => (isOf(one) ? { ...one, amount: one.asked ?? one.amount } : one))
      const without = slotsOf(company, budget, spent.filter((one) => !isOf(one)))
      return slotsOf(company, budget, spent)
        .filter(({ left }, at) => left < Math.min(without[at].left, 0))
        .map((slot) => ({ ...slot, budget }))
    })
  const binding = exceeded.find(({ item }) => !item.excessSubmit)
  const slot = binding ?? exceeded[0]
  if (!slot || (!binding && body.excessSubmit)) return
  const { budget, item, period, spent, left } = slot
  const days = [...new Set([period.beginTime, period.endTime].map(dayOf))].join('至')
  const typeText = item.expenditureId ? `“${spent[0].typeName}”` : ''
  const over = moneyText(-left)
  refuse(OVER_BUDGET, `项目“${budget.projectName}”${days}${typeText}的支出将超出预算${over}元，${binding ? '不能提交' : '是否继续提交？'}`, {
    excessSubmit: binding ? 1 : 0,
  })
}

/** The same check where the user cannot confirm anything: only budgets that must not be exceeded refuse the document. */
export const keepToBudget = (company: Company, documentId: number) =>
  checkBudget({ company, body: { excessSubmit: true } }, documentId)
