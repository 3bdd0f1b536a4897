import { IN, OUT, PRODUCT, type Direction } from '../../src/kits/goods/records'
import {
  BOOKING_WAITING, CANCELLED, FINISH, FINISHED, FINISHING, inProduction, REWORK, REWORKED, REWORKING, SENT_BACK,
} from '../../src/production/records'
import { isOneOf } from '../../src/shell/status'
import { CONFIRMED, REJECTED, TO_CONFIRM, WAITING } from '../../src/stock/records'
import { book, booked, cents, employee, post, refuse, reply, timeOf, unbook, type Call, type Company } from '../core'
import {
  attributeRows, cancelStockDocuments, cancelStockDocumentsOf, materialDocumentsOf, onStockDocument, registerLineLookup,
  stockDocumentsOf, storeStockDocument, submitStockDocument, type NewDocument,
} from '../goods'
import { products, warehouses } from '../masterdata'
import { costsOf } from './costs'
import { bookings, orders, type Order } from './records'

/** An order can only be finished once all its costs are known, so no material document or job booking may be pending. */
function refuseFinish(company: Company, { processId, status }: Order) {
  if (!inProduction(status)) refuse('加工单不在生产中，不能完工')
  const moving = materialDocumentsOf(company, processId).find((one) => isOneOf(one.status, WAITING, TO_CONFIRM))
  if (moving) refuse(`单据${moving.inventoryNo}尚未确认，确认后才能完工`)
  const waiting = bookings.of(company).find((one) => one.processId === processId && one.status === BOOKING_WAITING)
  if (waiting) refuse(`报工单${waiting.proceNo}还在审批中，审批后才能完工`)
}

function refuseRework(_company: Company, { status }: Order) {
  if (status !== FINISHED) refuse('加工单还未完工，不能返工')
}

/** An operation that moves the goods of an order, with the status of the order at each stage. */
interface Operation {
  /** The goods wait for the warehouse keeper. */
  begun: number
  /** The keeper has confirmed the goods. */
  done: number
  /** The keeper has rejected the goods. */
  refused: number
  refuse: (company: Company, order: Order) => void
}

/** Finishing an order creates a stock-in of its goods, reworking it a stock-out. */
const operations: Record<Direction, Operation> = {
  [IN]: { begun: FINISHING, done: FINISHED, refused: SENT_BACK, refuse: refuseFinish },
  [OUT]: { begun: REWORKING, done: REWORKED, refused: FINISHED, refuse: refuseRework },
}

function requestedOperation({ company, body }: Call) {
  const directions: Record<number, Direction> = { [FINISH]: IN, [REWORK]: OUT }
  const direction = directions[Number(body.operatingType)] ?? refuse('没有这种操作')
  const order = orders.get(company, body.processId)
  operations[direction].refuse(company, order)
  return { order, direction }
}

/** The stock-in of finished goods at the costs of the order. */
function finishedGoods({ company, body }: Call, order: Order): Pick<NewDocument, 'whId' | 'lines'> {
  const { serviceId, plannedQuantity } = order
  const { serviceName, openAttri } = products.get(company, serviceId)
  const quantity = Number(body.actualQuantity)
  if (!(quantity > 0)) refuse('请填写完工数量！')
  if (quantity > plannedQuantity) refuse(`${serviceName}的完工数量超出计划数量`)
  const attributeList = openAttri ? (body.attributeList ?? []) : undefined
  if (openAttri && !attributeList.length) refuse(`请选择${serviceName}的属性`)
  return {
    whId: warehouses.find(company, body.whId)?.id ?? refuse('请选择入库仓库'),
    lines: [{ serviceId, quantity, price: costsOf(company, order, quantity).total / quantity, attributeList }],
  }
}

/** The stock documents for the finished goods of an order, latest first. */
const documentsOf = (company: Company, processId: unknown) => stockDocumentsOf(company, Number(processId)).reverse()

/** The latest confirmed stock-in of finished goods. */
const lastStockIn = (company: Company, processId: unknown) =>
  documentsOf(company, processId).find(({ direction, status }) => direction === IN && status === CONFIRMED)

registerLineLookup((company, id) => lastStockIn(company, id)?.inventoryDetails[0].id)

/** The stock-out for a rework. Uses the warehouse and price of the stock-in, so that the order only bears its own costs. */
function goodsToRework({ company }: Call, { processId, serviceId, actualQuantity }: Order): Pick<NewDocument, 'whId' | 'lines'> {
  const { whId, inventoryDetails: [line] } = lastStockIn(company, processId) ?? refuse('没有该加工单的完工入库单')
  const attributeList = attributeRows(company, line.id)
  return { whId, lines: [{ serviceId, quantity: actualQuantity, price: line.price, attributeList }] }
}

post('/api/sys/whManufactureAll/getProcessingParam', 'wh:product:work', (call) => void requestedOperation(call))

post('/api/sys/whManufactureAll/operating', 'wh:product:work', (call) => {
  const { company, body } = call
  const { order, direction } = requestedOperation(call)
  const { processId, projectId } = order
  const document = storeStockDocument(call, {
    ...(direction === IN ? finishedGoods : goodsToRework)(call, order),
    direction, type: PRODUCT, processId, referId: processId, projectId,
    createTime: timeOf(body.completeTime ?? body.createWhTime),
    operatorId: employee(company, body.operatorId)?.id,
  })
  order.status = operations[direction].begun
  submitStockDocument(call, document, body.workflowInfo)
  return reply('提交成功！')
})

/** Books the overhead of an order when its goods leave production. All other costs are booked when they occur. */
function bookOverhead(company: Company, order: Order, date: string) {
  const { processId: documentId, projectId } = order
  const { total, materials, work } = costsOf(company, order)
  const amount = cents(total - materials - work - booked(company, 'productionIn', {}, { documentId }))
  if (amount) book(company, { kind: 'productionIn', amount, documentId, projectId, date })
}

/** Cancels a finished order: reverses the movements of its goods and material, and its other costs in the ledger. */
export function takeBack(call: Call, order: Order) {
  const { company } = call
  const { processId } = order
  cancelStockDocumentsOf(call, processId)
  // Set a production status temporarily, since material can only be moved during production.
  order.status = SENT_BACK
  cancelStockDocuments(call, materialDocumentsOf(company, processId))
  order.status = CANCELLED
  const works = bookings.of(company).filter((one) => one.processId === processId).map(({ orderId }) => orderId)
  for (const id of [processId, ...works]) unbook(company, id)
}

onStockDocument(({ company }, document) => {
  const { direction, status, referId, createTime, inventoryDetails: [line] } = document
  if (!orders.find(company, referId)) return
  const order = orders.get(company, referId)
  const operation = operations[direction]
  if (status === CONFIRMED) {
    Object.assign(order, direction === IN
      ? { status: operation.done, actualQuantity: line.quantity, completeTime: createTime }
      : { status: operation.done, actualQuantity: 0 })
    if (direction === IN) bookOverhead(company, order, createTime)
  } else if (status === REJECTED) order.status = operation.refused
  else {
    // Submitted again after a rejection. Since then, a newer document may have moved the goods, and costs may have been added.
    if (documentsOf(company, order.processId)[0]?.id !== document.id) refuse('该加工单已另行完工或返工，此单据不能再提交')
    operation.refuse(company, order)
    order.status = operation.begun
    if (direction === OUT) return
    const { total: amount } = costsOf(company, order, line.quantity)
    Object.assign(line, { amount, price: amount / line.quantity })
    document.amount = amount
  }
})
