import { difference, product, sum } from '@/components/decimal'
import type { Query } from '@/components/list/pagedList'
import { keyOf } from '@/components/list/ticks'
import type { AttributeRecord } from '@/kits/attributes/records'
import type { NamedProduct } from '@/masterdata/records'
import { call, listOf, type Envelope, type PageList } from '@/shell/http'
import { sameId } from '@/shell/session'

/** What has to be bought of a product for a sales contract. */
export interface Need extends NamedProduct {
  cost: number
  /** On hand, and available by the count that the user has chosen. */
  whStock?: number
  inTransit?: number
  /** What the contract sells of it, on this line. */
  quantity?: number
  detailId?: number
  sellsOrderId?: number
  openAttri?: number
  relatedId?: number
  relatedName?: string
  attributeList?: AttributeRecord[]
  /** Proposed, and entered. */
  setQuantity: number
  inputQuantity: number
  ticked?: boolean
  /** The lines of the contract that ask for it. */
  lines?: number[]
}

/** One row for each product; those that were several stand last. */
function byProduct(rows: Need[]): Need[] {
  const known = new Map<unknown, Need[]>()
  for (const row of rows) {
    const key = keyOf(row, row.serviceId)
    known.set(key, [...(known.get(key) ?? []), row])
  }
  const groups = [...known.values()]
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

/** The stock that counts as available: on hand, in transit and in production, less what waits for delivery. */
export const allCounted = { quantityFlag: true, inTransitFlag: true, plannedQuantityFlag: true, recordUndeliverUnitFlag: true }

/** What a sales contract needs, with a proposal for what its stock does not cover. */
export const needsOf = (sellsOrderId: number) =>
  async ({ keyword: _none, ...counted }: Query): Promise<Envelope<PageList<Need>>> => {
    const answer = await call('/api/om/changePurchase', { ...counted, sellsOrderId }, { quiet: true })
    const rows = byProduct(listOf<Need>(answer.data).map((row) =>
      ({ ...row, lines: row.detailId ? [row.detailId] : [], setQuantity: 0, inputQuantity: 0 })))
    const list = rows.map((row) => ({ ...row, setQuantity: Math.max(difference(row.quantity, row.inTransit), 0) }))
    return { ...answer, data: { list, isLastPage: true } }
  }

/** A material, and how much of it goes into one piece of a product. */
export type Part = Omit<Need, 'setQuantity' | 'inputQuantity'> & { dosage: number }

/** What a product is made of; nothing where that is not known. */
export async function partsOf(serviceId: number) {
  const answer = await call<{ detailVOList?: Part[] }>('/api/whMaterialsAll/one', { serviceId }, { quiet: true })
  return answer.status === 200 ? listOf<Part>(answer.data?.detailVOList) : []
}

/** Buys the parts in place of a product. */
export function replaced(rows: Need[], { serviceId, sellsOrderId, inputQuantity }: Need, parts: Part[]) {
  const others = rows.filter((row) => !sameId(row.serviceId, serviceId))
  return byProduct([...others, ...parts.map((part) => {
    const quantity = product(inputQuantity, part.dosage)
    return { whStock: 0, inTransit: 0, ...part, sellsOrderId, setQuantity: quantity, inputQuantity: quantity, ticked: true }
  })])
}

/** A need as the server takes it to make a contract of. */
export const onWire = ({ ticked: _mark, lines: _lines, ...need }: Need) => ({
  ...need, quantity: need.inputQuantity, price: need.cost, amount: product(need.inputQuantity, need.cost),
})
