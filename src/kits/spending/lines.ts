import { product, round, sum } from '@/components/decimal'
import { deepClone } from '@/components/document/deepClone'
import type { PartyKind } from '@/components/pick/records'
import { TypeGroup } from '@/masterdata/records'
import { openCover } from '@/shell/covers'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { lazy } from '@/shell/lazy'
import { useSession } from '@/shell/session'
import type { InvoiceApplyOption } from '../incoming/records'
import { hasInvoice } from '../incoming/rules'
import type { SpendingLine } from './records'

const LineEditor = lazy(() => import('./LineEditor.vue'))

/** What the document of a line decides about it. */
export interface LineSettings {
  /** Which types it chooses from: those of expenses, unless it says otherwise. */
  docTypeId?: TypeGroup | string
  /** Who is paid, as a form keeps its payee. It goes to every line that is saved. */
  payee?: { id?: number | string; kind?: PartyKind; subId?: number | string }
  /** The line came from a contract: what was bought stays. */
  ofContract?: boolean
  /** The most that such a line can take; without it, what it has. */
  most?: (line: SpendingLine) => number | undefined
  /** The project is that of the document. */
  projectFixed?: boolean
  /** Sellers of invoices from the pool are one-off units unless the user says otherwise. */
  oneOffSellers?: boolean
  /** Gets what the user has decided about the seller of an invoice. */
  onSeller?: (option: InvoiceApplyOption) => void
  /** Stores the line by itself. The editor stays as typed until this has answered true. */
  save?: (line: SpendingLine) => Promise<boolean>
}

/** Edits a copy of a line, or a new one that begins with these values. */
export const editLine = (line: SpendingLine, settings: LineSettings) =>
  openCover(LineEditor, { line, settings }, '新建费用记录')

/** A price without a quantity is that of one piece. */
export const lineAmount = (price: SpendingLine['price'], quantity: SpendingLine['quantity']) =>
  round(product(price, sum([quantity]) || 1))

export const totalOf = (lines: SpendingLine[]) => sum(lines.map(({ amount }) => amount))

/** The line as its document takes it. An invoice that was taken out does not come back with the stored one. */
export function finishedLine({ jxfp, ...line }: SpendingLine, { payee = {}, ofContract, docTypeId }: LineSettings): SpendingLine {
  const kept = Number(docTypeId) === TypeGroup.PURCHASES ? hasInvoice(jxfp) : !!Object.keys(jxfp ?? {}).length
  const invoice = kept ? { jxfp } : { invoiceId: undefined }
  if (ofContract) return { ...line, ...invoice }
  return {
    ...line,
    ...invoice,
    expensesDate: dateFormat(line.expensesDate, DATE_TIME),
    invoiceType: 1,
    userId: useSession().userId as number,
    skrId: Number(payee.id) || 0,
    skrType: Number(payee.kind) || 0,
    subId: payee.subId || line.subId,
  }
}

/**
 * For a copy of their document: new lines without the numbers, files and invoices of these. A work order
 * does not bear the same cost again: no screen of the copy would show it.
 */
export const copiedLines = (lines: SpendingLine[]): SpendingLine[] =>
  lines.map(({
    recordId: _record, recordNo: _number, erId: _document, invoiceId: _invoice, createTime: _time, processId: _order, ...line
  }) => deepClone({ ...line, fjList: [] }))
