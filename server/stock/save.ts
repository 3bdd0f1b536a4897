/*
 * Creates, changes and submits stock documents. Submitting and saving a draft share one path:
 * editable checks who may change what, documentOf turns the request into a document, and
 * storeStockDocument stores it. Only submitting then checks that the document is complete and
 * sends it on. What a line needs depends on the kind of document in stockKinds, such as a
 * contract, a production order or new prices. refuse does not return, so it can stand wherever a
 * value is missing.
 */
import Decimal from 'decimal.js'
import { knownKind, stockKinds } from '../../src/kits/goods/kindTable'
import { IN, OUT, type Direction } from '../../src/kits/goods/records'
import { isOneOf } from '../../src/shell/status'
import type { StockKind } from '../../src/shell/stockKind'
import { DRAFT, REJECTED, TO_CONFIRM, WAITING } from '../../src/stock/records'
import {
  attachments, employee, given, numberOf, post, refuse, reply, sameId, textOf, timeOf, type Body, type Call, type Company,
  type Right,
} from '../core'
import {
  approvalOf, attributesOf, priceBehind, priceOfReturn, quantityOf, refuseMoreThanTaken, resubmitStockDocument, stockDocuments,
  storeStockDocument, submitStockDocument, type NewDocument, type NewLine, type StoredDocument,
} from '../goods'
import { documentTypes, EMPLOYEE, partners, PARTNER, products, warehouses } from '../masterdata'
import { projects } from '../projects'
import { contracts, PURCHASES, type Contract } from '../sales/records'

/**
 * The routes list both rights of a direction, and editable then demands the one that fits the kind
 * of a new document.
 */
const rights: Record<Direction, { add: Right; production: Right }> = {
  [IN]: { add: 'wh:in:add', production: 'wh:product:return' },
  [OUT]: { add: 'wh:out:add', production: 'wh:product:picking' },
}

/**
 * Stops the caller if the document was generated from another one, which referId points to.
 * Documents entered by hand have no referId and pass. Cancelling and deleting rely on this check
 * too.
 */
export function refuseIfGenerated(company: Company, { referId }: StoredDocument) {
  if (!referId) return
  const number = numberOf(company, referId)
  // No number: the source document was deleted, which is only possible after its goods movements were reversed.
  refuse(number ? `该单据由单据${number}生成，请在该单据中操作` : '生成该单据的单据已被删除')
}

/**
 * The amount of a cost adjustment. The previous price comes from its token, since the user may not be allowed to see it.
 * Unchanged lines keep their amount.
 */
function revaluation(company: Company, row: Body, former?: StoredDocument['inventoryDetails'][number]) {
  const [afterPrice, whStock] = [Number(row.afterPrice), Number(row.whStock) || 0]
  // Written as a negated comparison so that text that is not a number is refused as well: NaN is
  // neither below 0 nor at least 0.
  if (!given(row.afterPrice) || !(afterPrice >= 0)) refuse(`请填写${row.serviceName ?? ''}调整后的单价`)
  if (former?.afterPrice === afterPrice && former.whStock === whStock) return { afterPrice, whStock, amount: former.amount }
  const before = priceBehind(company, Number(row.serviceId), row.avgPriceToken)
  // The amount is the change in price times the stock: from 10 to 12 with 5 pieces gives 10, from
  // 10 to 9 gives -5. If the token yields no price, the amount in the request is used.
  const amount = before === undefined ? Number(row.amount) || 0 : new Decimal(afterPrice).minus(before).times(whStock).toNumber()
  return { afterPrice, whStock, amount }
}

/** The unit price: from the contract, as entered, or from the price token if the user may not see prices. */
function priceOf(company: Company, row: Body, direction: Direction, contract?: Contract) {
  const line = contract?.devo.find(({ detailId }) => sameId(detailId, row.detailId))
  // Checked before the direction, so goods returned to a supplier also get the contract price
  // instead of the average price.
  if (contract) return line?.untaxPrice ?? refuse(`${row.serviceName ?? '该产品'}不在关联合同中`)
  // Outgoing goods use the average price.
  if (direction === OUT) return undefined
  // The token is used only if no price was sent. A price that is not a number becomes 0.
  return given(row.price) ? Number(row.price) || 0 : priceBehind(company, Number(row.serviceId), row.avgPriceToken)
}

function lineOf(
  company: Company, row: Body, direction: Direction, type: StockKind, former?: StoredDocument, contract?: Contract,
): NewLine {
  // Finds the stored line that this row edits. A new row has none and therefore gets no id.
  const known = former?.inventoryDetails.find(({ id }) => sameId(id, row.id))
  const common = { id: known?.id, serviceId: Number(row.serviceId), attributeList: row.attributeList }
  // A cost adjustment moves no goods, so quantity and price are 0 and only the amount counts.
  if (stockKinds[type].revalues) return { ...common, quantity: 0, price: 0, ...revaluation(company, row, known) }
  // The stored price is kept only while the row still has the same product and contract line.
  // After a change of either, the price is looked up again.
  const same = known && sameId(known.detailId, row.detailId) && known.serviceId === common.serviceId
  return {
    ...common,
    quantity: Number(row.quantity) || 0,
    detailId: Number(row.detailId) || undefined,
    // Keep the stored price, since the contract may have other prices now.
    price: same && contract ? known.price : priceOf(company, row, direction, contract),
  }
}

/** The employee or partner who needs the goods. */
function payeeOf(company: Company, { payeeId, payeeType }: Body) {
  // Partners are stored by their relatedId, employees by their id. If nobody is found, the id
  // stays undefined.
  if (Number(payeeType) === PARTNER) return { payeeType: PARTNER, payeeId: partners.find(company, payeeId)?.relatedId }
  return { payeeType: EMPLOYEE, payeeId: employee(company, payeeId)?.id }
}

function purchaseOf(company: Company, id: unknown) {
  const contract = contracts.find(company, id) ?? refuse('请选择合同！')
  if (contract.docType !== PURCHASES || !contract.signed) refuse('请选择执行中的采购合同')
  // Lines, prices and project are read from the agreed contents if the contract has them,
  // otherwise from the contract itself.
  return contract.agreed ?? contract
}

const typeOf = ({ type }: Body) => knownKind(type) ?? refuse('没有这种出入库单')

function documentOf({ company }: Call, body: Body, direction: Direction, former?: StoredDocument): NewDocument {
  const type = typeOf(body)
  // The kind decides how lines are priced and which references are stored, so it is fixed once the
  // document exists.
  if (former && former.type !== type) refuse('单据类型不能修改')
  const kind = stockKinds[type]
  const contract = kind.contract === 'purchase' ? purchaseOf(company, body.sellsOrderId) : undefined
  // A missing, zero or non-numeric id is refused, even for a draft.
  const processId = kind.production ? Number(body.processId) || refuse('请选择生产加工单') : undefined
  const rows: Body[] = body.inventoryDetails ?? []
  const lines = rows.map((row) => lineOf(company, row, direction, type, former, contract))
  // Replaces the price that lineOf has set, so a price entered for goods coming in from production
  // has no effect.
  if (processId && direction === IN) for (const line of lines) line.price = priceOfReturn(company, processId, line.serviceId)
  // The warehouse is required even for drafts. An unknown operator, project or order type is just
  // left empty. The project of a contract takes precedence over the one in the request.
  return {
    direction, type, processId, lines,
    whId: warehouses.find(company, body.whId)?.id ?? refuse('请选择仓库！'),
    inventoryNo: textOf(body.inventoryNo),
    createTime: timeOf(body.createTime),
    projectId: contract?.projectId ?? projects.find(company, body.projectId)?.projectId,
    sellsOrderId: contract?.sellsOrderId,
    orderType: kind.free ? documentTypes.find(company, body.orderType)?.typeId : undefined,
    operatorId: employee(company, body.operatorId)?.id,
    ...payeeOf(company, body),
    memo: textOf(body.memo),
    attachments: body.attachments ?? [],
    fjList: body.fjList ?? [],
  }
}

/** Checks for submitting. Drafts may be incomplete. */
function refuseUnfinished(company: Company, { type, inventoryDetails }: StoredDocument) {
  // Cost adjustments have lines with the quantity 0, which the checks below would refuse.
  if (stockKinds[type].revalues) return
  // The attributes are looked up by line id, so the document must be stored before this runs. Lots
  // of 3 and 1 fit a line of 4, but not one of 5.
  for (const { id, serviceId, quantity } of inventoryDetails) {
    const { serviceName, openAttri } = products.get(company, serviceId)
    if (openAttri && !attributesOf(company, id).length) refuse(`请选择${serviceName}的属性`)
    if (quantity <= 0) refuse(`请填写${serviceName}的数量`)
    if (openAttri && quantityOf(attributesOf(company, id)) !== quantity) refuse(`${serviceName}的数量与行明细不一致`)
  }
}

/** The stored document that is being edited, or undefined for a new one. Only its creator may change it. */
function editable(call: Call, direction: Direction) {
  const { company, body, can } = call
  // Without an id the document is new, and only kinds that can be entered by hand are accepted.
  // The result undefined tells the callers to create a document.
  if (!body.id) {
    const { production, byHand } = stockKinds[typeOf(body)]
    if (!can(rights[direction][production ? 'production' : 'add'])) refuse('您无此权限')
    return byHand ? undefined : refuse('该类单据由系统自动生成')
  }
  const former = stockDocuments.get(company, body.id)
  if (former.direction !== direction) refuse('单据类型不能修改')
  approvalOf(former).own(call, former)
  // Documents in any other status, such as confirmed ones, can no longer be edited.
  if (!isOneOf(former.status, DRAFT, REJECTED, WAITING, TO_CONFIRM)) refuse('当前状态的单据不能修改')
  // Submitting during the approval restarts it, so that the approvers only see the new version.
  if (former.status === WAITING) approvalOf(former).withdraw(call, former)
  return former
}

/**
 * The modify operation serves both directions, so it takes the direction from the stored document.
 */
const directionOf = ({ company, body }: Call, direction?: Direction): Direction =>
  direction ?? stockDocuments.get(company, body.id).direction

const submit = (fixed?: Direction) => (call: Call) => {
  const { company, body } = call
  const direction = directionOf(call, fixed)
  const former = editable(call, direction)
  if (former?.referId) {
    // Generated documents keep the lines of their source document. Only those of production can be submitted again from here.
    if (!stockKinds[former.type].production) refuseIfGenerated(company, former)
    // Only memo and attachments are taken over; lines sent along with the request are ignored.
    Object.assign(former, { memo: textOf(body.memo), attachments: attachments(company, body.attachments, former.attachments) })
    resubmitStockDocument(call, former, body.workflowInfo)
    return reply('提交成功！', former.id)
  }
  const document = storeStockDocument(call, documentOf(call, body, direction, former), former)
  // Runs on the stored document, but before submitting, so an incomplete one does not reach the
  // approval.
  refuseUnfinished(company, document)
  submitStockDocument(call, document, body.workflowInfo)
  if (stockKinds[document.type].production && direction === IN) refuseMoreThanTaken(company, document)
  return reply('提交成功！', document.id)
}

/**
 * Leaves out refuseUnfinished, so quantities and attributes may still be missing. documentOf still
 * demands a warehouse and, where the kind needs one, a contract or production order.
 */
const saveDraft = (direction: Direction) => (call: Call) => {
  const former = editable(call, direction)
  if (former) refuseIfGenerated(call.company, former)
  const document = storeStockDocument(call, documentOf(call, call.body, direction, former), former)
  approvalOf(document).keep(call, document, call.body.workflowInfo)
  return reply('保存成功', document.id)
}

const rightsFor = (direction: Direction) => Object.values(rights[direction])

post('/api/wareHouse/whInventoryAll/storage', rightsFor(IN), submit(IN))
post('/api/wareHouse/whInventoryAll/outStorage', rightsFor(OUT), submit(OUT))
// Lists the rights of both directions, since the direction is known only once the document has
// been loaded.
post('/api/wareHouse/whInventoryAll/modify', [...rightsFor(IN), ...rightsFor(OUT)], submit())
post('/api/wareHouse/whInventoryAll/subStorage', rightsFor(IN), saveDraft(IN))
post('/api/wareHouse/whInventoryAll/outSubStorage', rightsFor(OUT), saveDraft(OUT))
