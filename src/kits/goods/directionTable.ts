import { TypeGroup } from '@/masterdata/records'
import type { DocKindName } from '@/shell/docKinds'
import { IN, OUT, type Direction } from './records'

/** Common path of the server's operations for stock documents. */
export const PATH = '/api/wareHouse/whInventoryAll'

export interface StockDirection {
  doc: DocKindName
  /** First word of most labels. */
  word: string
  /** Prefix of the document numbers. */
  prefix: string
  /** Group of the document types that users can choose from. */
  sorts: TypeGroup
  /** Path of the operation that saves and submits a document. */
  submit: string
}

/** Settings of stock-ins and stock-outs that do not depend on the kind of document. Used by app and server. */
export const stockDirections: Record<Direction, StockDirection> = {
  [IN]: { doc: 'stockIn', word: '入库', prefix: 'RK', sorts: TypeGroup.STOCK_IN, submit: `${PATH}/storage` },
  [OUT]: { doc: 'stockOut', word: '出库', prefix: 'CK', sorts: TypeGroup.STOCK_OUT, submit: `${PATH}/outStorage` },
}
