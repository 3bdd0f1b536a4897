import { difference, product, quotient, round, sum } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import { named, readFields } from '@/kits/attributes/attributes'
import type { AttributeRecord } from '@/kits/attributes/records'
import { readContract } from '@/kits/contract/api'
import type { SellsOrderDetail } from '@/kits/contract/records'
import { PURCHASES } from '@/kits/contract/records'
import { kindInAddress, materialFlow, productFlow, stockKindOf } from '@/kits/goods/kindTable'
import { lineAmount, newLines, totalAmount } from '@/kits/goods/lines'
import { IN, OTHER, OUT, type Direction } from '@/kits/goods/records'
import { type GoodsLine } from '@/kits/goods/settings'
import { defaultWarehouse, typesInUse } from '@/masterdata/api'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { listOf, recordOf, type Envelope } from '@/shell/http'
import { mapLimited } from '@/shell/mapLimited'
import { isMe, sameId, useSession } from '@/shell/session'
import { isOneOf } from '@/shell/status'
import { onHandIn, readDocument, returnPrice } from './api'
import type { Movement } from './directions'
import { CONFIRMED, DRAFT, REJECTED, TO_CONFIRM, WAITING, type StockDocument, type StockLine } from './records'

export interface DraftLine extends GoodsLine {
  inventoryId?: number
  direction?: Direction
  /** The contract line. */
  detailId?: number
  storagePriceToken?: string
  /** Cost adjustments: unit price after the adjustment. */
  afterPrice?: number | string | null
  attachments?: Attachment[]
  /** Maximum quantity that the contract allows. */
  most?: number
}

/** Purpose of the editor. `return` creates a stock-out that sends the goods of a stock-in back to the supplier. */
type Mode = 'new' | 'change' | 'copy' | 'return'

/** Fields that are always present, even in a new document. */
type Held =
  | 'inventoryNo' | 'projectId' | 'projectName' | 'sellsOrderNo' | 'payeeName' | 'orderCategoryName' | 'memo' | 'attachments'
  | 'fjList' | 'type' | 'createTime'

export interface StockDraft extends Pick<StockDocument, Held>, Partial<Omit<StockDocument, Held | 'inventoryDetails' | 'whId'>> {
  mode: Mode
  whId: number | ''
  operatorName: string
  inventoryDetails: DraftLine[]
  /** The project comes from the contract and is locked. */
  ofProject?: boolean
}

/** True if the user enters the prices. Otherwise they follow from the stock or the contract. */
export const pricesTyped = (draft: Pick<StockDraft, 'type'>, direction?: Direction) =>
  direction === IN && stockKindOf(draft).contract !== 'purchase'

export function editedStock(draft: StockDraft) {
  const figures: (keyof DraftLine)[] = stockKindOf(draft).revalues ? ['afterPrice']
    : pricesTyped(draft, draft.direction) ? ['quantity', 'price'] : ['quantity']
  const editedLine = editedIn<DraftLine>(['serviceId', ...figures], {}, 'id')
  return editedIn<StockDraft>([
    'orderType', 'inventoryNo', 'sellsOrderId', 'projectId', 'createTime', 'whId', 'operatorId', 'payeeId', 'memo',
  ], { inventoryDetails: editedLine, attachments: editedFile })(draft)
}

type Opened = Promise<Envelope<Partial<StockDraft> | undefined>>

export interface Address {
  id: number
  type: number
  sellsOrderId?: number
  isCopy?: boolean
}

/** The document kind from the route parameter: 其他 for unknown values. */
const typeIn = (address: unknown) => kindInAddress(address) ?? OTHER

export function blankDraft(type: unknown): StockDraft {
  const { id, realName = '' } = useSession().currentUser
  return {
    mode: 'new', type: typeIn(type), createTime: timeNow(), inventoryNo: '',
    whId: '', whName: '', projectId: '', projectName: '',
    operatorId: id as number, operatorName: realName, payeeId: id as number, payeeName: realName, sellsOrderNo: '',
    orderCategoryName: '', memo: '', attachments: [], fjList: [], inventoryDetails: [],
  }
}

/** Document types, which only documents of the kind 其他 have. */
export const sortsOf = ({ sorts }: Movement) => typesInUse({ docTypeId: sorts })

/** Loads the lines of a purchase contract that can still be received or, for `OUT`, returned to the supplier. */
export async function readOpen({ direction }: Movement, sellsOrderId: unknown): Opened {
  const answer = await readContract(sellsOrderId as number, { docType: PURCHASES, stock: direction })
  const order = answer.status === 200 ? recordOf<typeof answer.data>(answer.data) : undefined
  if (!order) return { ...answer, data: undefined }
  const { sellsOrderNo, projectId, projectName } = order
  const inventoryDetails = listOf<ContractLine>(order.devo).filter(({ quantity }) => quantity > 0)
    .map((line) => lineOfContract(line, direction))
  const data = {
    sellsOrderId: order.sellsOrderId, sellsOrderNo, projectId: projectId || '' as const, projectName: projectName || '',
    ofProject: !!projectId, inventoryDetails,
  }
  return { ...answer, data }
}

type ContractLine = SellsOrderDetail & { serviceUnit?: string; storagePriceToken?: string; attributeList?: unknown }

function lineOfContract(line: ContractLine, direction: Direction): DraftLine {
  const { detailId, serviceId, serviceNo, serviceName, specification, quantity, openAttri, storagePriceToken } = line
  const price = line.untaxPrice
  // For a stock-in, the user enters the batches and serial numbers, since the contract does not determine them.
  const rows = direction === OUT ? listOf<AttributeRecord & { listForm?: unknown }>(line.attributeList) : []
  return {
    detailId, serviceId, serviceNo, serviceName, specification, openAttri, quantity, price, storagePriceToken,
    serviceUnit: line.serviceUnit ?? line.unit,
    amount: lineAmount({ quantity, price }),
    attachments: line.attachments ?? [],
    attributeList: rows.map((row) => ({ ...row, ...named(readFields(row.listForm ?? row.list)) })),
    most: quantity,
  }
}

/** Adds the price tokens that the server needs for goods returned to a supplier. */
export const withReturnPrices = ({ sellsOrderId, inventoryDetails = [] }: Partial<StockDraft>) =>
  mapLimited(inventoryDetails, async (line) => ({ ...line, ...(await returnPrice(sellsOrderId, line.serviceId)) }))

const failure = (message: string) => ({ status: 400, message, data: undefined })

/** Loads the defaults of a new document. */
async function begin(movement: Movement, { type, sellsOrderId }: Address): Opened {
  const { byHand, free } = stockKindOf({ type: typeIn(type) })
  if (!byHand) return failure(movement.madeByItself)
  const [warehouse, sorts, contract] = await Promise.all([
    defaultWarehouse(),
    free ? sortsOf(movement) : undefined,
    sellsOrderId ? readOpen(movement, sellsOrderId) : undefined,
  ])
  if (contract && contract.status !== 200) return contract
  const [sort] = sorts ?? []
  return {
    status: 200,
    message: '',
    data: {
      ...(warehouse && { whId: warehouse.id, whName: warehouse.name }),
      ...(sort && { orderType: sort.typeId, orderCategoryName: sort.typeName }),
      ...contract?.data,
    },
  }
}

/** In these statuses, a document reserves its quantity of the contract. Changing the document releases that quantity. */
const HOLDING = [WAITING, TO_CONFIRM]
const CHANGEABLE = [...HOLDING, REJECTED, DRAFT]

function storedLine(line: StockLine, document: StockDocument, mode: Mode, open?: DraftLine[]): DraftLine {
  const { revalues, free } = stockKindOf(document)
  if (revalues) {
    const { afterPrice, whStock, amount } = line
    // If the previous price is missing, calculate it from the amount of the adjustment.
    const price = line.price === '' ? '' : (line.price ?? difference(afterPrice, quotient(amount, whStock)))
    return { ...line, price }
  }
  if (free) return line
  if (!open) return { ...line, most: line.quantity }
  const left = open.find(({ detailId }) => sameId(detailId, line.detailId))?.most
  const own = mode === 'change' && isOneOf(document.status, ...HOLDING) ? line.quantity : 0
  return { ...line, most: sum([left, own]) }
}

/**
 * Limits a returned line to the quantity that the contract allows. If this reduces a line with attributes, its quantity becomes
 * 0, since the user has to choose the lots.
 */
function returnedLine(line: DraftLine): DraftLine {
  const { quantity, most = 0 } = line
  if (sum([quantity]) <= most) return line
  const left = { ...line, quantity: Number(line.openAttri) === 1 ? 0 : most }
  return { ...left, amount: lineAmount(left) }
}

const linesOf = (document: StockDocument, mode: Mode, open?: DraftLine[]) =>
  listOf<StockLine>(document.inventoryDetails).map((line) => storedLine(line, document, mode, open))

/** The form for changing the document. */
export const storedDraft = (document: StockDocument, open?: DraftLine[]): StockDraft => ({
  ...document,
  mode: 'change',
  operatorName: document.operator,
  inventoryDetails: linesOf(document, 'change', open),
})

/** Loads a stored document for changing, copying or returning it. */
async function reopen(movement: Movement, { id, isCopy }: Address): Opened {
  const answer = await readDocument(id, true)
  const document = answer.status === 200 ? recordOf<StockDocument>(answer.data) : undefined
  if (!document) return { ...answer, data: undefined }
  const { direction, status, sellsOrderId, createBy } = document
  const { editor, contract: party } = stockKindOf(document)
  // The stored document decides, not the route parameters: in the stock-out editor, a stock-in can only be returned.
  const returns = movement.direction === OUT && direction === IN && party === 'purchase' && status === CONFIRMED
  if (!editor || (direction !== movement.direction && !returns)) return failure('该单据不能在此修改')
  const mode: Mode = returns ? 'return' : isCopy ? 'copy' : 'change'
  if (mode === 'change' && (!isMe(createBy) || !isOneOf(status, ...CHANGEABLE))) return failure('该单据不能在此修改')
  const contract = party === 'purchase' && sellsOrderId ? await readOpen(movement, sellsOrderId) : undefined
  if (returns && contract?.status !== 200) return failure(contract?.message ?? '')
  const lines = linesOf(document, mode, contract?.data?.inventoryDetails)
  const draft: Partial<StockDraft> = {
    ...document, mode, inventoryDetails: lines, ofProject: contract?.data?.ofProject,
    // List these fields even if they are undefined, since a copy would get the current user as default otherwise.
    operatorId: document.operatorId, operatorName: document.operator, payeeId: document.payeeId,
  }
  if (mode === 'change') return { ...answer, data: draft }
  Object.assign(draft, {
    id: undefined, referId: undefined, status: undefined, inventoryNo: '', createTime: timeNow(), memo: '', attachments: [],
    fjList: [], verifiers: [], ccList: [],
  })
  if (returns) {
    draft.inventoryDetails = lines.filter(({ most }) => !!most).map(returnedLine)
    draft.inventoryDetails = await withReturnPrices(draft)
  }
  return { ...answer, data: draft }
}

export const openDraft = (movement: Movement, address: Address) =>
  Number(address.id) > 0 ? reopen(movement, address) : begin(movement, address)

/** Request fields for the attribute rows of a stored line. Returned lines load the rows of their stock-in. */
export const rowsOf = (movement: Movement) => ({ id, serviceId, inventoryId, direction = movement.direction }: DraftLine) =>
  !!id && { serviceId, inventoryId, detailId: id, direction }

/** The amount of a cost adjustment. */
export const revalued = ({ price, afterPrice, whStock }: DraftLine) =>
  (afterPrice === '' ? 0 : round(product(difference(afterPrice, price), whStock)))

/**
 * Loads the stock on hand again for lines where that failed after a change of the warehouse or project. If amounts have been
 * recalculated, returns a message, so that the user checks them before sending the document.
 */
export async function recount({ whId, projectId, inventoryDetails }: StockDraft) {
  const lines = inventoryDetails.filter(({ whStock }) => whStock === undefined)
  if (!lines.length) return undefined
  const found = await onHandIn(lines.map(({ serviceId }) => serviceId), whId, projectId)
  if (!found) return ''
  for (const line of lines) {
    Object.assign(line, found.get(Number(line.serviceId)))
    line.amount = revalued(line)
  }
  return '库存数量已重新读取，请核对调整金额'
}

/** Adds the stored attribute rows to lines that the user has not opened. */
type Whole = (lines: DraftLine[]) => DraftLine[]

function linesOnWire(draft: StockDraft, whole: Whole) {
  const { mode, inventoryDetails } = draft
  const { revalues } = stockKindOf(draft)
  const lines = whole(inventoryDetails).map(({ most: _most, ...line }) =>
    (revalues ? { ...line, quantity: 0, price: 0 } : line))
  return mode === 'copy' || mode === 'return' ? newLines(lines) : lines
}

/** True if the document has never been submitted. */
export const submitsFirst = ({ mode, status }: StockDraft) => mode !== 'change' || status === DRAFT

export function draftOnWire(draft: StockDraft, { direction }: Movement, submit: boolean, whole: Whole) {
  const { mode: _mode, ofProject: _ofProject, ...document } = draft
  return {
    ...document,
    id: draft.id ?? '',
    direction,
    createTime: dateFormat(draft.createTime, DATE_TIME),
    status: submit ? draft.status : String(DRAFT),
    inventoryDetails: linesOnWire(draft, whole),
  }
}

/** Request fields that determine the approvers. */
export function flowOf({ type, whId, projectId, inventoryDetails }: StockDraft, { place, direction }: Movement) {
  const { production, flow } = stockKindOf({ type })
  const amount = totalAmount(inventoryDetails)
  if (production === 'product') return productFlow(direction, projectId, whId)
  if (production === 'material') return materialFlow(direction, projectId, whId, amount)
  return { [place]: whId, whType: flow[direction], projectId, amount }
}
