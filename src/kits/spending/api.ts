import { pages } from '@/components/list/pagedList'
import { call, recordOf } from '@/shell/http'
import type { SpendingRecord } from './records'

/** Records that a document may take over as its lines. */
export const openRecords = pages<SpendingRecord>('/api/es/leadInRecord')
export const spendingRecords = pages<SpendingRecord>('/api/es/ExpenditureRecord')

/** Whether somebody has deleted a record meanwhile: a document that still names it could not be saved. */
export async function isGone(recordId: number | string) {
  const { status, data } = await call('/api/es/ExpenditureRecordOne', { recordId }, { quiet: true })
  return !!status && !recordOf(data)
}
