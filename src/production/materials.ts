import { sum } from '@/components/decimal'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import { named, readFields } from '@/kits/attributes/attributes'
import type { AttributeRecord } from '@/kits/attributes/records'
import { lineAmount } from '@/kits/goods/lines'
import { IN, OUT, type Direction } from '@/kits/goods/records'
import type { GoodsLine, GoodsSettings } from '@/kits/goods/settings'
import { defaultWarehouse } from '@/masterdata/api'
import { timeNow } from '@/shell/format'
import { call, listOf, recordOf, showError, type Envelope } from '@/shell/http'
import { useSession } from '@/shell/session'
import { readOrder } from './api'
import type { ProcessingOrder, StockMaterial } from './records'

export interface MaterialLine extends GoodsLine {
  inventoryId?: number
  direction?: Direction
  attachments?: Attachment[]
}

type Id = number | string

interface MaterialForm {
  inventoryNo?: string
  createTime: string
  projectId?: Id
  projectName?: string
  whId?: number
  whName?: string
  operatorId?: Id
  operatorName?: string
  payeeId?: Id
  payeeName?: string
  payeeType?: PartyKind
  memo?: string
  inventoryDetails: MaterialLine[]
  attachments: Attachment[]
  /** Quantity that the order has taken and can return, by product id. */
  taken: Record<number, number>
}

/** Differences between taking material for an order (领料) and returning it (退料). */
interface Move {
  direction: Direction
  /** Prefix of the labels that differ from those of other stock documents. */
  word: string
  products: GoodsSettings['products']
  /** Returned material has the attributes it was taken with, but the user can change them. */
  attributes: GoodsSettings['attributes']
}

export const materialMoves: Record<'take' | 'return', Move> = {
  take: {
    direction: OUT,
    word: '领料',
    products: { stock: 1, cg: '' },
    attributes: 'lots',
  },
  return: {
    direction: IN,
    word: '退料',
    products: { stock: 1 },
    attributes: 'typed',
  },
}

export function blankMove(): MaterialForm {
  const { id, realName } = useSession().currentUser
  return {
    createTime: timeNow(), operatorId: id, operatorName: realName, payeeId: id, payeeName: realName,
    inventoryDetails: [], attachments: [], taken: {},
  }
}

interface Needed {
  manufactureMaterialsDetailVOList?: (MaterialLine & { avgPrice: number })[] | null
  detailVOList?: (MaterialLine & { avgPrice: number })[] | null
}

/** Material that the order still needs, priced at the average cost in stock. */
async function neededFor({ serviceId, processId }: ProcessingOrder) {
  const answer = await call<Needed>('/api/whMaterialsAll/getOneProcessMaterials', { serviceId, processId }, { quiet: true })
  const { manufactureMaterialsDetailVOList: made, detailVOList: listed } = recordOf<Needed>(answer.data) ?? {}
  const lines = (listed?.length ? listed : (made ?? [])).map((line): MaterialLine => {
    const priced = { ...line, price: line.avgPrice }
    return { ...priced, amount: lineAmount(priced), attachments: [] }
  })
  return { ...answer, data: lines }
}

/** A line for returning this material, with the lots that were taken. */
const returnLineOf = (line: StockMaterial): MaterialLine => ({
  ...line,
  attributeList: listOf<AttributeRecord & { listForm?: unknown }>(line.attributeList)
    .map((row) => ({ ...row, ...named(readFields(row.listForm ?? row.list)) })),
})

/** Loads the defaults of a new document: the material of its order and the default warehouse. */
export async function openMove(
  move: keyof typeof materialMoves, id: unknown,
): Promise<Envelope<Partial<MaterialForm> | undefined>> {
  const [answer, warehouse] = await Promise.all([readOrder(id), defaultWarehouse()])
  const order = answer.status === 200 ? recordOf<ProcessingOrder>(answer.data) : undefined
  if (!order) return { ...answer, data: undefined }
  const materials = listOf<StockMaterial>(order.pickingList)
  const needed = move === 'take' ? await neededFor(order) : undefined
  // After a connection failure the form offers a retry. If the server rejects the request, the user adds the material by hand.
  if (needed?.status === 0) return { ...needed, data: undefined }
  if (needed && needed.status !== 200) showError(needed)
  return {
    ...answer,
    data: {
      ...(warehouse && { whId: warehouse.id, whName: warehouse.name }),
      inventoryDetails: needed?.data ?? materials.map(returnLineOf),
      taken: materials.reduce<Record<number, number>>((all, { serviceId, quantity }) =>
        ({ ...all, [serviceId]: sum([all[serviceId], quantity]) }), {}),
    },
  }
}
