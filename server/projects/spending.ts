/** What counts against the budgets of projects. */
import { BY_TYPE, RUNNING } from '../../src/projects/records'
import { cents, dayOf, moneyText, refuse, sum, type Call, type Company } from '../core'
import { budgets, statusOf, type Budget, type Item, type Period, type Span } from './records'

/** Something that a project spends. All that is known by one document together is what that document spends. */
export interface Spending {
  /** The documents by which it is known: a record, its report, a contract. */
  documents: (number | undefined)[]
  /** The type of expense. */
  typeId?: number
  typeName: string
  date: string
  amount: number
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
  spent: Spending[]
}

const covers = ({ beginTime, endTime }: Period, { date }: Spending) => date >= beginTime && date <= endTime

/** A budget with all that counts against it, each thing in the first period that is meant for it. */
export function slotsOf(company: Company, { projectId, budgetType, spans }: Budget): Slot[] {
  const slots: Slot[] = spans.flatMap((span) =>
    span.items.flatMap((item) => item.periods.map((period) => ({ span, item, period, spent: [] }))))
  const meant = ({ item }: Slot, { typeId }: Spending) => budgetType !== BY_TYPE || item.expenditureId === typeId
  for (const spending of projectId ? spentOn(company, projectId) : []) {
    slots.find((slot) => covers(slot.period, spending) && meant(slot, spending))?.spent.push(spending)
  }
  return slots
}

export const total = (spent: Spending[]) => sum(spent, ({ amount }) => amount)

const OVER_BUDGET = 308

/**
 * Refuses a document that is stored by now if a budget does not bear it. Where the budget allows for more, the user may
 * send the document again and say so.
 */
export function checkBudget({ company, body }: Pick<Call, 'company' | 'body'>, documentId: number) {
  const isOf = ({ documents }: Spending) => documents.includes(documentId)
  const exceeded = budgets.of(company)
    .filter((budget) => !!budget.projectId && statusOf(budget) === RUNNING)
    .flatMap((budget) => slotsOf(company, budget).map((slot) => ({ ...slot, budget })))
    .filter(({ period, spent }) => total(spent.filter(isOf)) > 0 && total(spent) > period.amount)
  const binding = exceeded.find(({ item }) => !item.excessSubmit)
  const slot = binding ?? exceeded[0]
  if (!slot || (!binding && body.excessSubmit)) return
  const { budget, item, period, spent } = slot
  const days = [...new Set([period.beginTime, period.endTime].map(dayOf))].join('至')
  const what = item.expenditureId ? `“${spent[0].typeName}”` : ''
  const over = moneyText(cents(total(spent) - period.amount))
  refuse(OVER_BUDGET, `项目“${budget.projectName}”${days}${what}的支出将超出预算${over}元，${binding ? '不能提交' : '是否继续提交？'}`, {
    excessSubmit: binding ? 1 : 0,
  })
}
