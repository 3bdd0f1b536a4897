/*
 * Keeps stock counts and serves the requests to save, show, list and cancel them. Submitting a
 * count compares its lines with the stock on hand, which must be locked by then, and stores the
 * differences on the count as surplus and missing goods. Approval turns these stored lines into a
 * stock-in and a stock-out, and the count is confirmed once the keeper has confirmed both. Without
 * differences, approval confirms it at once. Cancelling a confirmed count cancels its stock
 * documents.
 */
import Decimal from 'decimal.js'
import { IN, OTHER, OUT } from '../../src/kits/goods/records'
import { isOneOf } from '../../src/shell/status'
import {
  CHECK_CANCELLED, CHECK_CONFIRMED, CHECK_DRAFT, CHECK_REJECTED, CHECK_TO_CONFIRM, CHECK_WAITING, type StockCheck,
  type StockCheckLine, type StockCheckRow,
} from '../../src/stockcontrol/records'
import {
  approvable, attachments, between, bookingDate, employee, given, matches, maySee, nameOf, newestFirst, newId, now, ownNumber,
  page, post, refuse, refuseWithoutAccess, reply, sameId, search, table, textOf, timeOf, type Body, type Call, type Company,
} from '../core'
import {
  attributesOf, cancelStockDocumentsOf, guardGoods, keyOf, lotsAt, makeStockDocument, quantityOf, refuseClosedGoods, reserveGoods,
  stockDocumentsOf, storeAttributes, type NewLine,
} from '../goods'
import { documentTypes, products, shownProduct, warehouses } from '../masterdata'
import { completeAfterConfirmation } from './keeper'
import { isLocked, LOCK } from './locks'

/**
 * `checkNum` stays undefined until the product has been counted, which is different from a count
 * of 0. `checkLossNum` is zero or negative.
 */
type Line = Pick<StockCheckLine, 'serviceId' | 'quantity' | 'checkProfitNum' | 'checkLossNum'> & { id: number; checkNum?: number }
type Held =
  | 'checkId' | 'checkNo' | 'inventoryCheckTime' | 'status' | 'whId' | 'userId' | 'memo' | 'attachments' | 'createBy'
/**
 * `surplus` and `missing` are empty in a draft. They are worked out on submission, and approval
 * books exactly these lines.
 */
type Row = Pick<StockCheck, Held> & {
  inventoryCheckDetails: Line[]
  /** Lines of the stock-in for surplus goods. */
  surplus: NewLine[]
  /** Lines of the stock-out for missing goods. */
  missing: NewLine[]
}

export const checks = table<Row, 'checkId'>('checkId')

const MAY_COUNT = 'wh:inventoryCheck:add'

// Stops movements of locked goods. Documents whose `referId` is a stock count pass, since
// otherwise a count could not correct the goods that it requires to be locked.
guardGoods((company, { serviceId, whId }, { referId }) => {
  if (!isLocked(company, whId, serviceId) || checks.find(company, referId)) return
  const { serviceName } = products.get(company, serviceId)
  refuse(`${warehouses.get(company, whId).name}的${serviceName}已锁定盘点，解锁后才能出入库`)
})

/**
 * Gives undefined if the company has no document type of this name.
 */
const sortOf = (company: Company, name: string) => documentTypes.of(company).find(({ typeName }) => typeName === name)?.typeId

/**
 * Approval leads only to `CHECK_TO_CONFIRM`, because the stock does not change until the keeper
 * confirms the documents.
 */
export const approval = approvable('stockCheck', checks, {
  number: 'checkNo', title: 'checkNo', creator: 'createBy', created: 'inventoryCheckTime',
  status: { waiting: CHECK_WAITING, approved: CHECK_TO_CONFIRM, rejected: CHECK_REJECTED },
  // Goods are locked from the list of stock counts, so users with this permission need to read it.
  readers: () => [MAY_COUNT, LOCK],
  approved(check, { company }) {
    const { checkId: referId, whId, userId: operatorId, inventoryCheckTime, surplus, missing } = check
    // The stock documents are made in the name of the count's creator, not of the approver.
    const who = { company, user: employee(company, check.createBy)! }
    const common = { type: OTHER, whId, referId, operatorId, createTime: bookingDate(company, inventoryCheckTime) }
    if (missing.length) {
      makeStockDocument(who, { ...common, direction: OUT, orderType: sortOf(company, '盘亏出库'), lines: missing })
    }
    if (surplus.length) {
      makeStockDocument(who, { ...common, direction: IN, orderType: sortOf(company, '盘盈入库'), lines: surplus })
    }
    // With no stock document there is no confirmation by the keeper to wait for, so the count
    // would otherwise stay in `CHECK_TO_CONFIRM`.
    if (!missing.length && !surplus.length) check.status = CHECK_CONFIRMED
  },
})
completeAfterConfirmation(checks, CHECK_CONFIRMED)

/**
 * Decimal arithmetic keeps the differences exact: 0.3 - 0.1 gives 0.2 here, but
 * 0.19999999999999998 with plain numbers.
 */
const minus = (a: number, b: number) => new Decimal(a).minus(b).toNumber()

function linesOf(company: Company, rows: Body[], former: Line[] = []) {
  return rows.filter((row) => !row.delete).map((row): Line => {
    const { serviceId, serviceName } = products.find(company, row.serviceId) ?? refuse('请选择产品服务！')
    // A line keeps its id only if the former count has it, so attributes stored under that id
    // still belong to it. Any other row gets a new id.
    const id = former.find((line) => sameId(line.id, row.id))?.id ?? newId()
    const quantity = Number(row.quantity) || 0
    const checkNum = given(row.checkNum) ? Number(row.checkNum) : undefined
    // The negated comparison also refuses NaN, which `checkNum < 0` would let through.
    if (checkNum !== undefined && !(checkNum >= 0)) refuse(`${serviceName}的盘点数量不正确`)
    if (row.attributeList) storeAttributes(company, { serviceId, detailId: id }, row.attributeList)
    // With 10 in stock, a count of 12 gives a profit of 2 and a loss of 0, and a count of 7 gives
    // a profit of 0 and a loss of -3. An uncounted line shows no difference.
    const found = checkNum === undefined ? 0 : minus(checkNum, quantity)
    return { id, serviceId, quantity, checkNum, checkProfitNum: Math.max(found, 0), checkLossNum: Math.min(found, 0) }
  })
}

/**
 * The differences between the counted quantities and the stock on hand. Goods with attributes are compared lot by lot, since lots
 * can differ even if their total is correct.
 */
function differencesOf(company: Company, whId: number, { id, serviceId, quantity, checkNum }: Line) {
  const { serviceName, openAttri } = products.get(company, serviceId)
  if (checkNum === undefined) refuse(`${serviceName}盘点数量不能为空！`)
  if (!isLocked(company, whId, serviceId)) refuse(`${serviceName}未锁定，锁定后才能盘点`)
  const lots = lotsAt(company, { serviceId, whId })
  // `quantity` is what the user saw when filling in the count. If the stock has moved since, the
  // difference would be measured against an outdated number.
  if (quantityOf(lots) !== quantity) refuse(`${serviceName}的库存已变化，请重新选择仓库后盘点`)
  if (!openAttri) return [{ quantity: minus(checkNum, quantity) }]
  // The stored rows get the same shape as lots, so that one function can add up both.
  const counted = attributesOf(company, id).map((row) => ({ quantity: row.quantity, values: row.listForm }))
  if (quantityOf(counted) !== checkNum) refuse(`${serviceName}的数量与行明细不一致`)
  // Takes the combinations of both sides, so that a lot that is only in stock or only in the count
  // is compared too.
  const combinations = new Map([...lots, ...counted].map(({ values }) => [keyOf(values), values]))
  return [...combinations].map(([key, list]) => {
    // If serial number A is in stock but B was counted, A gives 0 - 1 = -1 and B gives 1 - 0 = 1,
    // although the totals agree.
    const of = (rows: typeof counted) => quantityOf(rows.filter(({ values }) => keyOf(values) === key))
    return { list, quantity: minus(of(counted), of(lots)) }
  })
}

/**
 * Refuses products that another pending stock count includes: missing goods would be booked twice, and cancelling an older count
 * would change the stock that the pending one relies on.
 */
function refuseIfCounted(company: Company, { checkId, whId, inventoryCheckDetails }: Row) {
  for (const { serviceId } of inventoryCheckDetails) {
    // The count itself is left out, and drafts do not block, as they have reserved nothing.
    const other = checks.of(company).find((one) =>
      one.checkId !== checkId && one.whId === whId && isOneOf(one.status, CHECK_WAITING, CHECK_TO_CONFIRM) &&
      one.inventoryCheckDetails.some((line) => line.serviceId === serviceId))
    if (other) refuse(`${products.get(company, serviceId).serviceName}正在盘点单${other.checkNo}中盘点`)
  }
}

/** The lines of the stock-in for surplus goods (`sign` 1) or of the stock-out for missing goods (-1). */
function correctionLines(company: Company, { whId, inventoryCheckDetails }: Row, sign: 1 | -1) {
  return inventoryCheckDetails.flatMap((line): NewLine[] => {
    // Quantities become positive because the direction of the stock document carries the sign.
    // Rows with a difference of 0 match neither sign and drop out.
    const rows = differencesOf(company, whId, line)
      .filter(({ quantity }) => Math.sign(quantity) === sign)
      .map((row) => ({ ...row, quantity: Math.abs(row.quantity) }))
    const attributeList = products.get(company, line.serviceId).openAttri ? rows : undefined
    return rows.length ? [{ serviceId: line.serviceId, quantity: quantityOf(rows), attributeList }] : []
  })
}

/** The stored stock count that is being edited, or undefined for a new one. */
function editable(call: Call) {
  const { company, body } = call
  if (!body.checkId) return undefined
  const former = approval.own(call, checks.get(company, body.checkId))
  // From submission on, the stored differences must keep matching the lines, so only drafts and
  // rejected counts can change.
  if (!isOneOf(former.status, CHECK_DRAFT, CHECK_REJECTED)) refuse('当前状态的盘点单不能修改')
  return former
}

const SUBMIT = '1'

post('/api/wareHouse/whInventoryCheckAll/save', MAY_COUNT, (call) => {
  const { company, user, body } = call
  const former = editable(call)
  const whId = warehouses.find(company, body.whId)?.id ?? refuse('请选择盘点仓库！')
  const checkNo = ownNumber(company, checks, 'checkNo', { typed: body.checkNo, former, prefix: 'PD' })
  const inventoryCheckDetails = linesOf(company, body.inventoryCheckDetails ?? [], former?.inventoryCheckDetails)
  if (!inventoryCheckDetails.length) refuse('盘点明细不能为空！')
  // Each line is compared with the whole stock of its product, so a second line for it would book
  // a second difference.
  const counted = new Set(inventoryCheckDetails.map(({ serviceId }) => serviceId))
  if (counted.size < inventoryCheckDetails.length) refuse('同一产品只能盘点一次')
  // Saving always goes back to a draft without corrections, so a rejected count cannot keep its
  // old differences.
  const fields = {
    checkNo, whId, inventoryCheckDetails, status: CHECK_DRAFT, surplus: [], missing: [],
    inventoryCheckTime: timeOf(body.inventoryCheckTime) || now(),
    userId: employee(company, body.userId)?.id ?? user.id,
    memo: textOf(body.memo),
    attachments: attachments(company, body.fjList, former?.attachments),
  }
  const check = former ? Object.assign(former, fields) : checks.add(company, { ...fields, createBy: user.id })
  // A draft ends here, before the checks of locks, stock and missing counts, so it can be saved
  // half finished.
  if (String(body.status) !== SUBMIT) {
    approval.keep(call, check, body.workflowInfo)
    return reply('保存成功！', check.checkId)
  }
  refuseIfCounted(company, check)
  Object.assign(check, { surplus: correctionLines(company, check, 1), missing: correctionLines(company, check, -1) })
  const { checkId, surplus, missing } = check
  // Reservations are signed: 3 missing pieces are reserved as -3, surplus ones as a positive
  // quantity. The count's own id goes along as `referId`, by which the guard above recognises it.
  const leaving = missing.map((line) => ({ ...line, quantity: -line.quantity }))
  reserveGoods(company, { documentId: checkId, referId: checkId }, [...leaving, ...surplus].map((line) => ({ ...line, whId })))
  // Must come after the differences are stored: without an approver the count is approved right
  // away, and `approved` reads `surplus` and `missing`.
  approval.submit(call, check, body.workflowInfo)
  return reply('提交成功！', checkId)
})

const names = (company: Company, { whId, userId }: Row) => ({
  whName: warehouses.find(company, whId)?.name ?? '', operator: nameOf(userId), realName: nameOf(userId),
})

post('/api/wareHouse/whInventoryCheckAll/getInventoryCheckDetail', (call) => {
  const { company, body } = call
  const check = checks.get(company, body.checkId)
  refuseWithoutAccess(call, check.checkId)
  // The correction lines are internal and are not part of the answer.
  const { surplus: _surplus, missing: _missing, ...fields } = check
  const answer: StockCheck = {
    ...fields, ...names(company, check),
    inventoryCheckDetails: check.inventoryCheckDetails.map((line) => ({
      ...line, ...shownProduct(company, line.serviceId), checkNum: line.checkNum ?? null, inventoryId: check.checkId,
      direction: IN,
    })),
    ...approval.of(call, check),
  }
  return answer
})

post('/api/wareHouse/whInventoryCheckAll/getInventoryCheckList', (call) => {
  const { company, body } = call
  const rows = checks.of(company).filter((one) =>
    matches(body.status, one.status) && matches(body.whId, one.whId) && matches(body.userId, one.userId) &&
    between(one.inventoryCheckTime, body.startTime, body.endTime) && maySee(call, one.checkId))
  return page(newestFirst(search(rows, body.keyword, 'checkNo', 'memo'), 'inventoryCheckTime'), body, (one): StockCheckRow => {
    const { checkId, checkNo, inventoryCheckTime, status, createBy } = one
    const { whName, realName } = names(company, one)
    return { checkId, checkNo, inventoryCheckTime, whName, realName, status, createBy }
  })
})

post('/api/wareHouse/whInventoryCheckAll/cancel', (call) => {
  const { company, user, body, can } = call
  const check = checks.get(company, body.checkId)
  if (check.createBy !== user.id && !can(MAY_COUNT)) refuse('您无此权限')
  if (check.status !== CHECK_CONFIRMED) refuse('只能取消已确认的盘点单')
  // This and the next check must pass before any stock document is cancelled.
  refuseIfCounted(company, check)
  refuseClosedGoods(company, stockDocumentsOf(company, check.checkId))
  cancelStockDocumentsOf(call, check.checkId)
  check.status = CHECK_CANCELLED
  approval.note(call, check, '取消')
  return reply('取消成功！')
})
