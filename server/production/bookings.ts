/*
 * Records the work done on the steps of production orders and turns it into wages.
 * `getWaitWorkOrder` offers the steps with an open quantity, and `addWorkOrder` saves a booking as
 * a draft or submits it for approval. The wage is computed on saving, but enters the books only
 * when the approval calls `bookWage`; cancelling an approved booking takes it out again. In a
 * booking, `orderId` is its own id, while `processId` is the production order and `pmanId` the
 * step.
 */
import Decimal from 'decimal.js'
import {
  BOOKED, BOOKING_CANCELLED, BOOKING_DRAFT, BOOKING_REFUSED, BOOKING_WAITING, BY_TIME, ENDED, hoursBetween, IN_HOUSE,
  inProduction, NOT_BEGUN, OUTSOURCED, UNDER_WAY, wageFor, type ProcedureKind,
} from '../../src/production/records'
import { isOneOf } from '../../src/shell/status'
import { colleague } from '../account'
import {
  approvable, attachments, between, book, employee, employees, matches, nameOf, newestFirst, nextNumber, now, page,
  post, refuse, refuseWithoutAccess, reply, search, textOf, timeOf, unbook, type Body, type Call, type Company, type Who,
} from '../core'
import { departments } from '../core/people'
import { partners, partyName, products } from '../masterdata'
import { projects } from '../projects'
import { refuseUnlessRunning } from './costs'
import { shownStep, stepAt, stepStatus } from './orders'
import { bookings, doneOf, orders, type Booking, type Order, type OrderStep } from './records'

const MAY_ADD = 'wh:workOrder:add'
const MAY_SEE = 'wh:workOrder:view'

/** Books the wage as part of the value of goods in production. */
function bookWage(company: Company, { orderId: documentId, processId, salary, createTime: date }: Booking) {
  // The booking's own id becomes the `documentId`, and cancelling passes the same id to `unbook`.
  // With another id here, the wage would stay in the books.
  const projectId = orders.find(company, processId)?.projectId
  book(company, { kind: 'productionIn', amount: salary, projectId, documentId, date })
}

export const approval = approvable('jobBooking', bookings, {
  number: 'proceNo', title: 'proceName', amount: 'salary', creator: 'reporterId', created: 'createTime',
  status: { waiting: BOOKING_WAITING, approved: BOOKED, rejected: BOOKING_REFUSED },
  approved: (booking, { company }) => bookWage(company, booking),
  readers: () => [MAY_SEE],
})

/** The quantity of a step that is still to be booked. Bookings in approval are deducted. */
const open = (company: Company, { plannedQuantity }: Order, { pmanId }: OrderStep) => {
  // With 100 planned, an `inQuantity` of 20 and an `endQuantity` of 50, 30 remain open. If more
  // than planned has been booked, the result is 0 and not negative.
  const { inQuantity, endQuantity } = doneOf(company, pmanId)
  return Math.max(new Decimal(plannedQuantity).minus(inQuantity).minus(endQuantity).toNumber(), 0)
}

function asPending(company: Company, order: Order) {
  const { processId, processNo } = order
  return (step: OrderStep) => ({
    ...shownStep(company, order)(step), processId, processNo, workQuantity: open(company, order, step),
  })
}

post('/api/work/getWaitWorkOrder', ({ company, body }) => {
  const running = orders.of(company).filter((order) =>
    inProduction(order.status) && matches(body.processId, order.processId) && matches(body.serviceId, order.serviceId) &&
    matches(body.projectId, order.projectId))
  // Orders are sorted before they are split into steps, so the steps of an order stay together and
  // keep their sequence.
  const lines = newestFirst(running, 'processTime').flatMap((order) => order.procedureList
    .filter((step) => step.status !== ENDED && matches(body.proceId, step.proceId) &&
      (!body.principal || step.responseIdList.includes(Number(body.principal))))
    .map(asPending(company, order))
    .map((line) => ({
      ...line, processSummary: order.processSummary, serviceName: products.find(company, order.serviceId)?.serviceName ?? '',
    })))
  const wanted = search(lines, body.keyword, 'serviceName', 'proceName', 'processSummary', 'principalName')
  // Steps with nothing left to book drop out before paging, so that the pages and the total only
  // cover steps that can still be booked.
  return page(wanted.filter(({ workQuantity }) => workQuantity > 0), body)
})

post('/api/work/selectByWaitWorkOrder', ({ company, body }) => {
  const { order, step } = stepAt(company, body.pmanId)
  return { ...asPending(company, order)(step), ccList: [], verifiers: [] }
})

/** Employees and partners who can do a step. Those responsible for it come first. */
post('/api/work/getRelatedanduser', ({ company, body }) => {
  // Without a step the defaults apply: the empty `responseIdList` puts nobody first, and both
  // lists keep their order.
  const { principalType = IN_HOUSE, responseIdList = [] } = Number(body.pmanId) ? stepAt(company, body.pmanId).step : {}
  const ownFirst = <Row>(rows: Row[], type: ProcedureKind, idOf: (row: Row) => number) => {
    // The ids in `responseIdList` belong to employees or to partners, depending on
    // `principalType`. Comparing the id alone could put a partner first who merely shares a number
    // with a responsible employee.
    const isOwn = (row: Row) => principalType === type && responseIdList.includes(idOf(row))
    return [...rows.filter(isOwn), ...rows.filter((row) => !isOwn(row))]
  }
  return {
    user: page(ownFirst(search(employees(company), body.keyword, 'realName'), IN_HOUSE, ({ id }) => id), body, colleague),
    gs: page(ownFirst(search(partners.of(company), body.keyword, 'relatedName'), OUTSOURCED, ({ relatedId }) => relatedId), body,
      ({ relatedId, relatedName, phone }) => ({ relatedId, relatedName, phone })),
  }
})

/**
 * Accepts a single id only: "12" gives 12, while "12,15" or an empty value gives 0. A draft can be
 * stored with 0, and the person is only looked up on submission.
 */
const onlyOne = (principal: unknown) => (/^\d+$/.test(textOf(principal)) ? Number(principal) : 0)

function save({ company, user }: Who, body: Body, former?: Booking) {
  // A change stays with the step of the former booking, whatever `pmanId` the body holds.
  const { order, step } = stepAt(company, former?.pmanId ?? body.pmanId)
  if (!inProduction(order.status)) refuse('加工单不在生产中，不能报工')
  if (step.status === ENDED) refuse('工序已结束，不能报工')
  const quantity = Number(body.quantity)
  if (!(Number.isInteger(quantity) && quantity > 0)) refuse('请填写完成数量')
  const [startTime, endTime] = [timeOf(body.startTime), timeOf(body.endTime)]
  // A booking keeps the price and billing type it was created with. If the step gets a new price
  // later, editing the booking still computes the wage at the old one.
  const { price, billingType } = former ?? step
  if (billingType === BY_TIME && !(startTime && endTime)) refuse('请选择起止时间')
  // Applies to each billing type as soon as both times are given. Equal times are refused too.
  if (startTime && endTime && startTime >= endTime) refuse('请选择正确的起止时间')
  // Work paid by time takes its hours from the two times and ignores a typed value. Otherwise the
  // typed hours count, and a missing or unreadable entry becomes 0.
  const userTime = billingType === BY_TIME ? hoursBetween(startTime, endTime) : Number(body.userTime) || 0
  // Checks computed and typed hours alike: 7.5 passes, while 7.25 and -1 are refused.
  if (!/^\d+(\.\d)?$/.test(String(userTime))) refuse('用时应为整数或1位小数')
  const fields = {
    principalId: onlyOne(body.principal), quantity, startTime, endTime, userTime,
    salary: wageFor({ billingType, price }, quantity, userTime), remark: textOf(body.remark),
    fjList: attachments(company, body.fjList, former?.fjList),
  }
  // Creator, number, step and status stay as they were; the caller sets the status afterwards.
  if (former) return Object.assign(former, fields)
  const { pmanId, proceId, proceName, deptId, principalType } = step
  return bookings.add(company, {
    ...fields, processId: order.processId, pmanId, proceId, proceName, deptId, principalType, price, billingType,
    proceNo: nextNumber(company, 'BG'), status: BOOKING_DRAFT, reporterId: user.id, createTime: now(),
  })
}

function editable(call: Call) {
  // Two conditions must hold: `approval.own` lets the user at the booking, and its status is draft
  // or refused. Bookings in approval can't be changed, nor can booked or cancelled ones.
  const booking = approval.own(call, bookings.get(call.company, call.body.orderId))
  return isOneOf(booking.status, BOOKING_DRAFT, BOOKING_REFUSED) ? booking : refuse('当前状态的报工单不能修改')
}

post('/api/work/addWorkOrder', MAY_ADD, (call) => {
  const { company, body } = call
  const booking = save(call, body, body.orderId ? editable(call) : undefined)
  if (Number(body.status) === BOOKING_DRAFT) {
    // A refused booking that is saved as a draft would otherwise keep its refused status.
    booking.status = BOOKING_DRAFT
    approval.keep(call, booking, body.workflowInfo)
    return reply('保存成功', booking.orderId)
  }
  // The type of the step decides where the id is looked up, since employees and partners are
  // separate records. Drafts have returned above, so they can be saved without a responsible
  // person.
  const known = booking.principalType === IN_HOUSE ? employee : partners.find
  if (!known(company, booking.principalId)) refuse('请选择负责人')
  approval.submit(call, booking, body.workflowInfo)
  const { step } = stepAt(company, booking.pmanId)
  // The first submitted booking starts the step, without waiting for approval. A step already
  // under way keeps its status.
  if (step.status === NOT_BEGUN) step.status = UNDER_WAY
  return reply('提交成功', booking.orderId)
})

function shown(company: Company) {
  return (booking: Booking) => {
    // The order or the step may not be found. The texts then become empty and the step counts as
    // ended, so the booking can still be shown.
    const order = orders.find(company, booking.processId)
    const step = order?.procedureList.find(({ pmanId }) => pmanId === booking.pmanId)
    return {
      ...booking,
      processNo: order?.processNo ?? '',
      processSummary: order?.processSummary ?? '',
      projectId: order?.projectId,
      projectName: projects.find(company, order?.projectId)?.projectName ?? '',
      serviceId: order?.serviceId,
      proceType: booking.principalType,
      imgUrl: step?.imgUrl ?? '',
      procedureStatus: order && step ? stepStatus(order, step) : ENDED,
      deptName: departments.find(company, booking.deptId)?.deptName ?? '',
      principalName: partyName(company, booking.principalType, booking.principalId),
      principal: booking.principalId,
      reporter: nameOf(booking.reporterId),
      createUser: booking.reporterId,
    }
  }
}

post('/api/work/getWorkOrderInfo', (call) => {
  const booking = bookings.get(call.company, call.body.orderId)
  refuseWithoutAccess(call, booking.orderId)
  return { ...shown(call.company)(booking), billType: booking.billingType, ...approval.of(call, booking) }
})

/** Filter for the bookings behind a wage total: approved ones of one group within the time range. */
const ofGroup = (body: Body) => (row: ReturnType<ReturnType<typeof shown>>) =>
  row.status === BOOKED && between(row.createTime, body.startTime, body.endTime) &&
  matches(body.deptId, row.deptId ?? 0) && matches(body.projectId, row.projectId ?? 0) && matches(body.serviceId, row.serviceId)

/**
 * `workStartTime` and `workEndTime` limit when the booking was created, `startTime` and `endTime`
 * when the work was done. A booking without work times drops out as soon as one of the latter is
 * set.
 */
const inList = (body: Body) => (row: ReturnType<ReturnType<typeof shown>>) =>
  matches(body.status, row.status) && matches(body.deptId, row.deptId) && matches(body.procedureStatus, row.procedureStatus) &&
  matches(body.reporter, row.reporterId) && between(row.createTime, body.workStartTime, body.workEndTime) &&
  between(row.quantity, body.startQuantity, body.endQuantity) && between(row.userTime, body.startUserTime, body.endUserTime) &&
  (!body.startTime || (!!row.startTime && row.startTime >= body.startTime)) &&
  (!body.endTime || (!!row.endTime && row.endTime <= body.endTime))

post('/api/work/getWorkOrderList', MAY_SEE, (call) => {
  const { company, body } = call
  // With `tableDetail` the list explains a wage total, so `ofGroup` admits approved bookings only
  // and treats a missing department or project as 0. `inList` applies the ordinary filters
  // instead.
  const rows = bookings.of(company).map(shown(company)).filter((row) =>
    matches(body.processId, row.processId) && matches(body.proceId, row.proceId) &&
    matches(body.principalType, row.principalType) && matches(body.principal, row.principal) &&
    (body.tableDetail ? ofGroup(body) : inList(body))(row))
  return page(newestFirst(search(rows, body.keyword, 'proceNo', 'proceName', 'processSummary'), 'createTime'), body, (row) => {
    // The approval calls work on the stored booking, not on the enriched copy in `row`. It must
    // exist, as the rows were built from the same records.
    const booking = bookings.find(company, row.orderId)!
    return { ...row, wfvtId: approval.turn(call, booking).wfvtId, ...approval.nextApprover(call, booking) }
  })
})

post('/api/work/cancel', 'wh:workOrder:cancel', (call) => {
  const { company, body } = call
  const booking = bookings.get(company, body.orderId)
  // Only an approved booking has its wage in the books, so only there is something to take out.
  if (booking.status !== BOOKED) refuse('只能取消已审批的报工单')
  refuseUnlessRunning(company, booking.processId)
  if (stepAt(company, booking.pmanId).step.status === ENDED) refuse('工序已结束，不能取消报工')
  // `costsOf` counts the hours of bookings with status `BOOKED`, so this change also removes the
  // hours from the overhead.
  booking.status = BOOKING_CANCELLED
  unbook(company, booking.orderId)
  approval.note(call, booking, '取消')
  return reply('取消成功')
})
