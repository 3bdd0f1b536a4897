import { product, quotient, round, sum } from '@/components/decimal'
import type { Figure } from './FigureCard.vue'

/** The ratio of a part to its whole, rounded to hundredths. If the whole is 0, any part counts as 100%. */
export const ratioOf = (part: number, whole: number) => (whole ? round(quotient(part, whole)) : part > 0 ? 1 : 0)

/** The ratio as a percentage, at most 100%. */
export const ringLabel = (ratio: number) => `${product(Math.min(ratio, 1), 100).toFixed(2)}%`

/** The progress from 0 to 1, given the completed and the remaining amount. */
export const done = (part: number | null, rest: number) => ratioOf(part ?? 0, sum([part, rest]))

/** Figures with an explanation that opens on tap. */
export const uninvoiced = (amount: number): Figure => ['未开票', amount, '未开票金额等于已结算金额减去已开票金额']
export const moved = (label: string, amount: number): Figure =>
  [label, amount, '已收付金额等于收款金额减去退款金额', '已收付']
export const unmoved = (label: string, amount: number): Figure =>
  [label, amount, '未收付款等于未收款金额减去未退款金额', '未收付']
