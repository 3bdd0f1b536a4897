import { difference, product, sum } from '@/components/decimal'
import type { Query } from '@/components/list/pagedList'
import { keyOf } from '@/components/list/ticks'
import type { AttributeRecord } from '@/kits/attributes/records'
import type { NamedProduct } from '@/masterdata/records'
import { call, listOf, type Envelope, type PageList } from '@/shell/http'
import { sameId } from '@/shell/session'

/** A product that a sales contract needs, with the quantity to buy. */
export interface Need extends NamedProduct {
  cost: number
  /** Stock on hand. */
  whStock?: number
  /** Available stock, see `allCounted`. */
  inTransit?: number
  /** Quantity that the contract sells. */
  quantity?: number
  /** Id of the contract line. */
  detailId?: number
  sellsOrderId?: number
  openAttri?: number
  relatedId?: number
  relatedName?: string
  attributeList?: AttributeRecord[]
  /** Proposed quantity. */
  setQuantity: number
  /** Entered quantity. */
  inputQuantity: number
  ticked?: boolean
  /** Ids of all contract lines with this product. */
  lines?: number[]
}

/** Merges the rows of each product into one. Merged rows come last. */
function byProduct(rows: Need[]): Need[] {
  const rowsByProduct = new Map<unknown, Need[]>()
  for (const row of rows) {
    const key = keyOf(row, row.serviceId)
    rowsByProduct.set(key, [...(rowsByProduct.get(key) ?? []), row])
  }
  const groups = [...rowsByProduct.values()]
  const total = (group: Need[], key: 'quantity' | 'setQuantity' | 'inputQuantity') => sum(group.map((row) => row[key]))
  const supplied = (group: Need[]) => group.find(({ relatedId }) => relatedId)
  const merged = (group: Need[]) => ({
    ...group[group.length - 1],
    relatedId: supplied(group)?.relatedId,
    relatedName: supplied(group)?.relatedName,
    quantity: total(group, 'quantity'),
    setQuantity: total(group, 'setQuantity'),
    inputQuantity: total(group, 'inputQuantity'),
    ticked: group.some(({ ticked }) => ticked),
    lines: group.flatMap(({ lines = [] }) => lines),
  })
  return [...groups.filter(({ length }) => length === 1).flat(), ...groups.filter(({ length }) => length > 1).map(merged)]
}

/** Available stock by default: on hand, plus in transit, plus in production, less undelivered. The user can change this. */
export const allCounted = { quantityFlag: true, inTransitFlag: true, plannedQuantityFlag: true, recordUndeliverUnitFlag: true }

/** Loads the products that a sales contract needs. Proposes to buy the quantity that the available stock does not cover. */
export const needsOf = (sellsOrderId: number) =>
  async ({ keyword: _none, ...counted }: Query): Promise<Envelope<PageList<Need>>> => {
    const answer = await call('/api/om/changePurchase', { ...counted, sellsOrderId }, { quiet: true })
    const rows = byProduct(listOf<Need>(answer.data).map((row) =>
      ({ ...row, lines: row.detailId ? [row.detailId] : [], setQuantity: 0, inputQuantity: 0 })))
    const list = rows.map((row) => ({ ...row, setQuantity: Math.max(difference(row.quantity, row.inTransit), 0) }))
    return { ...answer, data: { list, isLastPage: true } }
  }

/** A material, and its quantity in one piece of the product (`dosage`). */
export type Part = Omit<Need, 'setQuantity' | 'inputQuantity'> & { dosage: number }

/** Materials of a product. Empty if it has none, or if they cannot be loaded. */
export async function partsOf(serviceId: number) {
  const answer = await call<{ detailVOList?: Part[] }>('/api/whMaterialsAll/one', { serviceId }, { quiet: true })
  return answer.status === 200 ? listOf<Part>(answer.data?.detailVOList) : []
}

/** Replaces a product with its materials. */
export function replaced(rows: Need[], { serviceId, sellsOrderId, inputQuantity }: Need, parts: Part[]) {
  const others = rows.filter((row) => !sameId(row.serviceId, serviceId))
  return byProduct([...others, ...parts.map((part) => {
    const quantity = product(inputQuantity, part.dosage)
    return { whStock: 0, inTransit: 0, ...part, sellsOrderId, setQuantity: quantity, inputQuantity: quantity, ticked: true }
  })])
}

/** Converts a row to a line of the request that creates the purchase contracts. */
export const onWire = ({ ticked: _mark, lines: _lines, ...need }: Need) => ({
  ...need, quantity: need.inputQuantity, price: need.cost, amount: product(need.inputQuantity, need.cost),
})
