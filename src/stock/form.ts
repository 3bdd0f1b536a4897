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
  /** The line of the contract. */
  detailId?: number
  storagePriceToken?: string
  /** Changes of cost: what a piece is worth afterwards. */
  afterPrice?: number | string | null
  attachments?: Attachment[]
  /** What its contract leaves for it. */
  most?: number
}

/** What the editor begins with: nothing, the document itself, one to copy, or a stock-in that goes back. */
type Mode = 'new' | 'change' | 'copy' | 'return'

type Held =
  | 'inventoryNo' | 'projectId' | 'projectName' | 'sellsOrderNo' | 'payeeName' | 'orderCategoryName' | 'memo' | 'attachments'
  | 'fjList' | 'type' | 'createTime'

export interface StockDraft extends Pick<StockDocument, Held>, Partial<Omit<StockDocument, Held | 'inventoryDetails' | 'whId'>> {
  mode: Mode
  whId: number | ''
  operatorName: string
  inventoryDetails: DraftLine[]
  /** The contract has a project of its own. */
  ofProject?: boolean
}

/** Whether users type what the goods cost. Any other price follows from the stock or the contract. */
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

/** An address that names no known kind stands for 其他. */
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

/** The sorts of other documents. */
export const sortsOf = ({ sorts }: Movement) => typesInUse({ docTypeId: sorts })

/** What a purchase contract still awaits, or what of it can go back. Its lines of which nothing is left stay out. */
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
  // What was ordered does not tell what arrives: its batches and numbers are typed.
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

/** What goes back to a supplier does so at the price that the server has sealed for each product. */
export const withReturnPrices = ({ sellsOrderId, inventoryDetails = [] }: Partial<StockDraft>) =>
  mapLimited(inventoryDetails, async (line) => ({ ...line, ...(await returnPrice(sellsOrderId, line.serviceId)) }))

const failure = (message: string) => ({ status: 400, message, data: undefined })

/** A new document: what is proposed for it. */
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

/** On its way a document holds its part of the contract, which comes back when it is changed. */
const HOLDING = [WAITING, TO_CONFIRM]
const CHANGEABLE = [...HOLDING, REJECTED, DRAFT]

function storedLine(line: StockLine, document: StockDocument, mode: Mode, open?: DraftLine[]): DraftLine {
  const { revalues, free } = stockKindOf(document)
  if (revalues) {
    const { afterPrice, whStock, amount } = line
    // Without the price before, the amount tells it.
    const price = line.price === '' ? '' : (line.price ?? difference(afterPrice, quotient(amount, whStock)))
    return { ...line, price }
  }
  if (free) return line
  if (!open) return { ...line, most: line.quantity }
  const left = open.find(({ detailId }) => sameId(detailId, line.detailId))?.most
  const own = mode === 'change' && isOneOf(document.status, ...HOLDING) ? line.quantity : 0
  return { ...line, most: sum([left, own]) }
}

/** A line goes back as far as its contract still allows. Where less than the whole does, the user chooses the lots. */
function returnedLine(line: DraftLine): DraftLine {
  const { quantity, most = 0 } = line
  if (sum([quantity]) <= most) return line
  const left = { ...line, quantity: Number(line.openAttri) === 1 ? 0 : most }
  return { ...left, amount: lineAmount(left) }
}

const linesOf = (document: StockDocument, mode: Mode, open?: DraftLine[]) =>
  listOf<StockLine>(document.inventoryDetails).map((line) => storedLine(line, document, mode, open))

/** The document itself, to be changed. */
export const storedDraft = (document: StockDocument, open?: DraftLine[]): StockDraft => ({
  ...document,
  mode: 'change',
  operatorName: document.operator,
  inventoryDetails: linesOf(document, 'change', open),
})

/** A stored document that is opened, as what the editor makes of it. */
async function reopen(movement: Movement, { id, isCopy }: Address): Opened {
  const answer = await readDocument(id, true)
  const document = answer.status === 200 ? recordOf<StockDocument>(answer.data) : undefined
  if (!document) return { ...answer, data: undefined }
  const { direction, status, sellsOrderId, createBy } = document
  const { editor, contract: party } = stockKindOf(document)
  // Whatever the address says: what came in can only go back, and never changes.
  const returns = movement.direction === OUT && direction === IN && party === 'purchase' && status === CONFIRMED
  if (!editor || (direction !== movement.direction && !returns)) return failure('该单据不能在此修改')
  const mode: Mode = returns ? 'return' : isCopy ? 'copy' : 'change'
  if (mode === 'change' && (!isMe(createBy) || !isOneOf(status, ...CHANGEABLE))) return failure('该单据不能在此修改')
  const contract = party === 'purchase' && sellsOrderId ? await readOpen(movement, sellsOrderId) : undefined
  if (returns && contract?.status !== 200) return failure(contract?.message ?? '')
  const lines = linesOf(document, mode, contract?.data?.inventoryDetails)
  const draft: Partial<StockDraft> = {
    ...document, mode, inventoryDetails: lines, ofProject: contract?.data?.ofProject,
    // Where nobody is named, a copy names nobody either.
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

/** How the server finds the attribute rows of a line. What goes back has those with which it came in. */
export const rowsOf = (movement: Movement) => ({ id, serviceId, inventoryId, direction = movement.direction }: DraftLine) =>
  !!id && { serviceId, inventoryId, detailId: id, direction }

/** What a change of cost changes. */
export const revalued = ({ price, afterPrice, whStock }: DraftLine) =>
  (afterPrice === '' ? 0 : round(product(difference(afterPrice, price), whStock)))

/** Another place has another stock. Where it could not be had, it is read once more, and the user looks at what follows. */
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

/** Adds the rows of those lines that nobody has opened. */
type Whole = (lines: DraftLine[]) => DraftLine[]

function linesOnWire(draft: StockDraft, whole: Whole) {
  const { mode, inventoryDetails } = draft
  const { revalues } = stockKindOf(draft)
  const lines = whole(inventoryDetails).map(({ most: _most, ...line }) =>
    (revalues ? { ...line, quantity: 0, price: 0 } : line))
  return mode === 'copy' || mode === 'return' ? newLines(lines) : lines
}

/** A new document, or one that never was submitted, is submitted for the first time. */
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

/** The flow that approves a document follows from these. */
export function flowOf({ type, whId, projectId, inventoryDetails }: StockDraft, { place, direction }: Movement) {
  const { production, flow } = stockKindOf({ type })
  const amount = totalAmount(inventoryDetails)
  if (production === 'product') return productFlow(direction, projectId, whId)
  if (production === 'material') return materialFlow(direction, projectId, whId, amount)
  return { [place]: whId, whType: flow[direction], projectId, amount }
}
