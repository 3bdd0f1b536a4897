import dayjs from 'dayjs'
import { difference, fixed, product, quotient, round, share, sum, toFraction, toPercent, type Num } from '@/components/decimal'
import type { SettlementTerm } from '@/masterdata/records'
import { DAY } from '@/shell/format'
import { dayOnWire } from './fields'
import type { SettlementCondition } from './records'

/** The names of settlement conditions with special rules. */
export const ON_DELIVERY = '按交付结算'
export const ON_STOCK_IN = '按入库结算'
export const IN_INSTALLMENTS = '按分期结算'

/** The percentage of the contract amount that the terms cover. `ration` is a percentage in editors. */
export const covered = (terms: SettlementCondition[]) => sum(terms.map(({ ration }) => ration))

/** Recalculates the amounts of the terms for a total. In a plan of 100%, the last term takes the rounding difference. */
export function shareOut(total: Num, terms: SettlementCondition[]): SettlementCondition[] {
  const open = difference(100, covered(terms))
  const amounts = share(total, [...terms.map(({ ration }) => ration), ...(open ? [open] : [])])
  return terms.map((term, at) => ({ ...term, amount: fixed(amounts[at]) }))
}

/**
 * Recalculates the amount of a term after its percentage was typed, or the reverse. The term that completes the plan takes
 * the rest of both, so that three thirds add up to 100%.
 */
export function recalculate(total: Num, terms: SettlementCondition[], term: SettlementCondition, typed: 'ration' | 'amount') {
  const others = terms.filter((one) => one !== term)
  const restOf = (whole: Num, key: 'ration' | 'amount') => difference(whole, ...others.map((one) => one[key]))
  if (typed === 'ration') {
    const completes = Number(term.ration) === restOf(100, 'ration')
    term.amount = fixed(completes ? restOf(total, 'amount') : quotient(product(total, term.ration), 100))
  } else {
    const completes = Number(total) > 0 && Number(term.amount) === restOf(total, 'amount')
    term.ration = completes ? restOf(100, 'ration') : round(product(quotient(term.amount, total), 100))
    // If the percentages add up to 100%, the amounts must add up to the total.
    if (term.ration === restOf(100, 'ration')) term.amount = fixed(restOf(total, 'amount'))
  }
}

/** Creates a term from a settlement condition of the master data. */
export const newTerm = ({ termName, ratio, settlementId }: SettlementTerm, settlementDate: string): SettlementCondition => ({
  termName, ration: toPercent(ratio), amount: 0, settlementDate, conditionId: settlementId, autoSettlement: 0, descInput: '',
})

/** Copies a term for another contract, without its id, settlements and settled amounts. */
export const copyTerm = (term: SettlementCondition): SettlementCondition => {
  const { termName, ration, amount, settlementDate, conditionId, autoSettlement, descInput } = term
  return { termName, ration, amount, settlementDate, conditionId, autoSettlement, descInput }
}

type Unit = 'day' | 'month'

/** The intervals between installments. */
export const spans: { text: string; value: number; step: [count: number, unit: Unit] }[] = [
  { text: '天', value: 5, step: [1, 'day'] },
  { text: '周', value: 1, step: [7, 'day'] },
  { text: '月', value: 2, step: [1, 'month'] },
  { text: '季度', value: 3, step: [3, 'month'] },
  { text: '半年', value: 6, step: [6, 'month'] },
  { text: '年', value: 4, step: [12, 'month'] },
]

interface Series {
  count: number
  span: number
  start: string
}

/** Creates equal installments. Returns undefined if there are so many that rounding would make the last one negative. */
export function installments(total: Num, { count, span, start }: Series, conditionId: number): SettlementCondition[] | undefined {
  const equal = Array<number>(count).fill(1)
  const [amounts, percents] = [share(total, equal), share(100, equal)]
  if (Math.min(amounts[count - 1], percents[count - 1]) < 0) return undefined
  const [steps, unit] = spans.find(({ value }) => value === span)!.step
  return equal.map((_, at) => ({
    termName: `分期结算-${at + 1}`,
    ration: percents[at],
    amount: fixed(amounts[at]),
    settlementDate: dayjs(start).add(at * steps, unit).format(DAY),
    conditionId,
    autoSettlement: 1,
    descInput: '',
  }))
}

export const termFromWire = ({ note, ...term }: SettlementCondition & { note?: string | null }): SettlementCondition =>
  ({ ...term, ration: toPercent(term.ration), descInput: term.descInput ?? note ?? undefined })

export const termOnWire = (term: SettlementCondition) => ({
  ...term,
  ration: toFraction(term.ration),
  settlementDate: dayOnWire(term.settlementDate),
  note: term.descInput || undefined,
  autoSettlement: Number(term.autoSettlement) ? 1 : 0,
})
