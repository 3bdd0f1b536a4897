import type { NamedProduct } from '@/masterdata/records'
import type { AttributeRecord } from '../attributes/records'

export enum Direction {
  IN = 1,
  OUT = 2,
}
export const { IN, OUT } = Direction

/** Kinds of stock documents; `kindTable.ts` has their settings. */
export * from '@/shell/stockKind'

/** Fields that the lines of all documents with goods have in common. */
export interface GoodsRecord extends NamedProduct {
  /** 1: the quantity is the sum of the attribute rows. */
  openAttri: number
  attributeList?: AttributeRecord[]
}

/** Columns of the stock summary: the stock at both ends of a period, and the movements by kind. */
export const summaryGroups = {
  opening: '期初库存',
  purchaseInBound: '采购入库',
  salesReturn: '销售退货',
  otherInBound: '其他入库',
  comInBound: '完工入库',
  productReturn: '加工退料',
  transferWh: '库存调拨',
  salesOutBound: '销售出库',
  purchaseReturn: '采购退货',
  otherOutBound: '其他出库',
  returnOutBound: '返工出库',
  productIn: '生产领料',
  ending: '期末库存',
} as const

export type SummaryGroup = keyof typeof summaryGroups
