import { PURCHASES, SALES, type OmDocType } from './records'

/** What app and server both know of a kind of contract. */
export interface KindRow {
  docType: OmDocType
  name: string
  /** What its rights begin with. */
  rights: 'om:sale' | 'om:purchase'
  /** The numbering series. */
  prefix: string
  /** Who it is agreed with, and who of the staff agrees it. */
  partner: string
  seller: string
}

export const saleRow: KindRow = {
  docType: SALES, name: '销售合同', rights: 'om:sale', prefix: 'XSDD', partner: '客户', seller: '销售员',
}

export const purchaseRow: KindRow = {
  docType: PURCHASES, name: '采购合同', rights: 'om:purchase', prefix: 'CGDD', partner: '供应商', seller: '采购员',
}
