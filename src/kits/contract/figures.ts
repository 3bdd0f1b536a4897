import { product, quotient, round, sum } from '@/components/decimal'
import type { Figure } from './FigureCard.vue'

/** How much of a whole is done, in hundredths. Where there is no whole, whatever has been done is all of it. */
export const ratioOf = (part: number, whole: number) => (whole ? round(quotient(part, whole)) : part > 0 ? 1 : 0)

/** Never more than all of it. */
export const ringLabel = (ratio: number) => `${product(Math.min(ratio, 1), 100).toFixed(2)}%`

/** How far the first of two amounts has come that make up a whole. */
export const done = (part: number | null, rest: number) => ratioOf(part ?? 0, sum([part, rest]))

/** Figures that explain themselves to whoever taps them. Money counts as moved less what has gone back. */
export const uninvoiced = (amount: number): Figure => ['未开票', amount, '未开票金额等于已结算金额减去已开票金额']
export const moved = (label: string, amount: number): Figure =>
  [label, amount, '已收付金额等于收款金额减去退款金额', '已收付']
export const unmoved = (label: string, amount: number): Figure =>
  [label, amount, '未收付款等于未收款金额减去未退款金额', '未收付']
