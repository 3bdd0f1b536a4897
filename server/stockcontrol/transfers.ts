/*
 * Keeps stock transfers, which move goods from one warehouse and project to another, from draft
 * through approval to cancellation. The save, add and modify operations all go through `save`,
 * which checks the request and writes a draft. Add and modify then reserve the goods and hand the
 * transfer to the approval. The goods are moved in the `approved` callback, and cancelling
 * reverses that movement. Rows store ids, and `named` looks up the names for the detail and the
 * list.
 */
import Decimal from 'decimal.js'
import { OUT } from '../../src/kits/goods/records'
import { isOneOf } from '../../src/shell/status'
import {
  TRANSFER_CANCELLED, TRANSFER_DRAFT, TRANSFER_REJECTED, TRANSFER_WAITING, TRANSFERRED, type StockTransfer, type TransferLine,
  type TransferRow,
} from '../../src/stockcontrol/records'
import {
  approvable, attachments, between, cents, employee, matches, nameOf, newestFirst, newId, now, ownNumber, page, post, refuse,
  refuseWithoutAccess, reply, sameId, search, sum, table, textOf, timeOf, type Body, type Call, type Company,
} from '../core'
import { maySee } from '../core/approval/readers'
import { refuseClosed } from '../funds'
import {
  attributeRows, attributesOf, averagePrice, moveGoods, onHand, quantityOf, reserveGoods, reverseGoods, storeAttributes, TRANSFER,
  type Move,
} from '../goods'
import { products, shownProduct, warehouses } from '../masterdata'
import { projects } from '../projects'

type Line = Pick<TransferLine, 'serviceId' | 'transferQuantity' | 'transferPrice' | 'transferAmount'> & { id: number }
type Named = 'inWhName' | 'outWhName' | 'inProjectName' | 'outProjectName' | 'transfer' | 'createUserName'
/**
 * Names and approval fields are left out of storage, since `named` and `approval.of` supply them
 * when a transfer is read.
 */
type Row = Omit<StockTransfer, Named | 'transferDetail' | 'verifierUser' | 'verifiers' | 'ccList'> & {
  transferDetail: Line[]
}

export const transfers = table<Row, 'transferId'>('transferId')

/**
 * Used both to reserve and to move, so that the approval books the same moves that were reserved.
 * The quantity is negative because a move is seen from the source: 5 pieces from warehouse 1 to
 * warehouse 2 give -5 with `whId` 1 and `to.whId` 2.
 */
const movesOf = (company: Company, transfer: Row) => transfer.transferDetail.map(({ id, serviceId, transferQuantity }): Move => ({
  serviceId, lineId: id, whId: transfer.transferOutWh, projectId: transfer.outProjectId, quantity: -transferQuantity,
  attributeList: attributeRows(company, id),
  to: { whId: transfer.transferInWh, projectId: transfer.inProjectId },
}))

export const approval = approvable('stockTransfer', transfers, {
  number: 'transferNo', title: 'transferNo', creator: 'createUser', created: 'transferDate',
  status: { waiting: TRANSFER_WAITING, approved: TRANSFERRED, rejected: TRANSFER_REJECTED },
  readers: () => ['wh:move:view'],
  approved(transfer, { company }) {
    const { transferId: documentId, transferNo: documentNo, transferUser: operatorId, transferDate: time } = transfer
    // Submitting has checked this too, but the period may have been closed while the transfer was
    // waiting.
    refuseClosed(company, time)
    moveGoods(company, { documentId, documentNo, direction: OUT, type: TRANSFER, operatorId, time }, movesOf(company, transfer))
  },
})

/**
 * Turns the rows of a request into the complete new list of lines. Rows marked `delete` are
 * dropped, and so is a former line that the request leaves out, because `save` replaces the whole
 * list.
 */
function linesOf(company: Company, rows: Body[], former: Line[] = []) {
  return rows.filter((row) => !row.delete).map((row): Line => {
    const { serviceId, serviceName } = products.find(company, row.serviceId) ?? refuse('请选择产品服务！')
    // A line keeps its id across edits, because its attributes are stored under that id and are
    // left alone when the row brings no `attributeList`. An id that the former transfer does not
    // contain is replaced by a new one.
    const known = former.find(({ id }) => sameId(id, row.id))
    const id = known?.id ?? newId()
    // Missing or non-numeric input becomes 0, which the next check refuses along with negative
    // quantities.
    const transferQuantity = Number(row.transferQuantity) || 0
    if (transferQuantity <= 0) refuse(`请填写${serviceName}的调出量！`)
    if (row.attributeList) storeAttributes(company, { serviceId, detailId: id }, row.attributeList)
    // Only shown to users. The goods keep their stock value.
    const transferPrice = Number(row.price) || averagePrice(company, serviceId)
    // Decimal avoids binary rounding errors in the product: 1.1 times 3 gives 3.3, not
    // 3.3000000000000003.
    const transferAmount = cents(new Decimal(transferPrice).times(transferQuantity))
    return { id, serviceId, transferQuantity, transferPrice, transferAmount }
  })
}

/** The stored transfer that is being edited, or undefined for a new one. Only its creator may change it. */
function editable(call: Call) {
  const { company, body } = call
  if (!body.transferId) return undefined
  const former = approval.own(call, transfers.get(company, body.transferId))
  // A waiting transfer leaves its approval before it changes, and `save` then sets it back to
  // draft.
  if (former.status === TRANSFER_WAITING) approval.withdraw(call, former)
  else if (!isOneOf(former.status, TRANSFER_DRAFT, TRANSFER_REJECTED)) refuse('当前状态的调拨单不能修改')
  return former
}

function save(call: Call) {
  const { company, user, body } = call
  const former = editable(call)
  const [to, from] = [body.transferInWh, body.transferOutWh].map((id) =>
    warehouses.find(company, id)?.id ?? refuse('请选择调入调出仓！'))
  // Projects are optional: an id that is not found becomes undefined, whereas a missing warehouse
  // is refused.
  const [inProjectId, outProjectId] = [body.inProjectId, body.outProjectId].map((id) => projects.find(company, id)?.projectId)
  const transferNo = ownNumber(company, transfers, 'transferNo', { typed: body.transferNo, former, prefix: 'WDB' })
  const transferDetail = linesOf(company, body.transferDetails ?? [], former?.transferDetail)
  // Also reached when every row was marked `delete`.
  if (!transferDetail.length) refuse('出入库明细不能为空！')
  const fields = {
    transferNo, transferDetail, transferInWh: to, transferOutWh: from, inProjectId, outProjectId, status: TRANSFER_DRAFT,
    transferDate: timeOf(body.transferDate) || now(),
    transferUser: employee(company, body.transferUser)?.id ?? user.id,
    transferAmount: sum(transferDetail, ({ transferAmount }) => transferAmount),
    remarks: textOf(body.remarks),
    attachments: attachments(company, body.attachments, former?.attachments),
  }
  // Editing keeps the id and the creator, since `fields` contains neither.
  return former ? Object.assign(former, fields) : transfers.add(company, { ...fields, createUser: user.id })
}

/**
 * Needed to save and to submit; it also lets users cancel transfers that someone else created.
 */
const MAY_MOVE = 'wh:move:add'

post('/api/wareHouse/whInventoryTransfer/save', MAY_MOVE, (call) => {
  const transfer = save(call)
  // No goods are reserved for a draft, so it may ask for more than is in stock.
  approval.keep(call, transfer, call.body.workflowInfo)
  return reply('保存成功！', transfer.transferId)
})

function submit(call: Call) {
  const { company, body } = call
  const transfer = save(call)
  const { transferId: documentId, transferDate, transferDetail } = transfer
  // Moving between two projects within one warehouse is a real transfer, so only a match of both
  // is refused. Two missing projects count as equal.
  const samePlace = transfer.transferInWh === transfer.transferOutWh && transfer.inProjectId === transfer.outProjectId
  if (samePlace) refuse('调入和调出的仓库、项目不能都相同')
  refuseClosed(company, transferDate)
  for (const { id, serviceId, transferQuantity } of transferDetail) {
    const { serviceName, openAttri } = products.get(company, serviceId)
    // For products with attributes, the quantities chosen per attribute must add up to the line: 8
    // chosen for a line of 10 is refused.
    if (openAttri && quantityOf(attributesOf(company, id)) !== transferQuantity) refuse(`请选择${serviceName}的属性`)
  }
  // Reserving comes before the approval starts, so a transfer whose goods cannot be reserved is
  // not submitted.
  reserveGoods(company, { documentId }, movesOf(company, transfer))
  approval.submit(call, transfer, body.workflowInfo)
  return reply('提交成功！', documentId)
}

// Both paths share one handler, because `transferId` in the body decides between a new transfer
// and an edit.
post('/api/wareHouse/whInventoryTransfer/add', MAY_MOVE, submit)
post('/api/wareHouse/whInventoryTransfer/modify', MAY_MOVE, submit)

function named(call: Call, transfer: Row) {
  const { company } = call
  const wh = (id: number) => warehouses.find(company, id)?.name ?? ''
  const project = (id?: number) => projects.find(company, id)?.projectName ?? ''
  return {
    ...transfer,
    inWhName: wh(transfer.transferInWh), outWhName: wh(transfer.transferOutWh),
    inProjectName: project(transfer.inProjectId), outProjectName: project(transfer.outProjectId),
    transfer: nameOf(transfer.transferUser), createUserName: nameOf(transfer.createUser),
  }
}

post('/api/wareHouse/whInventoryTransfer/detail', (call) => {
  const { company, body } = call
  const transfer = transfers.get(company, body.transferId)
  refuseWithoutAccess(call, transfer.transferId)
  const answer: StockTransfer = {
    ...named(call, transfer),
    transferDetail: transfer.transferDetail.map((line) =>
      ({ ...line, ...shownProduct(company, line.serviceId), transferId: transfer.transferId })),
    ...approval.of(call, transfer),
  }
  return answer
})

post('/api/wareHouse/whInventoryTransfer/list', (call) => {
  const { company, body } = call
  // A transfer without a project is compared as -2, so that the filter can ask for exactly those.
  const project = (wanted: unknown, id?: number) => matches(wanted, id ?? -2)
  const rows = transfers.of(company)
    .filter((one) =>
      matches(body.status, one.status) && matches(body.transferInWh, one.transferInWh) && maySee(call, one.transferId) &&
      matches(body.transferOutWh, one.transferOutWh) && project(body.inProjectId, one.inProjectId) &&
      project(body.outProjectId, one.outProjectId) && between(one.transferDate, body.beginTime, body.endTime))
    .map((one) => named(call, one))
  // The names must be in the rows before this search, since the keyword is also compared with
  // `transfer`, the name of the user who moves the goods.
  return page(newestFirst(search(rows, body.keyword, 'transferNo', 'transfer'), 'transferDate'), body, (one): TransferRow => {
    const { transferId, transferNo, transferDate, inWhName, outWhName, transfer, transferAmount, status, createUser } = one
    return {
      transferId, transferNo, transferDate, inWhName, outWhName, transfer, transferAmount, status, createUser,
      ...approval.nextApprover(call, one),
    }
  })
})

post('/api/wareHouse/whInventoryTransfer/cancel', (call) => {
  const { company, user, body, can } = call
  const transfer = transfers.get(company, body.transferId)
  if (transfer.createUser !== user.id && !can(MAY_MOVE)) refuse('您无此权限')
  // Other states have no booked movement to reverse. All checks stand before `reverseGoods`, so a
  // refused request leaves the stock as it was.
  if (transfer.status !== TRANSFERRED) refuse('只能取消已确认的调拨单')
  refuseClosed(company, transfer.transferDate)
  reverseGoods(company, transfer.transferId)
  transfer.status = TRANSFER_CANCELLED
  approval.note(call, transfer, '取消')
  return reply('取消成功！')
})

post('/api/wareHouse/whInventoryTransfer/delete', (call) => {
  const { company, body } = call
  const transfer = approval.own(call, transfers.get(company, body.transferId))
  // A waiting transfer must first become a draft again by saving it, and a completed one can only
  // be cancelled.
  if (!isOneOf(transfer.status, TRANSFER_DRAFT, TRANSFER_REJECTED)) refuse('当前状态的调拨单不能删除')
  transfers.remove(company, transfer)
})

/** The stock on hand at the destination and at the source of a transfer. */
post('/api/wareHouse/whInventoryTransferDetail/getInOutStock', ({ company, body }) => ({
  list: (body.serviceIdList ?? []).map((id: unknown) => {
    // The answer has one entry per requested id, in the same order, with 0 for a side whose
    // warehouse is not chosen yet.
    const serviceId = Number(id)
    return {
      serviceId,
      inStock: body.inWh ? onHand(company, { serviceId, whId: body.inWh, projectId: body.inProject }) : 0,
      outStock: body.outWh ? onHand(company, { serviceId, whId: body.outWh, projectId: body.outProject }) : 0,
    }
  }),
}))
