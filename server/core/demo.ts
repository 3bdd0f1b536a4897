import type { Company } from './people'

/** Some of each, and the same at every start: `many(40, (i) => …)`. */
export const many = <T>(count: number, make: (index: number) => T) => Array.from({ length: count }, (_, i) => make(i))

/** Scatters the numbers from 0 on over the range from 0 to below 1. */
const scattered = (index: number) => (Math.imul(index + 1, 2654435761) >>> 0) / 2 ** 32

export const pick = <T>(list: readonly T[], index: number) => list[Math.floor(scattered(index) * list.length)]

/** A whole number between two others. */
export const vary = (index: number, from: number, to: number) => from + Math.floor(scattered(index + 7) * (to - from + 1))

/** The morning on which a company began to work with the system. */
export const startOf = ({ startPeriod }: Company) => startPeriod.replace('年', '-').replace('月', '-01 09:00:00')
