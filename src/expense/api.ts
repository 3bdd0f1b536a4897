import { sum } from '@/components/decimal'
import { pages, type Source } from '@/components/list/pagedList'
import type { Paid, WriteOffs } from '@/kits/money/records'
import type { SpendingRecord } from '@/kits/spending/records'
import { ask, call, listOf, recordOf, type Envelope } from '@/shell/http'
import { OTHER, type ExpenseReport, type OpenTerm, type ReportRow } from './records'

type Id = number | string

const quiet = { quiet: true }

export const reports = pages<ReportRow>('/api/es/Er')
/** Other expenses: an empty keyword is left out, and missing limits of the amount are sent as `null`. */
export const otherExpenses: Source<ReportRow> = ({ keyword, samount, eamount, ...query }) =>
  reports({ ...query, ...(!!keyword && { keyword }), samount: samount || null, eamount: eamount || null })
export const openTerms = pages<OpenTerm>('/api/es/getUnReceivableList')

/** Reads a report by its id or, if given, by its number. */
export const readReport = (erId: Id | undefined, erNo = '') =>
  call<ExpenseReport>('/api/es/ErOnlyOne', erNo ? { erNo, erId: null } : { erNo, erId }, quiet)

export const spendingRecords = pages<SpendingRecord>('/api/es/ExpenditureRecord')
/** Records that a document can import as lines. */
export const openRecords = pages<SpendingRecord>('/api/es/leadInRecord')
export const readRecord = (recordId: Id) => call<SpendingRecord>('/api/es/ExpenditureRecordOne', { recordId }, quiet)

/** Returns true if a record no longer exists. Documents that still contain it cannot be saved. */
export async function isGone(recordId: Id) {
  const { status, data } = await readRecord(recordId)
  return !!status && !recordOf(data)
}

export const paymentsOf = (erId: Id) => call<Paid>('/api/es/getErOfPayment', { erId }, quiet)
export const writeOffsOf = (erId: Id) => call<WriteOffs>('/api/es/getErOfWriteOff', { erId }, quiet)

/** The receipts of a report, converted to the format of its payments. */
export async function receiptsOf(erId: Id): Promise<Envelope<Paid>> {
  const answer = await call('/api/es/receive', { erId }, quiet)
  const rows = listOf<{ amount: number; status: number; receivTime: string; receivNo: string }>(answer.data)
  const paymentList = rows.map(({ receivTime, receivNo, ...row }) => ({ ...row, paymentDate: receivTime, orderNo: receivNo }))
  return { ...answer, data: { paymentList, payAmount: sum(rows.map(({ amount }) => amount)) } }
}

export const monthTotals = (sDate: string, eDate: string) =>
  ask<{ settled: number; payment: number; unPayment: number }>('/api/sys/getPurchaseSettleTotal', { sDate, eDate })

interface OtherKind {
  docType: number
  typeId: number
  typeName: string
}

/** The company's types of other expenses, as choices. Returns nothing if the request fails. */
export async function otherKinds(options?: typeof quiet) {
  const answer = await ask<object>('/api/es/getDocumentType', { page: 0, rows: 0 }, options)
  return answer && listOf<OtherKind>(answer)
    .filter(({ docType }) => Number(docType) === OTHER)
    .map(({ typeId, typeName }) => ({ text: typeName, value: typeId }))
}
