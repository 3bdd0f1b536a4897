import { PURCHASES, SALES, type OmDocType } from './records'

/** The properties of a kind of contract that app and server share. */
export interface KindRow {
  docType: OmDocType
  name: string
  /** The prefix of its permissions. */
  rights: 'om:sale' | 'om:purchase'
  /** The prefix of automatic contract numbers. */
  prefix: string
  /** The screen text for the partner. */
  partner: string
  /** The screen text for the employee in charge. */
  seller: string
}

export const saleRow: KindRow = {
  docType: SALES, name: '销售合同', rights: 'om:sale', prefix: 'XSDD', partner: '客户', seller: '销售员',
}

export const purchaseRow: KindRow = {
  docType: PURCHASES, name: '采购合同', rights: 'om:purchase', prefix: 'CGDD', partner: '供应商', seller: '采购员',
}
