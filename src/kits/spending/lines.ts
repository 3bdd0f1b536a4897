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

/** How a document configures the editor of its spending lines. */
export interface LineSettings {
  /** Group of the types that the user can choose from; by default those of expenses. */
  docTypeId?: TypeGroup | string
  /** The payee of the document. It is stored in every line that is saved. */
  payee?: { id?: number | string; kind?: PartyKind; subId?: number | string }
  /** The line comes from a contract: date, type and product are read-only, and `most` limits the amount. */
  ofContract?: boolean
  /** Maximum amount of a line from a contract; by default its current amount. */
  most?: (line: SpendingLine) => number | undefined
  /** Shows the project read-only, since it is that of the document. */
  projectFixed?: boolean
  /** Preselects 一次性单位 for the sellers of invoices from the pool. */
  oneOffSellers?: boolean
  /** Called with the user's choice for the seller of a pool invoice, when the line is saved. */
  onSeller?: (option: InvoiceApplyOption) => void
  /** Sends the line to the server at once, not with its document. The editor stays open unless this returns true. */
  save?: (line: SpendingLine) => Promise<boolean>
}

/** Opens the editor for a copy of a line. For a new line, pass its default values. */
export const editLine = (line: SpendingLine, settings: LineSettings) =>
  openCover(LineEditor, { line, settings }, '新建费用记录')

/** An empty quantity counts as 1. */
export const lineAmount = (price: SpendingLine['price'], quantity: SpendingLine['quantity']) =>
  round(product(price, sum([quantity]) || 1))

export const totalOf = (lines: SpendingLine[]) => sum(lines.map(({ amount }) => amount))

/** Converts a draft to a line of its document. Removing the invoice also removes `invoiceId`, which would load it again. */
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
 * Lines for a copy of their document, without ids, numbers, files and invoices. The production order is removed, too: it would
 * bear the same cost twice, and no screen of the copy would show that.
 */
export const copiedLines = (lines: SpendingLine[]): SpendingLine[] =>
  lines.map(({
    recordId: _record, recordNo: _number, erId: _document, invoiceId: _invoice, jxfp: _entry, createTime: _time,
    processId: _order, ...line
  }) => deepClone({ ...line, fjList: [] }))
