import type { Company } from './people'

/** Creates a list from indexes: `many(40, (i) => …)`. With `pick` and `vary`, demo data is the same at every start. */
export const many = <T>(count: number, make: (index: number) => T) => Array.from({ length: count }, (_, i) => make(i))

/** Pseudo-random number from 0 to below 1, always the same for an index. */
const scattered = (index: number) => (Math.imul(index + 1, 2654435761) >>> 0) / 2 ** 32

export const pick = <T>(list: readonly T[], index: number) => list[Math.floor(scattered(index) * list.length)]

/** Pseudo-random integer from `from` to `to`. */
export const vary = (index: number, from: number, to: number) => from + Math.floor(scattered(index + 7) * (to - from + 1))

/** 9:00 on the first day of the company's start period. */
export const startOf = ({ startPeriod }: Company) => startPeriod.replace('年', '-').replace('月', '-01 09:00:00')
