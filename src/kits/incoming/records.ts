import type { Attachment } from '@/components/files/attachment'

export enum InvoiceKind {
  ORDINARY = 11,
  SPECIAL = 12,
  /** The record has no invoice. */
  NONE = 13,
  TRANSPORT = 14,
  QUOTA = 15,
}
export const { ORDINARY, SPECIAL, NONE, TRANSPORT, QUOTA } = InvoiceKind

/** Names of the invoice kinds. Any other value means that there is no invoice. */
export const invoiceTypes: Record<number, string> = {
  [ORDINARY]: '普通发票', [SPECIAL]: '增值税发票', [TRANSPORT]: '交通发票', [QUOTA]: '定额发票',
}

/** An incoming invoice. A spending record or a prepayment has at most one. */
export interface IncomeInvoice {
  invoiceType: InvoiceKind
  /** The partner that issued it. */
  relatedId?: number | string
  relatedName?: string
  invoiceDate?: string
  /** When the server imported it; shown instead of `invoiceDate`. */
  createInvoice?: string
  invoiceCode?: string
  /** Spelled like this by the server. */
  invoceNumber?: string
  /** Including tax. */
  invoiceMoney?: number | string
  /** A fraction: 0.13 is 13%. */
  rate?: number | string
  tax?: number | string
  content?: string
  fjList?: Attachment[]
  /** The amount is that of the record, and cannot be edited. Spelled like this by the server. */
  fddisableAmout?: boolean
  /** Id in the pool. Only invoices from the pool have this and the following fields. */
  qbxBillId?: number | string
  /** The seller as printed on the invoice. */
  orelatedName?: string
  qbxInvoiceTypeName?: string
  /** The person to whom the pool assigns it. */
  claimer?: string
  remark?: string
}

/** An invoice in the company's pool. Invoices that belong to a record are no longer in it. */
export interface PoolInvoice {
  value: number | string
  /** True if the invoice has several tax rates: it cannot be chosen. */
  selectFlag: boolean
  jxfp: IncomeInvoice
}

/** The two parts of the pool. */
export const invoiceSources = [
  { label: '发票列表', value: 1 },
  { label: '票据列表', value: 2 },
]

/** The user's choices for an invoice from the pool: how its seller is stored, or who is paid. */
export interface InvoiceApplyOption {
  /** Who is paid: 1 the user, 2 the seller, 3 the party in `skrType` and `skrId`. */
  payeeType: string
  skrType: number | string
  skrId: number | string
  /** The seller: 1 a partner of that name, created if missing; 2 a one-off party, not stored; 3 the one in `relatedCompanyId`. */
  relatedCompanyHandle: number | string
  relatedCompanyId: number | string
}
