import { POSTED, TO_POST, type VoucherRow } from '../../src/kits/vouchers/records'
import { docKinds, trailCode } from '../../src/shell/docKinds'
import { byKey, entries, moneyDocument, period, table, type Company, type Entry, type Kind } from '../core'
import { approvals, rowOf } from '../core/approval/documents'
import { kept } from '../core/store'
import { put } from '../core/undo'
import { isClosed } from '../funds'
import { bookedKinds, linesFor, type Line } from './lines'

/** What a voucher is about. */
type Source = Pick<VoucherRow, 'abstarct' | 'billType' | 'billNo'> & { ownerId?: number }

interface Row extends Source, Pick<VoucherRow, 'voucherId' | 'voucherNo' | 'preiod' | 'status' | 'eventsId' | 'createTime'> {
  /** The document that it was made from. */
  documentId?: number
  /** The day on which it counts. */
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

/** Numbers the vouchers of a period anew, by their days and without gaps. */
export function renumber(company: Company, preiod: string) {
  const rows = ofPeriod(company, preiod).sort((a, b) => a.day.localeCompare(b.day))
  rows.forEach(({ voucherId }, index) => (vouchers.get(company, voucherId).voucherNo = numberOf(preiod, index + 1)))
  return rows.length
}

const [RECEIPT, PAYMENT] = [5, 8]
/** Documents that nobody approves. */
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

/** How far the ledger has been made into vouchers, by company. */
const done = kept(new Map<number, number>())

/**
 * One voucher for each step of a document: what it booked at one moment. Whoever removes a document that has booked has them
 * made before, while it can still say what it is.
 */
export function makeVouchers(company: Company) {
  const from = done.get(company.orgId) ?? 0
  const fresh = entries(company, bookedKinds).filter(({ entryId }) => entryId > from)
  if (!fresh.length) return
  put(done, company.orgId, fresh[fresh.length - 1].entryId)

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

/** The vouchers of a company or of one document. Those of what was booked since the last look are made now. */
export function vouchersOf(company: Company, documentId?: number) {
  makeVouchers(company)
  return vouchers.of(company).filter((row) => !documentId || row.documentId === documentId)
}
