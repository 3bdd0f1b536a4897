import type { StoredLine } from '../attributes/attributes'
import { OF_PRODUCTION, OF_SALES, OF_TRANSFER } from '../attributes/records'
import { IN } from './records'

type Id = number | string

/** A stored line as its document shows it. The document id that is set determines the kind of document. */
export interface ShownLine {
  serviceId?: Id
  /** Id of the line; in contracts, of the product. */
  id?: Id
  /** Id of the line in a contract. */
  detailId?: Id
  /** Kind of contract: 92 sales, 95 purchase. */
  type?: Id
  direction?: Id
  inventoryId?: Id | null
  transferId?: Id | null
  processId?: Id | null
  sellsOrderId?: Id | null
  serviceName?: string
  serviceNo?: string
  specification?: string
  serviceUnit?: string
  openAttri?: Id
  price?: Id
  quantity?: Id | null
  /** Quantity of a contract line. */
  value?: Id | null
}

/** Ids of the stock documents that an assembly has created; 0 until then. Only passed with lines of assemblies. */
export interface Assembled {
  inInventoryId?: number
  outInventoryId?: number
}

/** Query for the stored attribute rows of a line. */
export function storedLine(line: ShownLine, assembled?: Assembled): StoredLine {
  const { direction, inventoryId, transferId, processId, sellsOrderId, type } = line
  const question = {
    serviceId: line.serviceId ?? line.id,
    detailId: Number(type) >= OF_SALES ? line.detailId : line.id,
    direction,
  } as StoredLine
  if (assembled) {
    const made = Number(direction) === IN ? assembled.inInventoryId : assembled.outInventoryId
    return { ...question, inventoryId: made || processId || undefined }
  }
  const kind = sellsOrderId ? type : transferId ? OF_TRANSFER : processId ? OF_PRODUCTION : undefined
  return {
    ...question,
    inventoryId: inventoryId || transferId || processId || sellsOrderId || undefined,
    ...(kind && { type: Number(kind) }),
  }
}
