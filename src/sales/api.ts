import { ask, listOf } from '@/shell/http'
import type { ContractType } from './records'

/** The types of sales contracts; a new one takes the first. */
export const omType = async () => listOf<ContractType>(await ask('/api/om/omType', { status: 0, docType: 1 }))
