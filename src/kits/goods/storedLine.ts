import type { StoredLine } from '../attributes/attributes'
import { OF_PRODUCTION, OF_SALES, OF_TRANSFER } from '../attributes/records'
import { IN } from './records'

type Id = number | string

/** A line as the document that shows it has it. Which document that is tells the id that it carries. */
export interface ShownLine {
  serviceId?: Id
  /** The line; of a contract, the product. */
  id?: Id
  /** The line of a contract. */
  detailId?: Id
  /** The kind of contract: 92 sales, 95 purchase. */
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
  /** The quantity in the cell of a contract. */
  value?: Id | null
}

/** The stock documents that an assembly has made, for its lines alone; 0 while there are none. */
export interface Assembled {
  inInventoryId?: number
  outInventoryId?: number
}

/** How the server finds the attributes of a line. */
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
