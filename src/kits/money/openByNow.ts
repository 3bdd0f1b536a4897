import type { Source } from '@/components/list/pagedList'
import { listOf } from '@/shell/http'

interface Listed {
  recordId?: number | string
  billNo?: string
}

/**
 * The same rows with what is open of them by now: colleagues receive and pay, too, and whoever tries again after a lost answer
 * may have done it already. Where nothing is left, the row stays as it was, and the server refuses it.
 */
export async function openByNow<Row extends Listed>(source: Source<Row>, rows: Row[]): Promise<Row[]> {
  const numbers = [...new Set(rows.flatMap(({ billNo }) => billNo ?? []))]
  const answers = await Promise.all(numbers.map((keyword) => source({ keyword, page: 1, rows: 100 })))
  const found = answers.flatMap(({ data }) => listOf<Row>(data))
  return rows.map((row) => found.find(({ recordId }) => recordId === row.recordId) ?? row)
}

export const CHANGED = '金额已有变化，请核对后再确认'
