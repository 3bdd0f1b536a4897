import { fixed, sum, taxSplit } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { NONE, ORDINARY, QUOTA, SPECIAL, TRANSPORT, type IncomeInvoice } from './records'

/** An invoice as a form writes it. */
export type InvoiceDraft = Partial<IncomeInvoice>

export const editedInvoice = editedIn<InvoiceDraft>(
  ['invoiceType', 'relatedId', 'invoiceDate', 'invoiceCode', 'invoceNumber', 'invoiceMoney', 'rate', 'tax', 'content'],
  { fjList: editedFile },
)

/** What is different about invoices in the documents that hold them. */
interface InvoiceRules {
  types: { text: string; value: number }[]
  /** Without these an invoice cannot be saved. */
  needed: (keyof IncomeInvoice)[]
  /** Kinds with a tax rate and a tax. */
  taxed: number[]
  /** Who can have issued it. */
  sellers: 'supplier' | 'any'
  /** What the pool calls the person who got an invoice. */
  claimer: string
  /** What the choice of an invoice that exists already is called. */
  existing: string
  /** What a user reads who wants to enter an invoice before the amount is known. */
  noAmount: string
  /** Its date travels as a moment: 2027-01-01T00:00:00.000Z. */
  moment?: boolean
  /** All fields travel, also the empty ones, and the amount can be typed where the record has none to give. */
  whole?: boolean
}

const named = (...types: [text: string, value: number][]) => types.map(([text, value]) => ({ text, value }))

const line: InvoiceRules = {
  types: named(
    ['增值税专用发票', SPECIAL], ['增值税普通发票', ORDINARY], ['交通类发票', TRANSPORT], ['定额发票', QUOTA], ['无发票', NONE],
  ),
  needed: ['invoiceCode', 'invoceNumber'],
  taxed: [SPECIAL, TRANSPORT, QUOTA],
  sellers: 'supplier',
  claimer: '收票人',
  existing: '选择已录发票',
  noAmount: '金额不能为空！',
  moment: true,
}

const advance: InvoiceRules = {
  types: named(
    ['普通发票', ORDINARY], ['交通类发票', TRANSPORT], ['定额发票', QUOTA], ['增值税发票', SPECIAL], ['无发票', NONE],
  ),
  needed: ['invoiceCode', 'invoceNumber', 'relatedName'],
  taxed: [SPECIAL],
  sellers: 'supplier',
  claimer: '收票人',
  existing: '选择录入发票',
  noAmount: '请填写金额！',
}

const rules = {
  /** Lines of expense reports and of other expenses, surcharges. */
  line,
  /** Lines of purchase settlements. */
  purchase: {
    ...line, needed: ['invoiceCode', 'invoceNumber', 'relatedName'], sellers: 'any', claimer: '收款人', existing: '选择录入发票',
  },
  /** Advances to suppliers. */
  advance,
  /** Records of spending by themselves. */
  record: {
    ...advance, needed: ['relatedName', 'invoiceMoney', 'invoceNumber'], claimer: '收款人', noAmount: '开票金额不能为0',
    whole: true,
  },
} satisfies Record<string, InvoiceRules>

export type InvoicePlace = keyof typeof rules
export const invoiceRules: Record<InvoicePlace, InvoiceRules> = rules

/** Whether there is an invoice. 无发票 is none: any other may take its place. */
export const hasInvoice = (invoice?: InvoiceDraft | null): invoice is InvoiceDraft =>
  !!invoice && Object.keys(invoice).length > 0 && invoice.invoiceType !== NONE

export const invoiceDay = ({ createInvoice, invoiceDate }: InvoiceDraft) => dateFormat(createInvoice || invoiceDate)

export const taxOf = ({ invoiceMoney, rate }: InvoiceDraft) => fixed(taxSplit(invoiceMoney, rate).tax)

export const newInvoice = (invoiceMoney?: number | string): InvoiceDraft => ({
  invoiceType: ORDINARY, invoiceMoney, invoiceDate: timeNow(), invoiceCode: '', invoceNumber: '',
  content: '', fjList: [],
})

export const isComplete = (draft: InvoiceDraft, { needed }: InvoiceRules) =>
  draft.invoiceType === NONE ||
  needed.every((field) => (field === 'invoiceMoney' ? sum([draft.invoiceMoney]) > 0 : !!draft[field]))

function travelling(date: string, moment?: boolean) {
  return moment ? new Date(dateFormat(date, 'YYYY-MM-DDTHH:mm:ss')).toISOString() : dateFormat(date, DATE_TIME)
}

/** What the record holds of an invoice where nothing was written. */
const unwritten = {
  relatedId: '', relatedName: '', invoiceDate: '', invoiceCode: '', invoceNumber: '', itype: '', content: '', tax: '',
  invoiceMoney: '', rate: 0,
}

/** The invoice as its record takes it. What was stored and nobody has changed stays as it was. */
export function finished(draft: InvoiceDraft, { taxed, moment, whole }: InvoiceRules, stored: InvoiceDraft = {}): InvoiceDraft {
  const { invoiceType, invoiceDate } = draft
  if (invoiceType === NONE) return { invoiceType }
  return {
    ...(whole && { ...unwritten, fjList: [] }),
    ...draft,
    // The chosen entry of the list of rates: only lines and advances take it.
    ...(whole && { taxRate: undefined }),
    ...(invoiceDate && invoiceDate !== stored.invoiceDate && { invoiceDate: travelling(invoiceDate, moment) }),
    ...(!taxed.includes(Number(invoiceType)) && invoiceType !== stored.invoiceType && { rate: '', tax: '' }),
  }
}
