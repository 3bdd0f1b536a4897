import { pages } from '@/components/list/pagedList'
import type { SpendingRecord } from './records'

/** Records that a document may take over as its lines. */
export const openRecords = pages<SpendingRecord>('/api/es/leadInRecord')
export const spendingRecords = pages<SpendingRecord>('/api/es/ExpenditureRecord')
