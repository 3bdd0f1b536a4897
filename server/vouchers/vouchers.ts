import { POSTED, TO_POST, type VoucherRow } from '../../src/kits/vouchers/records'
import { docKinds, trailCode } from '../../src/shell/docKinds'
import { byKey, entries, moneyDocument, period, table, type Company, type Entry, type Kind } from '../core'
import { approvals, rowOf } from '../core/approval/documents'
import { registerState } from '../core/store'
import { put } from '../core/undo'
import { isClosed } from '../funds'
import { bookedKinds, linesFor, type Line } from './lines'

/** How a voucher describes its document. */
type Source = Pick<VoucherRow, 'abstarct' | 'billType' | 'billNo'> & { ownerId?: number }

interface Row extends Source, Pick<VoucherRow, 'voucherId' | 'voucherNo' | 'preiod' | 'status' | 'eventsId' | 'createTime'> {
  /** The document that it was made from; undefined if an accountant has written it. */
  documentId?: number
  /** The accounting date. */
  day: string
  lines: Line[]
}

export const vouchers = table<Row, 'voucherId'>('voucherId')

const numberOf = (preiod: string, count: number) => `${preiod.replace(/\D/g, '')}-${String(count).padStart(4, '0')}`
const countOf = ({ voucherNo }: Row) => Number(voucherNo.split('-')[1])
const ofPeriod = (company: Company, preiod: string) => vouchers.of(company).filter((row) => row.preiod === preiod)

export function addVoucher(company: Company, fields: Omit<Row, 'voucherId' | 'voucherNo' | 'preiod' | 'status'>) {
  const preiod = period(fields.day)
  const last = Math.max(0, ...ofPeriod(company, preiod).map(countOf))
  const status = isClosed(company, fields.day) ? POSTED : TO_POST
  return vouchers.add(company, { ...fields, preiod, status, voucherNo: numberOf(preiod, last + 1) })
}

/** Renumbers the vouchers of a period by date and without gaps. */
export function renumber(company: Company, preiod: string) {
  const rows = ofPeriod(company, preiod).sort((a, b) => a.day.localeCompare(b.day))
  rows.forEach(({ voucherId }, index) => (vouchers.get(company, voucherId).voucherNo = numberOf(preiod, index + 1)))
  return rows.length
}

const [RECEIPT, PAYMENT] = [5, 8]
/** Descriptions of documents that need no approval. */
const others: Partial<Record<Kind, Source>> = {
  delivered: { abstarct: '合同交付', billType: 3, billNo: '' },
}

function sourceOf(company: Company, { documentId = 0, kind, employeeId }: Entry): Source {
  const money = moneyDocument(company, documentId)
  if (money) {
    const { category, partyName, documentNo: billNo, creatorId: ownerId } = money
    return { abstarct: `${category} ${partyName}`, billType: money.kind === 'receipt' ? RECEIPT : PAYMENT, billNo, ownerId }
  }
  const approval = approvals.get(documentId)
  if (!approval) return { ...(others[kind] ?? { abstarct: '其他', billType: 0, billNo: '' }), ownerId: employeeId }
  const row = rowOf(approval)
  const { name, number, title, creator, subKind } = approval.kind
  return {
    abstarct: `${docKinds[name].name} ${row[title] ?? ''}`, billType: trailCode(name, subKind && row[subKind]) ?? 0,
    billNo: String(row[number] ?? ''), ownerId: Number(row[creator]),
  }
}

const [APPROVED, TAKEN_BACK] = [3, 9]
const events: Partial<Record<Kind, number>> = { delivered: 4, invoiceOut: 5, received: 7, moneyIn: 7, writtenOff: 7 }

/** The id of the last ledger entry that is included in vouchers, by company. */
const lastEntryIds = registerState(new Map<number, number>())

/**
 * Makes the vouchers for new ledger entries: one for all entries that a document has booked at the same moment. Call it before
 * removing a document with ledger entries, since the vouchers need its number and title.
 */
export function makeVouchers(company: Company) {
  const from = lastEntryIds.get(company.orgId) ?? 0
  const fresh = entries(company, bookedKinds).filter(({ entryId }) => entryId > from)
  if (!fresh.length) return
  put(lastEntryIds, company.orgId, fresh[fresh.length - 1].entryId)

  const steps = byKey(fresh.filter(({ documentId }) => documentId), ({ documentId, date, enteredAt, takesBack }) =>
    [documentId, date, enteredAt, !!takesBack].join())
  const sources = new Map(vouchers.of(company).map((row) => [row.documentId, row as Source]))
  for (const step of steps.values()) {
    const [{ documentId, date: day, enteredAt: createTime, kind, takesBack }] = step
    const lines = linesFor(company, step)
    if (!lines.length) continue
    const former = sources.get(documentId)
    const { abstarct, billType, billNo, ownerId } = former ?? sourceOf(company, step[0])
    const voucher = addVoucher(company, {
      abstarct, billType, billNo, ownerId, documentId, day, createTime, lines,
      eventsId: takesBack ? TAKEN_BACK : (events[kind] ?? APPROVED),
    })
    sources.set(documentId, voucher)
  }
}

/** The vouchers of a company or of one document. Vouchers are made lazily: this adds those for new ledger entries. */
export function vouchersOf(company: Company, documentId?: number) {
  makeVouchers(company)
  return vouchers.of(company).filter((row) => !documentId || row.documentId === documentId)
}
