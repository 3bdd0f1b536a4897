import { TypeGroup } from '@/masterdata/records'
import type { DocKindName } from '@/shell/docKinds'
import { IN, OUT, type Direction } from './records'

/** Where the operations of stock documents lie. */
export const PATH = '/api/wareHouse/whInventoryAll'

export interface StockDirection {
  doc: DocKindName
  /** It begins most labels. */
  word: string
  /** The numbering series, and the sorts of documents. */
  prefix: string
  sorts: TypeGroup
  /** Stores a document and sends it on its way. */
  submit: string
}

/** What stock documents of all kinds have in common when goods come in, and when they go out, for app and server. */
export const stockDirections: Record<Direction, StockDirection> = {
  [IN]: { doc: 'stockIn', word: '入库', prefix: 'RK', sorts: TypeGroup.STOCK_IN, submit: `${PATH}/storage` },
  [OUT]: { doc: 'stockOut', word: '出库', prefix: 'CK', sorts: TypeGroup.STOCK_OUT, submit: `${PATH}/outStorage` },
}
