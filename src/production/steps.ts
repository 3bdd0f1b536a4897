import type { OrderProcedure, ProcedureLine } from './records'

/** A stored step for the form. Fills `responseIdList` from `principal`, since some steps are stored without the list. */
export const stored = (step: Partial<ProcedureLine>): OrderProcedure => ({
  ...(step as OrderProcedure),
  principalName: step.principalName ?? '',
  responseIdList: step.responseIdList?.length
    ? step.responseIdList
    : String(step.principal ?? '').split(',').filter(Boolean).map(Number),
})
