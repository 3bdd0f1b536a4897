import type { OrderProcedure, ProcedureLine } from './records'

/** A step as it was stored. Not every one names the people who answer for it as a list. */
export const stored = (step: ProcedureLine): OrderProcedure => ({
  ...(step as OrderProcedure),
  responseIdList: step.responseIdList ?? String(step.principal ?? '').split(',').filter(Boolean).map(Number),
})
