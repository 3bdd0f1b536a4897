import { amountOf } from '@/shell/format'

type End = string | number

const WHOLE = /^\d*$/
export const ONE_DECIMAL = /^(\d+(\.\d)?)?$/

/** Returns a validator for range filters: its message is `wrong` for invalid numbers, `disordered` if `from` exceeds `to`. */
export const rangeFault = (wrong: string, disordered: string, pattern = WHOLE) => (from: End, to: End) =>
  [from, to].some((end) => !pattern.test(String(end))) ? wrong : amountOf(from) > amountOf(to) && disordered
