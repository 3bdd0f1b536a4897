import type { OrderProcedure, ProcedureLine } from './records'

/** A step as it was stored. Not every one names the people who answer for it as a list. */
export const stored = (step: Partial<ProcedureLine>): OrderProcedure => ({
  ...(step as OrderProcedure),
  principalName: step.principalName ?? '',
  responseIdList: step.responseIdList?.length
    ? step.responseIdList
    : String(step.principal ?? '').split(',').filter(Boolean).map(Number),
})
