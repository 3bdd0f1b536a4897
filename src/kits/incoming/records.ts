import type { Attachment } from '@/components/files/attachment'

/** Kinds of incoming invoices. */
export enum InvoiceKind {
  ORDINARY = 11,
  SPECIAL = 12,
  /** The record has none. */
  NONE = 13,
  TRANSPORT = 14,
  QUOTA = 15,
}
export const { ORDINARY, SPECIAL, NONE, TRANSPORT, QUOTA } = InvoiceKind

/** How screens call them; any other kind is none. */
export const invoiceTypes: Record<number, string> = {
  [ORDINARY]: '普通发票', [SPECIAL]: '增值税发票', [TRANSPORT]: '交通发票', [QUOTA]: '定额发票',
}

/** An invoice that somebody received. A record of spending or an advance holds at most one. */
export interface IncomeInvoice {
  invoiceType: InvoiceKind
  /** Who issued it, among the company's partners. */
  relatedId?: number | string
  relatedName?: string
  invoiceDate?: string
  /** When the server took it in: shown in place of its date. */
  createInvoice?: string
  invoiceCode?: string
  /** The server spells it so. */
  invoceNumber?: string
  /** With tax. */
  invoiceMoney?: number | string
  /** A fraction: 0.13 is 13%. */
  rate?: number | string
  tax?: number | string
  content?: string
  fjList?: Attachment[]
  /** The amount is that of its record, and cannot be changed. The server spells it so. */
  fddisableAmout?: boolean
  /** Its id in the pool: only an invoice from there has one, and the fields that follow. */
  qbxBillId?: number | string
  /** The seller as printed. */
  orelatedName?: string
  qbxInvoiceTypeName?: string
  /** To whom the pool assigns it. */
  claimer?: string
  remark?: string
}

/** An invoice of the company's pool that no record has taken yet. */
export interface PoolInvoice {
  value: number | string
  /** It holds several tax rates, and cannot be taken. */
  selectFlag: boolean
  jxfp: IncomeInvoice
}

/** The two parts of the pool. */
export const invoiceSources = [
  { label: '发票列表', value: 1 },
  { label: '票据列表', value: 2 },
]

/** What becomes of the seller of a pool invoice, or who is paid for it. */
export interface InvoiceApplyOption {
  /** 1 the user, 2 the seller, 3 the party in `skrType` and `skrId`. */
  payeeType: string
  skrType: number | string
  skrId: number | string
  /** 1 becomes a partner of that name, 2 a one-off unit, 3 the partner in `relatedCompanyId`. */
  relatedCompanyHandle: number | string
  relatedCompanyId: number | string
}
