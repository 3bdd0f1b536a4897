import { fixed, sum, taxSplit } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { NONE, ORDINARY, QUOTA, SPECIAL, TRANSPORT, type IncomeInvoice } from './records'

/** An invoice in a form. */
export type InvoiceDraft = Partial<IncomeInvoice>

export const editedInvoice = editedIn<InvoiceDraft>(
  ['invoiceType', 'relatedId', 'invoiceDate', 'invoiceCode', 'invoceNumber', 'invoiceMoney', 'rate', 'tax', 'content'],
  { fjList: editedFile },
)

/** Rules for invoices, which differ by the kind of document that they are entered in. */
interface InvoiceRules {
  /** The invoice types to choose from. */
  types: { text: string; value: number }[]
  /** Required fields. */
  needed: (keyof IncomeInvoice)[]
  /** Invoice types with a tax rate and a tax. */
  taxed: number[]
  /** Partners that can be chosen as the seller. */
  sellers: 'supplier' | 'any'
  /** Label of the invoice's recipient, in the pool. */
  claimer: string
  /** Label of the action that chooses an existing invoice. */
  existing: string
  /** Message for users who want to enter an invoice before the record has an amount. */
  noAmount: string
  /** Sends the invoice date as an ISO timestamp: 2027-01-01T00:00:00.000Z. */
  moment?: boolean
  /** Sends all fields, also the empty ones. The amount of the invoice can be edited if the record has none yet. */
  whole?: boolean
}

const toItems = (...types: [text: string, value: number][]) => types.map(([text, value]) => ({ text, value }))

const line: InvoiceRules = {
  types: toItems(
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
  types: toItems(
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
  /** Lines of expense reports and other expense documents, and surcharges of contracts. */
  line,
  /** Lines of purchase settlements. */
  purchase: {
    ...line, needed: ['invoiceCode', 'invoceNumber', 'relatedName'], sellers: 'any', claimer: '收款人', existing: '选择录入发票',
  },
  /** Prepayments to suppliers. */
  advance,
  /** Spending records that are entered on their own, not as lines of a document. */
  record: {
    ...advance, needed: ['relatedName', 'invoiceMoney', 'invoceNumber'], claimer: '收款人', noAmount: '开票金额不能为0',
    whole: true,
  },
} satisfies Record<string, InvoiceRules>

export type InvoicePlace = keyof typeof rules
export const invoiceRules: Record<InvoicePlace, InvoiceRules> = rules

/** False also for the type 无发票, so that the user can still enter an invoice. */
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

function dateToSend(date: string, moment?: boolean) {
  return moment ? new Date(dateFormat(date, 'YYYY-MM-DDTHH:mm:ss')).toISOString() : dateFormat(date, DATE_TIME)
}

/** Values of empty fields, where all fields are sent. */
const emptyFields = {
  relatedId: '', relatedName: '', invoiceDate: '', invoiceCode: '', invoceNumber: '', itype: '', content: '', tax: '',
  invoiceMoney: '', rate: 0,
}

/** Converts a draft to the invoice that is sent. An unchanged stored invoice is sent as it was stored. */
export function finished(draft: InvoiceDraft, { taxed, moment, whole }: InvoiceRules, stored: InvoiceDraft = {}): InvoiceDraft {
  const { invoiceType, invoiceDate } = draft
  if (invoiceType === NONE) return { invoiceType }
  return {
    ...(whole && { ...emptyFields, fjList: [] }),
    ...draft,
    // Remove the chosen entry of the rate list: only document lines and prepayments are sent with it.
    ...(whole && { taxRate: undefined }),
    ...(invoiceDate && invoiceDate !== stored.invoiceDate && { invoiceDate: dateToSend(invoiceDate, moment) }),
    ...(!taxed.includes(Number(invoiceType)) && invoiceType !== stored.invoiceType && { rate: '', tax: '' }),
  }
}
