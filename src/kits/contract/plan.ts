import dayjs from 'dayjs'
import { difference, fixed, product, quotient, round, share, sum, toFraction, toPercent, type Num } from '@/components/decimal'
import type { SettlementTerm } from '@/masterdata/records'
import { DAY } from '@/shell/format'
import { dayOnWire } from './fields'
import type { SettlementCondition } from './records'

/** Terms that mean more than their share. */
export const ON_DELIVERY = '按交付结算'
export const ON_STOCK_IN = '按入库结算'
export const IN_INSTALLMENTS = '按分期结算'

/** The share of the contract that the terms cover, in per cent. While a plan is edited, `ration` is a percentage. */
export const covered = (terms: SettlementCondition[]) => sum(terms.map(({ ration }) => ration))

/** The terms with their amounts for this total; of a whole plan the last one takes the remaining cents. */
export function shareOut(total: Num, terms: SettlementCondition[]): SettlementCondition[] {
  const open = difference(100, covered(terms))
  const amounts = share(total, [...terms.map(({ ration }) => ration), ...(open ? [open] : [])])
  return terms.map((term, at) => ({ ...term, amount: fixed(amounts[at]) }))
}

/**
 * Percentage and amount of a term go together: one was typed, the other follows. The term that completes the plan takes
 * the rest of both, so that three thirds make a whole.
 */
export function follow(total: Num, terms: SettlementCondition[], term: SettlementCondition, typed: 'ration' | 'amount') {
  const others = terms.filter((one) => one !== term)
  const restOf = (whole: Num, key: 'ration' | 'amount') => difference(whole, ...others.map((one) => one[key]))
  if (typed === 'ration') {
    const completes = Number(term.ration) === restOf(100, 'ration')
    term.amount = fixed(completes ? restOf(total, 'amount') : quotient(product(total, term.ration), 100))
  } else {
    const completes = Number(total) > 0 && Number(term.amount) === restOf(total, 'amount')
    term.ration = completes ? restOf(100, 'ration') : round(product(quotient(term.amount, total), 100))
    // Shares that make a whole belong to amounts that do.
    if (term.ration === restOf(100, 'ration')) term.amount = fixed(restOf(total, 'amount'))
  }
}

/** A settlement condition of the company as a term of a plan. */
export const newTerm = ({ termName, ratio, settlementId }: SettlementTerm, settlementDate: string): SettlementCondition => ({
  termName, ration: toPercent(ratio), amount: 0, settlementDate, conditionId: settlementId, autoSettlement: 0, descInput: '',
})

/** The same term for another contract, of which nothing is settled yet. */
export const unsettled = (term: SettlementCondition): SettlementCondition => {
  const { termName, ration, amount, settlementDate, conditionId, autoSettlement, descInput } = term
  return { termName, ration, amount, settlementDate, conditionId, autoSettlement, descInput }
}

type Unit = 'day' | 'month'

/** How far installments lie apart. */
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

/** A plan of equal installments, or nothing where so many cannot be equal: the last one would have to pay back. */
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
