/*
 * Fills a manufacturing demo company with a history in which procedures, bills of materials,
 * orders, job bookings and goods movements appear in many different statuses. Most records come
 * from requests sent through `perform` as an employee, inside `at` with a past date. The stages
 * build on each other: bills look up procedures by name, orders need bills in force, and goods
 * move only after material and work are settled. Which record ends in which status depends on its
 * position in a list, so reordering rows or contracts changes the outcome.
 */
import {
  BILL_INVALID, BILL_VALID, BOOKED, BOOKING_DRAFT, BY_HOURS, BY_PIECES, DRAFT, ENDED, FINISH, OWN_WORK, PRODUCING, REFUSED,
  REWORK, SERIAL, WAITING,
} from '../../src/production/records'
import {
  at, daysAgo, demoData, employee, employees, hoursAfter, now, perform, vary, withRole, type Company, type Employee,
} from '../core'
import { departments } from '../core/people'
import { partners, products } from '../masterdata'
import { contracts, SALES, type Contract } from '../sales'
import { approval as billApproval } from './bills'
import { approval as bookingApproval } from './bookings'
import { moveProduct, spend, takeMaterial, type End } from './demoGoods'
import { approval as orderApproval, startNextSteps } from './orders'
import { billInForce, bills, bookings, orders, overheads, procedures, type Order } from './records'

/** Columns: name, department or "委外" (outsourced), responsible people, wage by time (1) or piece (2), price, planned hours. */
const procedureTexts = `
下料切割|装配车间|袁志强,邓小满|2|12|4
数控加工|装配车间|冯玉兰|1|38.5|12
喷涂|委外|苏州相城区渭塘喷涂加工厂|2|65|16
机械装配|一班|袁志强|2|86|20
电气接线|二班|程皓,冯玉兰|1|42|10
整机调试|工艺质量部|陈立夏|1|55|8
包装入箱|二班|冯玉兰|2|15|2
手工打磨|二班|冯玉兰|1|32|6`
/**
 * Saved with status 0, while the other procedures get 1. No row of `billTexts` uses it as a step.
 */
const OLD_PROCEDURE = '手工打磨'

/** Columns: product, materials with quantities, steps. */
const billTexts = `
CP-1002|DQ-5001:4 DQ-5003:1 JX-6002:4 YL-4002:3|下料切割 机械装配 电气接线 整机调试
CP-2001|YL-4002:6 DQ-5001:1 JX-6004:24|下料切割 喷涂 机械装配 包装入箱
CP-2003|YL-4004:4 JX-6005:2 DQ-5004:2|下料切割 机械装配
CP-1004|DQ-5002:1 JX-6003:2 YL-4003:1.5|数控加工 机械装配 整机调试
CP-2002|YL-4002:24 DQ-5004:12 JX-6001:4|
CP-1003|DQ-5005:1 DQ-5004:6|机械装配 电气接线
BJ-3001|DQ-5005:1 DQ-5006:0.1|电气接线
CP-1001|DQ-5001:6 DQ-5002:6 JX-6001:6|机械装配 电气接线 整机调试`

/** Indexes of the bills in other statuses: draft, waiting for approval, rejected and invalid. */
const [UNSENT, , REFUSED_BILL, OUT_OF_USE] = [4, 5, 6, 7]

/**
 * Has to run before `addBills`, which finds the steps by `proceName`. People and partners are
 * matched by their exact names, and a name without a match is silently left out of
 * `responseIdList`.
 */
function addProcedures(company: Company, keeper: Employee) {
  // Without `trim`, the line break that opens the template would count as a row of its own and
  // shift the numbers. As it is, the first row becomes GX0001.
  for (const [index, line] of procedureTexts.trim().split('\n').entries()) {
    const [proceName, place, names, billingType, price, quantity] = line.split('|')
    const outside = place === '委外'
    const responseIdList = outside
      ? partners.of(company).filter(({ relatedName }) => relatedName === names).map(({ relatedId }) => relatedId)
      : employees(company).filter(({ realName }) => names.split(',').includes(realName)).map(({ id }) => id)
    perform(company, keeper, '/api/sys/procedure/procedure', {
      proceNo: `GX${String(index + 1).padStart(4, '0')}`, proceName, proceType: outside ? 2 : 1, responseIdList, billingType,
      price, quantity, deptId: departments.of(company).find(({ deptName }) => deptName === place)?.deptId,
      status: proceName === OLD_PROCEDURE ? 0 : 1,
    })
  }
}

/**
 * The row index decides the result: 0 to 3 are approved, 4 stays a draft, 5 keeps waiting, 6 is
 * rejected, and 7 is approved but saved as invalid. Inserting a row therefore means adapting the
 * index constants too.
 */
function addBills(company: Company, keeper: Employee) {
  const productNo = (number: string) => products.of(company).find(({ serviceNo }) => serviceNo === number)!.serviceId
  for (const [index, line] of billTexts.trim().split('\n').entries()) {
    const [product, materials, steps] = line.split('|')
    // Row 0 is dated 300 days back and row 7 20 days back, so every bill is younger than the
    // procedures, which are added 320 days back.
    at(daysAgo(300 - index * 40), () => {
      // A row may end without steps, as CP-2002 does. Splitting the empty text still gives one
      // empty name, which `filter(Boolean)` removes. The spread copies the procedure, so
      // `sequence` and `executeType` don't end up in the procedure record.
      const body = {
        serviceId: productNo(product), responsibleId: keeper.id, billStatus: index === OUT_OF_USE ? BILL_INVALID : BILL_VALID,
        detailList: materials.split(' ').map((part) => ({
          serviceId: productNo(part.split(':')[0]), dosage: part.split(':')[1], detailRemark: '',
        })),
        procedureList: steps.split(' ').filter(Boolean).map((name, position) => ({
          ...procedures.of(company).find(({ proceName }) => proceName === name), sequence: position + 1, executeType: SERIAL,
        })),
      }
      // A draft has no approval to decide, so it returns before the bill is looked up.
      if (index === UNSENT) return void perform(company, keeper, '/api/whMaterialsAll/addMaterialsDraft', body)
      const bill = bills.get(company, perform(company, keeper, '/api/whMaterialsAll/add', body))
      if (index < UNSENT || index === OUT_OF_USE) billApproval.agree(company, bill)
      if (index === REFUSED_BILL) billApproval.reject(company, bill, '触摸屏用量与图纸不符')
    })
  }
}

/** Adds an order for one line of a contract, preferably for a product with a bill of materials. */
function addOrder(company: Company, planner: Employee, contract: Contract, becomes = PRODUCING) {
  // Falls back to the first line if no product has a bill in force. A contract without lines would
  // fail here, so callers pass only contracts whose `devo` is not empty.
  const line = contract.devo.find(({ serviceId }) => billInForce(company, serviceId)) ?? contract.devo[0]
  const procedureList = perform<object[]>(company, planner, '/api/whMaterialsAll/getProcedureList', { serviceId: line.serviceId })
  // An order that shall end as refused or producing is also submitted as waiting, because the
  // approval below moves it on. Only a draft skips that.
  const processId = perform(company, planner, '/api/sys/whManufactureAll/add', {
    processingType: OWN_WORK, processSummary: `${line.serviceName}，${contract.relatedName}`, projectId: contract.projectId,
    serviceId: line.serviceId, plannedQuantity: line.quantity, procedureList, detailId: line.detailId,
    status: becomes === DRAFT ? DRAFT : WAITING,
  })
  const order = orders.get(company, processId)
  if (becomes === PRODUCING) orderApproval.agree(company, order)
  if (becomes === REFUSED) orderApproval.reject(company, order, '交期太紧，请与销售重新确认')
  return order
}

/**
 * The index sets both the number of booked steps and their outcome. Indexes 0 to 6 book up to 1,
 * 2, 3, 1, 2, 3 and 1 steps. Bookings of orders 0 to 3 are approved, those of order 4 stay drafts,
 * order 5 has its first one rejected, and the rest keep waiting.
 */
function bookWork(company: Company, order: Order, index: number) {
  const { processId, procedureList, plannedQuantity } = order
  for (const [position, step] of procedureList.slice(0, 1 + (index % 3)).entries()) {
    const { pmanId, principalType, responseIdList: [principal] } = step
    // An outsourced step names a partner instead of an employee. Somebody must still send the
    // request, so a fixed employee steps in, while `principal` keeps the original id.
    const worker = employee(company, principal) ?? employees(company).find(({ realName }) => realName === '彭大海')!
    // Order 1 gives 5 days ago for its first step and 3 for its second. From order 2 on the result
    // is zero or negative, and `Math.max` keeps the date from lying in the future.
    const endTime = daysAgo(Math.max(10 - index * 5 - position * 2, 0))
    at(endTime, () => {
      // Later steps report less: of 10 planned pieces, the steps book 10, 5 and 3. At least 1 is
      // booked, even if the division gives less.
      const orderId = perform(company, worker, '/api/work/addWorkOrder', {
        pmanId, processId, principalType, principal, quantity: Math.max(Math.floor(plannedQuantity / (position + 1)), 1),
        startTime: hoursAfter(endTime, -vary(index + position, 3, 9)), endTime, status: index === 4 ? BOOKING_DRAFT : BOOKED,
      })
      const booking = bookings.get(company, orderId)
      if (index < 4) bookingApproval.agree(company, booking)
      if (index === 5 && !position) bookingApproval.reject(company, booking, '数量与实际不符')
    })
  }
  // Only the first order moves on to its next steps. `startNextSteps` receives just the order, so
  // the ended step must be marked before the call.
  if (index) return
  procedureList[0].status = ENDED
  startNextSteps(order)
}

/** Books work on all steps of an order, and ends them. */
function completeSteps(company: Company, { processId, procedureList, plannedQuantity: quantity }: Order, from: number) {
  // Each step is dated one day after the one before. With `from` 9, four steps fall 9, 8, 7 and 6
  // days back, still ahead of the finish 4 days back.
  procedureList.forEach((step, position) => at(daysAgo(from - position), () => {
    const { pmanId, principalType, responseIdList: [principal] } = step
    const worker = employee(company, principal) ?? employees(company).find(({ realName }) => realName === '彭大海')!
    const orderId = perform(company, worker, '/api/work/addWorkOrder', {
      pmanId, processId, principalType, principal, quantity, startTime: hoursAfter(now(), -6), endTime: now(), status: BOOKED,
    })
    // A booking that still waits for approval would make the later finish fail, so each one is
    // approved at once.
    bookingApproval.agree(company, bookings.get(company, orderId))
    step.status = ENDED
  }))
}

/** Adds material, work and spending to orders and finishes some of them. Their stock-ins end in different statuses. */
function makeGoods(company: Company, keeper: Employee, planned: Order[]) {
  overheads.add(company, { typeName: '水电费', shareType: BY_HOURS, shareUnit: 3.5 })
  overheads.add(company, { typeName: '设备折旧', shareType: BY_PIECES, shareUnit: 12 })
  // Orders 5 and 6 keep their material pending. They must stay outside the range finished below,
  // since pending material blocks finishing.
  const taken: Record<number, End> = { 5: 'toConfirm', 6: 'waiting' }
  // Stops at 12 because orders 12 to 15 end as refused, waiting or draft and never reach
  // production. Each order takes its material two days after it was added.
  planned.slice(0, 12).forEach((order, index) =>
    at(daysAgo(30 - index * 2), () => takeMaterial(company, keeper, order, taken[index])))
  at(daysAgo(9), () => spend(company, keeper, planned[1], '运输装卸费', 480))
  // Has to come before order 7 is finished, because spending is refused once an order has left
  // production.
  at(daysAgo(8), () => spend(company, keeper, planned[7], '外协加工费', 1_260))
  const ends: End[] = ['confirmed', 'confirmed', 'toConfirm', 'refused', 'waiting']
  // Handles orders 7 to 11, which `bookWork` leaves alone. For order 7 the work starts 9 days back
  // and the finish is 4 days back; both move one day closer with each further order.
  ends.forEach((end, index) => {
    const order = planned[7 + index]
    completeSteps(company, order, 9 - index)
    at(daysAgo(4 - index), () => moveProduct(company, keeper, order, FINISH, end))
  })
  // Order 8 qualifies because its stock-in was confirmed above. Reworking any order that is not
  // finished is refused.
  at(daysAgo(1), () => moveProduct(company, keeper, planned[8], REWORK, 'confirmed'))
}

/** Adds an order whose rework still waits for the warehouse keeper. */
function reworkLater(company: Company, keeper: Employee, contract: Contract) {
  // Every stage before the rework is confirmed, as each one is a condition for the next. The
  // rework itself is only approved, so the order stays between finished and reworked.
  const order = at(daysAgo(24), () => addOrder(company, keeper, contract))
  at(daysAgo(23), () => takeMaterial(company, keeper, order))
  completeSteps(company, order, 16)
  at(daysAgo(10), () => moveProduct(company, keeper, order, FINISH, 'confirmed'))
  at(daysAgo(1), () => moveProduct(company, keeper, order, REWORK, 'toConfirm'))
}

demoData((company) => {
  if (company.business !== 'manufacture') return
  const [keeper] = withRole(company, 'kgry')
  at(daysAgo(320), () => addProcedures(company, keeper))
  addBills(company, keeper)
  // `addOrder` copies the project of the contract and picks one of its lines, so contracts lacking
  // either are left out.
  const sales = contracts.of(company).filter(({ docType, signed, projectId, devo }) =>
    docType === SALES && signed && projectId && devo.length)
  const hasSteps = ({ serviceId }: { serviceId: number }) => !!billInForce(company, serviceId)?.procedureList.length
  const withSteps = sales.filter(({ devo }) => devo.some(hasSteps))
  // Indexes not listed here give `undefined`, which makes `addOrder` use its default, `PRODUCING`.
  const outcomes: Record<number, number> = { 12: REFUSED, 13: WAITING, 14: DRAFT, 15: DRAFT }
  const planned = withSteps.slice(-16).map((contract, index) =>
    at(daysAgo(32 - index * 2), () => addOrder(company, keeper, contract, outcomes[index])))
  planned.slice(0, 7).forEach((order, index) => bookWork(company, order, index))
  makeGoods(company, keeper, planned)
  // The 17th contract from the end lies just before the 16 used for `planned`, so it doesn't get a
  // second order there. This needs at least 17 contracts with steps.
  reworkLater(company, keeper, withSteps[withSteps.length - 17])
  // Sorts a copy, since `sort` works in place. Among contracts with equally many lines, the
  // earliest wins.
  const [largest] = [...sales].sort((a, b) => b.devo.length - a.devo.length)
  at(daysAgo(3), () => addOrder(company, keeper, largest))
})
