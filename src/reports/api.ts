import { pages } from '@/components/list/pagedList'
import type { Balance } from './records'

export const receivables = pages<Balance>('/api/aa/receivableManagement')
export const payables = pages<Balance>('/api/sys/getOutputCurrentSituation')
