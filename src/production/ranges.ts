import { amountOf } from '@/shell/format'

type End = string | number

const WHOLE = /^\d*$/
export const ONE_DECIMAL = /^(\d+(\.\d)?)?$/

/** What is wrong with the two ends of a filter: they are not such numbers as it takes, or in the wrong order. */
export const rangeFault = (wrong: string, disordered: string, pattern = WHOLE) => (from: End, to: End) =>
  [from, to].some((end) => !pattern.test(String(end))) ? wrong : amountOf(from) > amountOf(to) && disordered
