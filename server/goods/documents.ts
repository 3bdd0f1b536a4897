import Decimal from 'decimal.js'
import { stockDirections } from '../../src/kits/goods/directionTable'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { IN, OUT } from '../../src/kits/goods/records'
import {
  CANCELLED, CONFIRMED, DRAFT, REJECTED, TO_CONFIRM, WAITING, type StockDocument, type StockLine, type StockStatus,
} from '../../src/stock/records'
import { docKinds } from '../../src/shell/docKinds'
import {
  approvable, attachments, cents, newId, ownNumber, notify, now, refuse, sum, table, withRole, type Company, type Who,
  type WorkflowInfo,
} from '../core'
import { markMessagesRead } from '../core/messages'
import { refuseClosed } from '../funds'
import { products, warehouses } from '../masterdata'
import { attributeRows, storeAttributes, type AttributeRow } from './attributes'
import { moveGoods, releaseGoods, reserveGoods, reverseGoods, type Move } from './moves'
import { releaseOrdered, reserveOrdered } from './ordered'
import { averagePrice, movedBy } from './stock'

export type StoredLine = Pick<StockLine, 'serviceId' | 'detailId' | 'afterPrice' | 'whStock'> & {
  id: number
  quantity: number
  price: number
  amount: number
}

type MayMiss =
  | 'inventoryNo' | 'createTime' | 'operatorId' | 'payeeId' | 'payeeType' | 'orderType' | 'memo'
  | 'attachments' | 'fjList' | 'sellsOrderId' | 'processId' | 'referId'

export type StoredDocument = Pick<StockDocument, MayMiss | 'direction' | 'type' | 'whId' | 'id' | 'status' | 'createBy'> & {
  projectId?: number
  inventoryDetails: StoredLine[]
  amount: number
  summary: string
}

/** Input for a line of a stock document. Its quantity is never negative, not even for goods that leave. */
export interface NewLine extends Partial<Omit<StoredLine, 'serviceId' | 'quantity'>> {
  serviceId: number
  quantity: number
  /** If missing, the line keeps its stored attributes. */
  attributeList?: AttributeRow[]
}

export interface NewDocument extends Pick<StockDocument, 'direction' | 'type' | 'whId'>, Partial<Pick<StockDocument, MayMiss>> {
  projectId?: number
  lines: NewLine[]
}

export const stockDocuments = table<StoredDocument, 'id'>('id')

/** Permissions of other areas that include reading stock documents, since their own documents refer to them. */
const READERS = [
  'om:sale:view', 'om:purchase:view', 'rs:deliver:view', 'wh:product:view', 'wh:inventoryCheck:add', 'wh:assembler:add',
] as const

const keepers = (company: Company) => withRole(company, 'kgry').map(({ id }) => id)

/** Sets the status `TO_CONFIRM`, and notifies the warehouse keepers. */
function askKeepers({ company }: Who, document: StoredDocument) {
  document.status = TO_CONFIRM
  const { name, sources } = docKinds[stockDirections[document.direction].doc]
  notify(company, keepers(company), { title: `${name}${document.inventoryNo}待您确认`, source: sources?.[1], targetId: document.id })
}

const settings: Parameters<typeof approvable<StoredDocument>>[2] = {
  number: 'inventoryNo', title: 'summary', amount: 'amount', creator: 'createBy', created: 'createTime', subKind: 'type',
  status: { waiting: WAITING, approved: TO_CONFIRM, rejected: REJECTED },
  category: ({ direction, type }) => stockKinds[type].category[direction],
  approved: (document, who) => askKeepers(who, document),
  rejected: (document, who) => callListeners(who, document),
  readers: ({ direction }) => [direction === IN ? 'wh:in:view' : 'wh:out:view', ...READERS],
}
const stockIn = approvable('stockIn', stockDocuments, settings)
const stockOut = approvable('stockOut', stockDocuments, settings)

export const approvalOf = ({ direction }: Pick<StoredDocument, 'direction'>) => (direction === IN ? stockIn : stockOut)

type Listener = (who: Who, document: StoredDocument) => void
const listeners: Listener[] = []
/**
 * Registers a listener for areas whose documents create stock documents. It is called after a stock document has been confirmed,
 * rejected, or submitted again after a rejection; check `status` to see which.
 */
export const onStockDocument = (listener: Listener) => void listeners.push(listener)
const callListeners: Listener = (who, document) => listeners.forEach((listener) => listener(who, document))

function decide(who: Who, document: StoredDocument, status: StockStatus, note: string, opinion = '') {
  document.status = status
  for (const id of keepers(who.company)) markMessagesRead(who.company, id, document.id)
  approvalOf(document).note(who, document, note, opinion)
  callListeners(who, document)
}

function lineOf(company: Company, line: NewLine, { direction, type }: NewDocument, former: StoredLine[]): StoredLine {
  const product = products.get(company, line.serviceId)
  const known = former.find(({ id }) => id === Number(line.id))
  const { quantity, detailId, afterPrice, whStock } = line
  const price = line.price ?? (known?.serviceId === product.serviceId ? known.price : averagePrice(company, product.serviceId))
  if (quantity < 0 || price < 0) refuse(`${product.serviceName}的数量和单价不能为负数`)
  const { revalues } = stockKinds[type]
  const amount = cents(revalues ? (line.amount ?? 0) : new Decimal(quantity).times(price))
  if (revalues && (direction === IN ? amount < 0 : amount > 0)) refuse(`${product.serviceName}调整后的单价不正确`)
  const id = known?.id ?? newId()
  const { serviceId } = product
  if (line.attributeList) storeAttributes(company, { serviceId, detailId: id }, line.attributeList)
  return { id, serviceId, quantity, price, amount, detailId, afterPrice, whStock }
}

/** Releases the goods and contract quantities that a document has reserved. */
function release(company: Company, { id }: StoredDocument) {
  releaseGoods(company, id)
  releaseOrdered(company, id)
}

/** Stores a document as a draft: a new one, or `former` with new content. */
export function storeStockDocument(who: Who, fields: NewDocument, former?: StoredDocument) {
  const { company, user } = who
  const { lines, inventoryNo, ...head } = fields
  const number = ownNumber(company, stockDocuments, 'inventoryNo', {
    typed: inventoryNo, former, prefix: stockDirections[head.direction].prefix,
  })
  const inventoryDetails = lines.map((line) => lineOf(company, line, fields, former?.inventoryDetails ?? []))
  const names = [...new Set(lines.map(({ serviceId }) => products.get(company, serviceId).serviceName))]
  const stored = {
    ...head,
    whId: warehouses.get(company, head.whId).id,
    inventoryNo: number,
    createTime: head.createTime || now(),
    operatorId: head.operatorId ?? user.id,
    memo: head.memo ?? '',
    attachments: attachments(company, head.attachments, former?.attachments),
    fjList: attachments(company, head.fjList, former?.fjList),
    inventoryDetails,
    amount: sum(inventoryDetails, ({ amount }) => amount),
    summary: names.length > 1 ? `${names[0]}等${names.length}种` : (names[0] ?? ''),
  }
  if (former) release(company, former)
  return former
    ? Object.assign(former, stored, { status: DRAFT })
    : stockDocuments.add(company, { ...stored, status: DRAFT, createBy: user.id })
}

function movesOf(company: Company, { direction, type, whId, projectId, inventoryDetails }: StoredDocument) {
  const { revalues, leavesAt } = stockKinds[type]
  return inventoryDetails.map(({ id: lineId, serviceId, quantity, price, amount, detailId }): Move => {
    const line = { serviceId, whId, projectId, lineId, detailId }
    if (revalues) return { ...line, quantity: 0, amount }
    return {
      ...line,
      quantity: direction === IN ? quantity : -quantity,
      price: direction === IN || leavesAt === 'cost' ? price : undefined,
      attributeList: attributeRows(company, lineId),
    }
  })
}

/** The contract quantities that a purchase or its return fulfils. Sales contracts are fulfilled by deliveries instead. */
const wantedOf = ({ direction, type, inventoryDetails }: StoredDocument) =>
  stockKinds[type].contract !== 'purchase' ? [] : inventoryDetails.map(({ detailId, quantity }) =>
    ({ detailId, quantity: direction === IN ? quantity : -quantity }))

const originOf = (document: StoredDocument) => {
  const { id: documentId, inventoryNo: documentNo, direction, type, referId, operatorId, createTime: time } = document
  return { documentId, documentNo, direction, type, referId, operatorId, time, contractId: document.sellsOrderId }
}

/** Reserves the goods that the document takes out, and its quantities of the contract lines. */
function hold(company: Company, document: StoredDocument) {
  const { inventoryDetails, createTime, id } = document
  if (!inventoryDetails.length) refuse('出入库明细不能为空！')
  refuseClosed(company, createTime)
  reserveOrdered(company, id, wantedOf(document))
  reserveGoods(company, originOf(document), movesOf(company, document))
}

/** Submits a stored document for approval. After that, a warehouse keeper has to confirm it. */
export function submitStockDocument(who: Who, document: StoredDocument, info?: WorkflowInfo) {
  hold(who.company, document)
  return approvalOf(document).submit(who, document, info)
}

/**
 * Creates a stock document for another document, whose id is `referId`. It skips the approval and waits for a warehouse keeper,
 * unless the caller confirms it immediately by `confirmStockDocument`.
 */
export function makeStockDocument(who: Who, fields: NewDocument & { referId: number }) {
  const document = storeStockDocument(who, fields)
  approvalOf(document).keep(who, document)
  // Goods that the other document has reserved are now reserved by the new one.
  releaseGoods(who.company, fields.referId)
  hold(who.company, document)
  askKeepers(who, document)
  return document
}

/** Submits a rejected stock document of a production order again, with the same lines. */
export function resubmitStockDocument(who: Who, document: StoredDocument, info?: WorkflowInfo) {
  submitStockDocument(who, document, info)
  callListeners(who, document)
}

/** Confirms a document and moves its goods. */
export function confirmStockDocument(who: Who, document: StoredDocument) {
  const { company } = who
  if (document.status !== TO_CONFIRM) refuse('该单据不在待确认状态')
  refuseClosed(company, document.createTime)
  reserveOrdered(company, document.id, wantedOf(document), true)
  moveGoods(company, originOf(document), movesOf(company, document))
  for (const line of stockKinds[document.type].revalues ? [] : document.inventoryDetails) {
    line.amount = movedBy(company, document.id, line.id).amount
    // The price of outgoing goods is only known once they have moved.
    if (document.direction === OUT) line.price = new Decimal(line.amount).div(line.quantity).toDecimalPlaces(4).toNumber()
  }
  document.amount = sum(document.inventoryDetails, ({ amount }) => amount)
  decide(who, document, CONFIRMED, '确认')
}

/** Rejection by the warehouse keeper. */
export function refuseStockDocument(who: Who, document: StoredDocument, reason: string) {
  if (document.status !== TO_CONFIRM) refuse('该单据不在待确认状态')
  release(who.company, document)
  decide(who, document, REJECTED, '驳回', reason)
}

/**
 * Refuses to cancel goods movements of a closed month. Not used for reversals that are booked today instead: those after the
 * keeper has rejected another part of the same document, and those of a production order, which may have run for months.
 */
export function refuseClosedGoods(company: Company, documents: StoredDocument[]) {
  for (const { status, createTime } of documents) if (status === CONFIRMED) refuseClosed(company, createTime)
}

/** Cancels confirmed documents and reverses their goods movements. */
export function cancelStockDocument(who: Who, ...documents: StoredDocument[]) {
  if (documents.some(({ status }) => status !== CONFIRMED)) refuse('只能取消已确认的单据')
  reverseGoods(who.company, ...documents.map(({ id }) => id))
  for (const document of documents) {
    releaseOrdered(who.company, document.id)
    document.status = CANCELLED
    approvalOf(document).note(who, document, '取消')
  }
}

/** The stock documents created for another document, without cancelled ones. */
export const stockDocumentsOf = (company: Company, referId: number) =>
  stockDocuments.of(company).filter((one) => one.referId === referId && one.status !== CANCELLED)

/** Cancels confirmed documents, and deletes those that have not moved any goods yet. */
export function cancelStockDocuments(who: Who, documents: StoredDocument[]) {
  const moved = documents.filter(({ status }) => status === CONFIRMED)
  for (const document of documents) if (!moved.includes(document)) stockDocuments.remove(who.company, document)
  cancelStockDocument(who, ...moved.map(({ id }) => stockDocuments.get(who.company, id)))
}

/** Cancels all stock documents created for another document. */
export const cancelStockDocumentsOf = (who: Who, referId: number) =>
  cancelStockDocuments(who, stockDocumentsOf(who.company, referId))
