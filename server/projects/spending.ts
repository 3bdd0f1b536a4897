/** What counts against the budgets of projects. */
import { BY_TYPE, RUNNING } from '../../src/projects/records'
import { cents, dayOf, moneyText, refuse, sum, type Call, type Company } from '../core'
import { budgets, type Budget, type Item, type Period, type Span } from './records'

/** Something that a project spends. All that is known by one document together is what that document spends. */
export interface Spending {
  /** The documents by which it is known: a record, its report, a contract. */
  documents: (number | undefined)[]
  /** The type of expense. */
  typeId?: number
  typeName: string
  date: string
  amount: number
  /** What its document asks for, where more counts: whoever spends less than before is not held up. */
  asked?: number
  /** It is approved, and stands in the books. */
  booked: boolean
  title: string
  /** The report or, in its place, the contract. */
  erNo?: string
  sellsOrderNo?: string
  payee: string
}

type Source = (company: Company, projectId: number) => Spending[]

const sources: Source[] = []

/** Whatever lets projects spend money enters it here once, when the server starts. Nothing may come from two of them. */
export const spends = (source: Source) => void sources.push(source)
export const spentOn: Source = (company, projectId) => sources.flatMap((source) => source(company, projectId))

export interface Slot {
  span: Span
  item: Item
  period: Period
  /** What counts here, each with its share, and the whole of which it is one. */
  spent: (Spending & { of: Spending })[]
  /** Below 0 as soon as it is exceeded. */
  left: number
}

export const isIn = ({ beginTime, endTime }: Period, { date }: Spending) => date >= beginTime && date <= endTime

const isMeant = ({ budgetType }: Budget, { item, period }: Slot, spending: Spending) =>
  isIn(period, spending) && (budgetType !== BY_TYPE || item.expenditureId === spending.typeId)

const spentBy = (company: Company, { projectId }: Budget) => (projectId ? spentOn(company, projectId) : [])

/**
 * A budget with what counts against it. An expense for which several periods are meant can use what they leave together: day
 * by day, each takes from the period that ends first, so that nothing stays unused that a later one could have had.
 */
export function slotsOf(company: Company, budget: Budget, counted = spentBy(company, budget)): Slot[] {
  const slots: Slot[] = budget.spans.flatMap((span) =>
    span.items.flatMap((item) => item.periods.map((period) => ({ span, item, period, spent: [], left: period.amount }))))
  const byEnd = [...slots].sort((a, b) => a.period.endTime.localeCompare(b.period.endTime))
  // What came back makes room for all others.
  const inOrder = [...counted].sort((a, b) => Number(a.amount > 0) - Number(b.amount > 0) || a.date.localeCompare(b.date))
  for (const spending of inOrder) {
    let rest = spending.amount
    const take = (slot: Slot, amount: number) => {
      if (!amount) return
      slot.spent.push({ ...spending, amount, of: spending })
      slot.left = cents(slot.left - amount)
      rest = cents(rest - amount)
    }
    const own = byEnd.filter((slot) => isMeant(budget, slot, spending))
    for (const slot of own) take(slot, Math.min(rest, Math.max(slot.left, 0)))
    // What is too much stands where more is allowed.
    const last = own.find(({ item }) => item.excessSubmit) ?? own[0]
    if (last) take(last, rest)
  }
  return slots
}

/** What was spent in the time of a budget by type, on types that it does not name. It limits none of that. */
export const unplanned = (company: Company, budget: Budget, slots: Slot[]) =>
  spentBy(company, budget).filter((one) =>
    slots.some(({ period }) => isIn(period, one)) && !slots.some((slot) => isMeant(budget, slot, one)))

export const total = (spent: Spending[]) => sum(spent, ({ amount }) => amount)

const OVER_BUDGET = 308

/**
 * Refuses a document that is stored by now if a budget does not bear it. Where the budget allows for more, the user may
 * send the document again and say so.
 */
export function checkBudget({ company, body }: Pick<Call, 'company' | 'body'>, documentId: number) {
  const isOf = ({ documents }: Spending) => documents.includes(documentId)
  const exceeded = budgets.of(company)
    // One that has ended still holds for what is dated into its time.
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
  const what = item.expenditureId ? `“${spent[0].typeName}”` : ''
  const over = moneyText(-left)
  refuse(OVER_BUDGET, `项目“${budget.projectName}”${days}${what}的支出将超出预算${over}元，${binding ? '不能提交' : '是否继续提交？'}`, {
    excessSubmit: binding ? 1 : 0,
  })
}

/** The same for what nobody is asked about: only a binding budget holds it up. */
export const keepToBudget = (company: Company, documentId: number) =>
  checkBudget({ company, body: { excessSubmit: true } }, documentId)
