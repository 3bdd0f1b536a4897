/*
 * Serves the processing orders of a company: editing and approving them, moving their steps along,
 * listing, cancelling and counting them. An edit runs through `write`, which stores the content
 * with `save` and then hands the order to `approval`; once approved, `startNextSteps` puts the due
 * steps under way. An order already in production keeps a copy of its approved content in
 * `inForce` while a change waits, and a rejection puts that copy back. Step statuses live inside
 * the order, and the code changes these stored objects in place. The reading routes build their
 * rows with `shown` and `shownStep`.
 */
import {
  BOOKING_CANCELLED, CANCELLED, CUSTOMER_MATERIAL, DRAFT, ENDED, FINISHED, inProduction, isOpen, NOT_BEGUN, OUTSIDE_WORK,
  OWN_WORK, PARALLEL, PRODUCING, REFUSED, REWORKING, SENT_BACK, SERIAL, UNDER_WAY, WAITING,
} from '../../src/production/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, attachments, between, matches, nameOf, newestFirst, newId, now, ownNumber, page, post, refuse, refuseWithoutAccess,
  reply, search, textOf, timeOf, type Body, type Call, type Company, type Right, type Who,
} from '../core'
import { products, shownProduct } from '../masterdata'
import { projects } from '../projects'
import { shownRecord, spentOnOrder } from '../spending'
import { costsShown } from './costs'
import { takeBack } from './finishing'
import { goodsOf } from './materials'
import { bookings, doneOf, orders, type Order, type OrderContent, type OrderStep } from './records'
import { eitherOf, named, stepsOf } from './steps'

const MAY_ADD = 'wh:product:add'
/** Includes permissions for job bookings, stock documents and sales contracts, since these refer to orders. */
const READERS = ['wh:product:view', 'wh:workOrder:view', 'wh:in:view', 'wh:out:view', 'om:sale:view'] as const

/** Starts the next step, or all open steps if they run in parallel. */
export function startNextSteps({ executeType, procedureList }: Order) {
  const open = procedureList.filter(({ status }) => status !== ENDED)
  // Steps are sorted by sequence, so `open[0]` has the lowest open one. With sequences 1, 2, 2, 3
  // and the first step ended, both steps with 2 start. If nothing is open, the callback never runs
  // and `open[0]` is not read.
  const next = open.filter(({ sequence }) => executeType !== SERIAL || sequence === open[0].sequence)
  for (const step of next) step.status = UNDER_WAY
}

/**
 * Picks only the edited fields, so putting the copy back leaves the number of finished goods, the
 * completion time and the creator alone. Steps are cloned deeply because their status is changed
 * in place elsewhere.
 */
function contentOf(order: OrderContent): OrderContent {
  const {
    processNo, processingType, processSummary, projectId, serviceId, plannedQuantity, remarks, attachments: files,
    executeType, procedureList,
  } = order
  return {
    processNo, processingType, processSummary, projectId, serviceId, plannedQuantity, remarks, executeType,
    attachments: [...files], procedureList: structuredClone(procedureList),
  }
}

export const approval = approvable('processing', orders, {
  number: 'processNo', title: 'processSummary', creator: 'createUser', size: 'plannedQuantity',
  status: { waiting: WAITING, approved: PRODUCING, rejected: REFUSED },
  approved(order) {
    delete order.inForce
    // Steps kept by a change retain their status, but added ones have not begun. Starting again
    // here covers both a first approval and an approved change.
    startNextSteps(order)
  },
  // Restore the approved content after a rejected change, and continue the production.
  rejected(order) {
    // Without a copy this was not a change of a running order, so there is no earlier content to
    // return to.
    if (!order.inForce) return
    Object.assign(order, order.inForce, { status: SENT_BACK })
    delete order.inForce
  },
  readers: () => READERS,
})

/** Converts rows to the steps of an order. Steps with job bookings cannot be deleted or get another procedure. */
function orderSteps(company: Company, rows: Body[], former: OrderStep[] = []): OrderStep[] {
  const steps = stepsOf(company, rows, ({ pmanId, startTime, endTime }) => {
    // Only ids that the order already has are accepted. A row with an unknown or missing `pmanId`
    // gets a new id and starts as not begun, whatever status the client sent.
    const known = former.find((step) => step.pmanId === Number(pmanId))
    const times = { startTime: timeOf(startTime), endTime: timeOf(endTime) }
    return { ...times, pmanId: known?.pmanId ?? newId(), status: known?.status ?? NOT_BEGUN }
  })
  for (const { pmanId, proceId, proceName } of former) {
    // Comparing `proceId` as well means that a step which keeps its id but switches to another
    // procedure counts as removed.
    const kept = steps.some((step) => step.pmanId === pmanId && step.proceId === proceId)
    if (!kept && isBooked(company, pmanId)) refuse(`工序“${proceName}”已关联报工单，不可删除`)
  }
  return steps
}

/**
 * A booking in any status except cancelled ties up the step. A missing id becomes NaN, which
 * equals nothing, so a step that was never stored counts as free.
 */
const isBooked = (company: Company, pmanId: unknown) =>
  bookings.of(company).some((booking) => booking.pmanId === Number(pmanId) && booking.status !== BOOKING_CANCELLED)

// Lets a client ask before it removes a step. `orderSteps` applies the same test again when the
// order is stored.
post('/api/work/delProcedureCheck', ({ company, body }) => {
  if (isBooked(company, body.pmanId)) refuse('已关联报工单，不可删除工序')
})

/** Stores an order from its editor. Its product, quantity, project and summary are fixed once it is in production. */
export function save({ company, user }: Who, body: Body, former?: Order) {
  // For a fixed order, the submitted values of these fields are ignored rather than refused.
  const fixed = former && !isOpen(former.status) ? former : undefined
  const product = products.find(company, fixed?.serviceId ?? body.serviceId) ?? refuse('请选择产品')
  const plannedQuantity = fixed?.plannedQuantity ?? Number(body.plannedQuantity)
  // Written as a negation so that NaN from a missing or unreadable quantity is refused too.
  if (!(plannedQuantity > 0)) refuse('请填写计划数量')
  const executeType = fixed?.executeType ?? eitherOf(body.executeType, SERIAL, PARALLEL)
  // A missing list counts as an empty one, so it removes all former steps unless one of them is
  // booked.
  const steps: Body[] = body.procedureList ?? []
  // All fields are computed before anything is assigned, so a refusal in any of them leaves the
  // former order untouched.
  const fields: OrderContent = {
    processNo: ownNumber(company, orders, 'processNo', { typed: body.processNo, former, prefix: 'GD', name: '工单号' }),
    processingType: [CUSTOMER_MATERIAL, OUTSIDE_WORK].find((type) => type === Number(body.processingType)) ?? OWN_WORK,
    processSummary: fixed?.processSummary ?? (textOf(body.processSummary).slice(0, 50) || refuse('请填写摘要')),
    projectId: fixed ? fixed.projectId : projects.find(company, body.projectId)?.projectId,
    serviceId: product.serviceId,
    plannedQuantity,
    remarks: textOf(body.remarks),
    attachments: attachments(company, body.attachments, former?.attachments),
    executeType,
    procedureList: orderSteps(company, steps.map((step) => ({ ...step, executeType })), former?.procedureList),
  }
  if (former) return Object.assign(former, fields)
  // `detailId` is set only on creation; later edits do not carry it over from the request.
  return orders.add(company, {
    ...fields, status: DRAFT, processTime: now(), createUser: user.id, actualQuantity: 0, completeTime: '',
    detailId: Number(body.detailId) || undefined,
  })
}

function write(call: Call, former?: Order) {
  const { company, user, body } = call
  // Any status other than draft, even a missing one, submits the order for approval.
  const sends = Number(body.status) !== DRAFT
  const runs = former && inProduction(former.status)
  if (former && !runs && !isOpen(former.status)) refuse('当前状态的加工单不能修改')
  if (runs && !sends) refuse('生产中的加工单不能存为草稿')
  // Must be copied before `save`, which overwrites `former` in place.
  const inForce = runs ? contentOf(former) : undefined
  const order = Object.assign(save(call, body, former), { inForce })
  if (sends) approval.submit(call, order, body.workflowInfo)
  else approval.keep({ company, user }, order, body.workflowInfo)
  return reply('提交成功！', order.processId)
}

post('/api/sys/whManufactureAll/add', MAY_ADD, (call) => write(call))
post('/api/sys/whManufactureAll/modify', MAY_ADD, (call) => write(call, orders.get(call.company, call.body.processId)))

/** Steps of a finished order count as ended. Their stored status is kept, and applies again after a rework. */
export const stepStatus = ({ status }: Order, step: OrderStep) =>
  (isOneOf(status, FINISHED, REWORKING, CANCELLED) ? ENDED : step.status)

/** A step with names and booked quantities, in the format of the app. */
export function shownStep(company: Company, order: Order) {
  return (step: OrderStep) => {
    const done = doneOf(company, step.pmanId)
    // With 30 approved pieces of 100 planned, this gives "30/100". Quantities still in approval
    // are not included.
    const compareName = `${done.endQuantity}/${order.plannedQuantity}`
    // `status` comes last so that it replaces the stored status spread in from the step.
    return { ...named(company)(step), ...done, compareName, status: stepStatus(order, step) }
  }
}

function shown(call: Call, order: Order) {
  const { company } = call
  // The pending copy stays on the server, and the raw steps are left out because callers add steps
  // in the format of `shownStep`.
  const { inForce: _inForce, procedureList: _steps, ...fields } = order
  return {
    ...fields, ...shownProduct(company, order.serviceId), ...costsShown(call, order),
    projectName: projects.find(company, order.projectId)?.projectName ?? '', createUserName: nameOf(order.createUser),
  }
}

post('/api/sys/whManufactureAll/detail', (call) => {
  const { company } = call
  const order = orders.get(company, call.body.processId)
  const { processId, procedureList } = order
  refuseWithoutAccess(call, processId)
  return {
    ...shown(call, order), ...goodsOf(company, processId), ...approval.of(call, order),
    procedureList: procedureList.map(shownStep(company, order)),
    recordList: spentOnOrder(company, processId).map(shownRecord(company)),
  }
})

/**
 * The filter value that selects orders without a project.
 */
const NO_PROJECT = '-1'
const YES = '1'

post('/api/sys/whManufactureAll/list', (call) => {
  const { company, body } = call
  // `onceWork` asks whether an order was ever completed, so a reworked order still matches "1"
  // because it keeps its completion time. An end date for the completion also demands that there
  // is one, since orders never completed hold an empty string.
  const rows = orders.of(company).filter((order) =>
    order.status !== CANCELLED && matches(body.status, order.status) &&
    matches(body.projectId, order.projectId ?? NO_PROJECT) &&
    (!body.onceWork || (body.onceWork === YES) === !!order.completeTime) &&
    between(order.processTime, body.beginTime, body.endTime) &&
    (!body.completeEndTime || !!order.completeTime) &&
    between(order.completeTime, body.completeBeginTime, body.completeEndTime) &&
    between(order.plannedQuantity, body.planBeginQuantity, body.planEndQuantity) &&
    between(order.actualQuantity, body.actualBeginQuantity, body.actualEndQuantity))
  // The search covers product names, which only `shown` adds, so rows are built before searching.
  // The stored order travels along for its steps and its approval.
  const found = search(rows.map((order) => ({ order, ...shown(call, order) })), body.keyword,
    'processSummary', 'serviceName', 'serviceNo', 'processNo')
  return page(newestFirst(found, 'processTime'), body, ({ order, attachments: _files, whCost: _shares, ...row }) => {
    // The first step in sequence that has not ended is the current one. A finished order has none,
    // so `procdureVO` is null.
    const step = order.procedureList.find((one) => stepStatus(order, one) !== ENDED)
    return {
      ...row, ...approval.nextApprover(call, order),
      procdureVO: step ? shownStep(company, order)(step) : null,
    }
  })
})

/** Finds an order and its step by `pmanId`. The caller may change both. */
export function stepAt(company: Company, pmanId: unknown) {
  const isIt = (step: OrderStep) => step.pmanId === Number(pmanId)
  const order = orders.get(company, orders.of(company).find(({ procedureList }) => procedureList.some(isIt))?.processId)
  return { order, step: order.procedureList.find(isIt)! }
}

/**
 * The only two changes allowed by hand, keyed by the requested status: a step under way can end,
 * and an ended one can be reworked. A step that has not begun cannot be ended directly.
 */
const steps: Record<number, { needs: Right; from: number; done: string }> = {
  [ENDED]: { needs: 'wh:product:endWorkOrder', from: UNDER_WAY, done: '已结束' },
  [UNDER_WAY]: { needs: 'wh:product:rework', from: ENDED, done: '已返工' },
}

post('/api/sys/whManufactureAll/updateProStatus', ({ company, body, can }) => {
  const { order, step } = stepAt(company, body.pmanId)
  const { needs, from, done } = steps[Number(body.status)] ?? refuse('没有这种状态')
  if (!can(needs)) refuse('您无此权限')
  if (!inProduction(order.status)) refuse('加工单不在生产中')
  // If two users end the same step, the second request finds it already ended and is refused
  // instead of starting steps again.
  if (step.status !== from) refuse('工序状态已变化，请刷新后再操作')
  step.status = Number(body.status)
  // In a serial order with two steps at sequence 1, ending one of them does not start sequence 2
  // yet. A rework leaves later steps as they are.
  if (step.status === ENDED) startNextSteps(order)
  return reply(done)
})

post('/api/sys/whManufactureAll/cancel', (call) => {
  const order = orders.get(call.company, call.body.processId)
  // A finished order is taken back under a right of its own, and the action is noted. Only open
  // orders get as far as the removal below.
  if (order.status === FINISHED) {
    if (!call.can('wh:product:cancel')) refuse('您无此权限')
    takeBack(call, order)
    approval.note(call, order, '取消')
    return reply('取消成功')
  }
  if (!isOpen(order.status)) refuse('当前状态的加工单不能删除')
  refuseWithoutAccess(call, order.processId)
  orders.remove(call.company, order)
  return reply('删除成功')
})

post('/api/sys/whManufactureAll/total', ({ company, body }) => {
  const count = (test: (order: Order) => boolean) => orders.of(company).filter(test).length
  // Orders without a completion hold an empty time, which must not count for any month.
  const inMonth = (time: string) => !!time && between(time, body.sDate, body.eDate)
  // New and running orders count by creation time, finished ones by completion. An order created
  // in March and finished in April is thus new in March and done in April.
  return {
    newForMonth: count(({ processTime }) => inMonth(processTime)),
    processingForMonth: count(({ processTime, status }) => inMonth(processTime) && inProduction(status)),
    doneForMonth: count(({ completeTime, status }) => inMonth(completeTime) && status === FINISHED),
  }
})
