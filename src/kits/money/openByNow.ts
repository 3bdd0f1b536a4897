import { difference } from '@/components/decimal'
import type { Source } from '@/components/list/pagedList'
import { moneyFormat } from '@/shell/format'
import { listOf, refused } from '@/shell/http'
import { sameId } from '@/shell/session'

/**
 * The chosen rows of a list with what is open of them by now, or nothing where nothing is left. Colleagues settle, receive and
 * pay, too, and whoever tries again after a lost answer may have done it already: without an answer to this question nothing
 * is sent.
 */
export async function openByNow<Row>(source: Source<Row>, rows: Row[], id: keyof Row, number: keyof Row) {
  const numbers = [...new Set(rows.flatMap((row) => row[number] ?? []))]
  const answers = await Promise.all(numbers.map((keyword) => source({ keyword, page: 1, rows: 100 })))
  const lost = answers.find(({ status }) => !status)
  if (lost) return void refused(lost)
  // What may not be read is for the server to refuse.
  if (answers.some(({ status }) => status !== 200)) return rows
  const open = answers.flatMap(({ data }) => listOf<Row>(data))
  return rows.map((row) => {
    const now = open.find((one) => sameId(one[id], row[id]))
    // Screens mark their rows, as with what an advance can be written off against.
    return now && { ...row, ...now }
  })
}

/** What the user reads once another amount is open than the one that he saw. Whatever he had typed was meant for that one. */
export function changeText(seen: number, open: number, done: '付款' | '收款' | '核销') {
  const what = open < seen ? `期间已${done}${moneyFormat(difference(seen, open))}元` : '金额已有变化'
  return `${what}，请核对后再确认`
}

interface Term {
  settlementId: number
  sellsOrderNo: string
  amount: number
}

/** Terms of contracts that are settled as a whole have to be chosen anew once somebody has settled a part: says so. */
export async function refuseChanged<Row extends Term>(source: Source<Row>, terms: Row[]) {
  const now = await openByNow(source, terms, 'settlementId', 'sellsOrderNo')
  if (!now) return ''
  return now.every((term, at) => term?.amount === terms[at].amount) ? undefined : '所选计划的待结金额已有变化，请返回重新选择'
}
