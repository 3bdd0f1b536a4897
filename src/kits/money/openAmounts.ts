import { difference } from '@/components/decimal'
import type { Source } from '@/components/list/pagedList'
import { moneyFormat } from '@/shell/format'
import { listOf, showError } from '@/shell/http'
import { sameId } from '@/shell/session'

/**
 * Reloads the chosen rows of a list before they are paid or settled, to detect stale amounts: a colleague may have paid them, or
 * the user's last attempt succeeded although its answer was lost. Rows that are no longer in the list become undefined. Without
 * an answer it shows an error and returns undefined: then do not send anything. `number` is the key of the document number, by
 * which the list is searched.
 */
export async function refreshOpenAmounts<Row>(source: Source<Row>, rows: Row[], id: keyof Row, number: keyof Row) {
  const numbers = [...new Set(rows.flatMap((row) => row[number] ?? []))]
  const answers = await Promise.all(numbers.map((keyword) => source({ keyword, page: 1, rows: 100 })))
  const lost = answers.find(({ status }) => !status)
  if (lost) return void showError(lost)
  // If the user may not read the list, the server checks the rows when they are sent.
  if (answers.some(({ status }) => status !== 200)) return rows
  const open = answers.flatMap(({ data }) => listOf<Row>(data))
  return rows.map((row) => {
    const now = open.find((one) => sameId(one[id], row[id]))
    // Keep the fields that the screen has added to its rows.
    return now && { ...row, ...now }
  })
}

/** Message for an open amount that has changed since the user saw it: the amounts in the form have to be checked again. */
export function changeText(seen: number, open: number, done: '付款' | '收款' | '核销') {
  const change = open < seen ? `期间已${done}${moneyFormat(difference(seen, open))}元` : '金额已有变化'
  return `${change}，请核对后再确认`
}

interface Term {
  settlementId: number
  sellsOrderNo: string
  amount: number
}

/**
 * For the `check` of a form in which plan terms can only be settled completely. Returns a message if the open amount of a term
 * has changed since it was chosen, or '' if the terms cannot be reloaded, which has been reported already.
 */
export async function checkUnchanged<Row extends Term>(source: Source<Row>, terms: Row[]) {
  const now = await refreshOpenAmounts(source, terms, 'settlementId', 'sellsOrderNo')
  if (!now) return ''
  return now.every((term, at) => term?.amount === terms[at].amount) ? undefined : '所选计划的待结金额已有变化，请返回重新选择'
}
