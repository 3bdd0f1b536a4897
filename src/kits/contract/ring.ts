import { product, quotient, round } from '@/components/decimal'

/** How much of a whole is done, in hundredths. Where there is no whole, whatever has been done is all of it. */
export const ratioOf = (part: number, whole: number) => (whole ? round(quotient(part, whole)) : part > 0 ? 1 : 0)

/** Never more than all of it. */
export const ringLabel = (ratio: number) => `${product(Math.min(ratio, 1), 100).toFixed(2)}%`
