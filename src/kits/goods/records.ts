import type { NamedProduct } from '@/masterdata/records'
import type { AttributeRecord } from '../attributes/records'

/** What the lines of all documents that move or count goods have in common. */
export interface GoodsRecord extends NamedProduct {
  /** 1: its quantity is the sum of its rows of attributes. */
  openAttri: number
  attributeList?: AttributeRecord[]
}
