/*
 * Handles orders that take goods out of one warehouse and put other goods into another, as
 * assembling or dismantling does. An order is saved as a draft or submitted; submitting checks
 * that it is complete, reserves the goods and starts the approval. Approval creates one stock-out
 * and one stock-in document, which point back to the order through `referId`. That link is used
 * later to show the documents and to cancel them with the order.
 */
import Decimal from 'decimal.js'
import { ASSEMBLY, IN, OUT, type Direction } from '../../src/kits/goods/records'
import { isOneOf } from '../../src/shell/status'
import {
  ASSEMBLED, ASSEMBLY_CANCELLED, ASSEMBLY_DRAFT, ASSEMBLY_OPEN, ASSEMBLY_REJECTED, ASSEMBLY_WAITING, type AssemblyLine,
  type AssemblyOrder, type AssemblyRow,
} from '../../src/stockcontrol/records'
import {
  approvable, attachments, between, bookingDate, cents, employee, matches, maySee, nameOf, newestFirst, newId, now, ownNumber,
  page, post, refuse, refuseWithoutAccess, reply, sameId, search, table, textOf, timeOf, type Body, type Call, type Company,
} from '../core'
import {
  attributeRows, attributesOf, cancelStockDocumentsOf, makeStockDocument, quantityOf, refuseClosedGoods, reserveGoods,
  stockDocuments, stockDocumentsOf, storeAttributes, type NewLine,
} from '../goods'
import { products, shownProduct, warehouses } from '../masterdata'
import { projects } from '../projects'
import { onCost, shownRecord, spentOnOrder } from '../spending'
import { completeAfterConfirmation } from './keeper'

/**
 * The `id` of a line is also the key under which its attribute rows are stored, so it has to stay
 * the same when an order is edited.
 */
type Line = Pick<AssemblyLine, 'serviceId' | 'quantity' | 'price' | 'avgPriceToken'> & { id: number; totalPrice: number }
type Held =
  | 'processId' | 'processNo' | 'processTime' | 'processSummary' | 'status' | 'projectId' | 'outProjectId' | 'assemblerId'
  | 'remarks' | 'attachments' | 'createUser' | 'createTime'
/**
 * The warehouses are optional because a draft may be saved without them. `refuseUnfinished`
 * demands both before an order can be submitted.
 */
type Row = Pick<AssemblyOrder, Held> & { inWhId?: number; outWhId?: number; inService: Line[]; outService: Line[] }

/** Spending records refer to assembly orders and to production orders by `processId`. No id occurs in both tables. */
export const assemblies = table<Row, 'processId'>('processId')

const MAY_ASSEMBLE = 'wh:assembler:add'

/** Converts order lines to lines for a stock document. */
const goodsOf = (company: Company, lines: Line[]) => lines.map(({ id, serviceId, quantity, price }): NewLine =>
  ({ serviceId, quantity, price, attributeList: attributeRows(company, id) }))

/**
 * Tells the shared approval code which fields of an order hold its number, title, creator and
 * time, and which status each outcome sets.
 */
export const approval = approvable('assembly', assemblies, {
  number: 'processNo', title: 'processSummary', creator: 'createUser', created: 'createTime',
  status: { waiting: ASSEMBLY_WAITING, approved: ASSEMBLY_OPEN, rejected: ASSEMBLY_REJECTED },
  readers: () => [MAY_ASSEMBLE, 'es:other:view'],
  // Runs when the approval is complete. The warehouses can be asserted because an order passes
  // `refuseUnfinished` before it is submitted. Both documents are made in the name of the order's
  // creator, not of the approver, and share the order's id and booking date.
  approved(order, { company }) {
    const { processId: referId, assemblerId: operatorId, inWhId, outWhId, projectId, outProjectId, inService, outService } = order
    const who = { company, user: employee(company, order.createUser)! }
    const common = { type: ASSEMBLY, referId, operatorId, createTime: bookingDate(company, order.processTime) }
    const out = { whId: outWhId!, projectId: outProjectId, lines: goodsOf(company, outService) }
    makeStockDocument(who, { ...common, ...out, direction: OUT })
    makeStockDocument(who, { ...common, direction: IN, whId: inWhId!, projectId, lines: goodsOf(company, inService) })
  },
})
// Hands over the status that a finished order gets. Nothing else here sets `ASSEMBLED`, so an
// approved order stays at `ASSEMBLY_OPEN` until then.
completeAfterConfirmation(assemblies, ASSEMBLED)

const approved = ({ status }: Row) => isOneOf(status, ASSEMBLY_OPEN, ASSEMBLED)

// Returns false for an id that is no assembly order, which leaves it to others to recognise. An
// assembly order accepts costs only after its approval.
onCost((company, id) => {
  const order = assemblies.find(company, id)
  if (order && !approved(order)) refuse('当前状态的组装拆卸单不能添加费用')
  return !!order
})

/**
 * Turns the rows of a request into stored lines and refuses the first one without a known product,
 * with a quantity of zero or less, or with a negative price. A price of 0 is allowed.
 */
function linesOf(company: Company, rows: Body[] = [], former: Line[] = []) {
  return rows.map((row): Line => {
    const { serviceId, serviceName } = products.find(company, row.serviceId) ?? refuse('请选择产品服务！')
    // A sent id is kept only if it belongs to a line of the order being edited. Any other id is
    // replaced by a new one, so a request cannot reach the attributes of a line elsewhere.
    const id = former.find((line) => sameId(line.id, row.id))?.id ?? newId()
    // Missing or unreadable numbers become 0. For the quantity this leads to the refusal below,
    // while an empty price counts as 0.
    const [quantity, price] = [Number(row.quantity) || 0, Number(row.price) || 0]
    if (quantity <= 0 || price < 0) refuse(`请填写${serviceName}的数量和单价`)
    // A row without an attribute list leaves the attributes already stored under this id as they
    // are.
    if (row.attributeList) storeAttributes(company, { serviceId, detailId: id }, row.attributeList)
    // Decimal arithmetic keeps binary errors out of the total: 3 times 1.1 is 3.3 here, not
    // 3.3000000000000003.
    const totalPrice = cents(new Decimal(quantity).times(price))
    return { id, serviceId, quantity, price, totalPrice, avgPriceToken: row.avgPriceToken }
  })
}

/** The stored order that is being edited, or undefined for a new one. Only its creator may change it. */
function editable(call: Call) {
  const { company, body } = call
  if (!body.processId) return undefined
  const former = approval.own(call, assemblies.get(company, body.processId))
  // An order that waits for approval is withdrawn first, so nobody approves content that is about
  // to change. Approved and cancelled orders fall through to the refusal.
  if (former.status === ASSEMBLY_WAITING) approval.withdraw(call, former)
  else if (!isOneOf(former.status, ASSEMBLY_DRAFT, ASSEMBLY_REJECTED)) refuse('当前状态的组装拆卸单不能修改')
  return former
}

/**
 * Called only on submission, so drafts may lack all of this. The first gap found decides the
 * message.
 */
function refuseUnfinished(company: Company, { processSummary, inWhId, outWhId, inService, outService }: Row) {
  if (!processSummary) refuse('请填写摘要！')
  if (!inWhId) refuse('请选择入库仓库')
  if (!outWhId) refuse('请选择出库仓库')
  for (const line of [...inService, ...outService]) {
    const { serviceName, openAttri } = products.get(company, line.serviceId)
    // The attribute rows must cover the whole line: for a quantity of 3, rows of 1 and 2 pass, but
    // rows of 1 and 1 are refused.
    if (openAttri && quantityOf(attributesOf(company, line.id)) !== line.quantity) refuse(`请选择${serviceName}的属性`)
  }
}

/**
 * The value of `status` in a request that submits. Any other value just saves the draft.
 */
const SUBMIT = 1

post('/api/sys/whManufactureAll/addAssembler', MAY_ASSEMBLE, (call) => {
  const { company, user, body } = call
  // Has to come first: the former order supplies the line ids, the attachments and the number that
  // the following steps compare with.
  const former = editable(call)
  const processNo = ownNumber(company, assemblies, 'processNo', { typed: body.processNo, former, prefix: 'ZZCX' })
  const inService = linesOf(company, body.inService, former?.inService)
  const outService = linesOf(company, body.outService, former?.outService)
  if (!inService.length) refuse('入库明细不能为空！')
  if (!outService.length) refuse('出库明细不能为空！')
  // The status always starts as a draft, even for a rejected order that is edited. Ids of unknown
  // warehouses or projects are dropped, and a missing assembler becomes the user who saves.
  const fields = {
    processNo, inService, outService, status: ASSEMBLY_DRAFT,
    processTime: timeOf(body.processTime) || now(),
    processSummary: textOf(body.processSummary),
    inWhId: warehouses.find(company, body.inWhId)?.id,
    outWhId: warehouses.find(company, body.outWhId)?.id,
    projectId: projects.find(company, body.projectId)?.projectId,
    outProjectId: projects.find(company, body.outProjectId)?.projectId,
    assemblerId: employee(company, body.assemblerId)?.id ?? user.id,
    remarks: textOf(body.remarks),
    attachments: attachments(company, body.attachments, former?.attachments),
  }
  // An existing order is changed in place, so it keeps its id, creator and creation time, and
  // other records that refer to it stay valid.
  const order = former
    ? Object.assign(former, fields)
    : assemblies.add(company, { ...fields, createUser: user.id, createTime: now() })
  if (Number(body.status) !== SUBMIT) {
    approval.keep(call, order, body.workflowInfo)
    return reply('保存成功！', order.processId)
  }
  refuseUnfinished(company, order)
  const { processId: documentId, inWhId, outWhId, projectId, outProjectId } = order
  const coming = goodsOf(company, inService).map((line) => ({ ...line, whId: inWhId!, projectId }))
  // Goods that leave are passed with a negative quantity, so 3 pieces become -3, while the
  // incoming lines above stay positive.
  const leaving = goodsOf(company, outService).map((line) =>
    ({ ...line, whId: outWhId!, projectId: outProjectId, quantity: -line.quantity }))
  // Comes before the approval is started, so that a refusal for lack of stock stops the
  // submission. The reservation is held under the order's own id.
  reserveGoods(company, { documentId }, [...leaving, ...coming])
  approval.submit(call, order, body.workflowInfo)
  return reply('提交成功！', documentId)
})

const names = (company: Company, order: Row) => ({
  inWarehouseName: warehouses.find(company, order.inWhId)?.name ?? '',
  outWarehouseName: warehouses.find(company, order.outWhId)?.name ?? '',
  inProjectName: projects.find(company, order.projectId)?.projectName ?? '',
  outProjectName: projects.find(company, order.outProjectId)?.projectName ?? '',
  realName: nameOf(order.assemblerId),
  createUserName: nameOf(order.createUser),
})

/** The latest stock-in or stock-out of an order. */
function documentOf(company: Company, { processId }: Row, direction: Direction) {
  // Takes the last match in table order. Without a match, as for an order that is not approved
  // yet, the result is null.
  const [made] = stockDocuments.of(company).filter((one) => one.referId === processId && one.direction === direction).slice(-1)
  return made ? { id: made.id, inventoryNo: made.inventoryNo, status: made.status } : null
}

post('/api/sys/whManufactureAll/detailAssembler', (call) => {
  const { company, body } = call
  const order = assemblies.get(company, body.processId)
  const { processId, inWhId = 0, outWhId = 0 } = order
  refuseWithoutAccess(call, processId)
  // Takes the direction first and returns the mapper for a line, so one function serves both
  // lists.
  const shown = (direction: Direction) => (line: Line): AssemblyLine =>
    ({ ...line, ...shownProduct(company, line.serviceId), processId, direction })
  const [inInventory, outInventory] = [documentOf(company, order, IN), documentOf(company, order, OUT)]
  // The stored order is spread first and then overlaid with names, documents and full lines.
  // Warehouses that a draft lacks are shown as 0.
  const answer: AssemblyOrder = {
    ...order, ...names(company, order), inWhId, outWhId, inInventory, outInventory,
    inInventoryId: inInventory?.id, outInventoryId: outInventory?.id,
    inService: order.inService.map(shown(IN)), outService: order.outService.map(shown(OUT)),
    recordList: spentOnOrder(company, processId).map(shownRecord(company)),
    ...approval.of(call, order),
  }
  return answer
})

post('/api/sys/whManufactureAll/getAssemblerList', (call) => {
  const { company, body } = call
  // The assembler's name is added before the search, since the keyword is matched against it as
  // well as the number and the summary.
  const rows = assemblies.of(company)
    .filter((one) =>
      matches(body.status, one.status) && matches(body.inWhId, one.inWhId) && matches(body.projectId, one.projectId) &&
      matches(body.outWhId, one.outWhId) && matches(body.outProjectId, one.outProjectId) &&
      matches(body.assemblerId, one.assemblerId) && between(one.createTime, body.createBeginTime, body.createEndTime) &&
      maySee(call, one.processId))
    .map((one) => ({ ...one, realName: nameOf(one.assemblerId) }))
  const found = search(rows, body.keyword, 'processNo', 'realName', 'processSummary')
  return {
    dataList: page(newestFirst(found, 'createTime'), body, (one): AssemblyRow => {
      const { processId, processSummary, processNo, createTime, realName, status, createUser } = one
      return {
        processId, processSummary, processNo, createTime, realName, status, createUser,
        wfvtId: approval.turn(call, one).wfvtId, ...approval.nextApprover(call, one),
      }
    }),
  }
})

post('/api/sys/whManufactureAll/cancelAssembler', 'wh:assembler:cancel', (call) => {
  const { company, body } = call
  const order = assemblies.get(company, body.processId)
  // An order that was not submitted, or was rejected, can be cancelled only by its creator. An
  // approved one needs just the right named above, and one that waits for approval is refused.
  const unsent = isOneOf(order.status, ASSEMBLY_DRAFT, ASSEMBLY_REJECTED)
  if (unsent) approval.own(call, order)
  else if (!approved(order)) refuse('当前状态的组装拆卸单不能取消')
  // Checked before anything is changed, so a refusal leaves the stock documents and the order's
  // status as they were.
  refuseClosedGoods(company, stockDocumentsOf(company, order.processId))
  cancelStockDocumentsOf(call, order.processId)
  order.status = ASSEMBLY_CANCELLED
  approval.note(call, order, '取消')
  return reply('取消成功！')
})
