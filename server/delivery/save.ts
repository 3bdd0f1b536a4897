/*
 * Creates and changes deliveries and returns, either as a draft or submitted for approval. Both
 * requests go through store, which finds the stored delivery, the original of a return and the
 * contract, and then builds the lines from the request and the lines already stored. Saving
 * accepts incomplete data, while submitting also checks completeness and holds what the delivery
 * needs before the approval starts. Returns use the same path with negative quantities and
 * amounts.
 */
import Decimal from 'decimal.js'
import { CONFIRMED, DRAFT, MONEY, PROJECT_STOCK, REJECTED, WAREHOUSE_STOCK } from '../../src/delivery/records'
import { isOneOf } from '../../src/shell/status'
import {
  attachments, cents, given, newId, now, post, refuse, reply, sameId, stockOn, textOf, timeOf, type Body, type Call,
  type Company,
} from '../core'
import { attributesOf, quantityOf, storeAttributes } from '../goods'
import { products, warehouses } from '../masterdata'
import { RUNNING, SALES, type Contract } from '../sales'
import {
  approvalOf, contractOf, deliveries, hold, openOf, refuseTooMuch, returnableOf, shareOf, type StoredDelivery, type StoredLine,
} from './deliveries'
import { isMonthly } from './months'

/** The stored delivery that is being edited. Only its creator may change it. */
function editable(call: Call) {
  const { company, body } = call
  // A request without an id is for a new delivery.
  if (!body.deliverId) return undefined
  const former = deliveries.get(company, body.deliverId)
  approvalOf(former).own(call, former)
  if (!isOneOf(former.status, DRAFT, REJECTED)) refuse('当前状态的单据不能修改')
  return former
}

/** For a return, the original delivery. A stored return always keeps the same one. */
function sourceOf({ company, body }: Call, former?: StoredDelivery) {
  // For a stored delivery the value in the request is ignored, so an ordinary delivery cannot be
  // turned into a return later.
  const id = former ? former.referDeliverId : body.referDeliverId
  if (!id) return undefined
  const source = deliveries.get(company, id)
  if (source.referDeliverId || source.status !== CONFIRMED) refuse('只有已确认的合同交付可以退货')
  return source
}

type Line = Contract['devo'][number]

function lineOf(call: Call, delivery: StoredDelivery, line: Line, row: Body, former?: StoredLine): StoredLine {
  const { company, can } = call
  const { deliverId, referDeliverId } = delivery
  const { detailId, serviceId, serviceName } = line
  // Quantities and amounts are compared as positive numbers and get their sign only at the end.
  // For a return, an entered 1 and an entered -1 both become -1.
  const sign = referDeliverId ? -1 : 1
  const typed = new Decimal(Number(row.recordUnit) || 0)
  if (!referDeliverId && typed.lt(0)) refuse(`${serviceName}的数量不能为负数`)
  const quantity = typed.abs().toNumber()
  const open = referDeliverId ? returnableOf(company, referDeliverId, detailId, deliverId) : openOf(company, detailId, deliverId)
  // Users who may not see amounts cannot change them: the amount stays, or is computed again if the quantity changes.
  const kept = former && Math.abs(former.quantity) === quantity ? former.amount : undefined
  const wanted = can(MONEY) && given(row.recordAmount) ? Number(row.recordAmount) || 0 : kept
  // Taking the whole open quantity ignores the entered amount and uses the share, so that no
  // amount is left on a line without quantity.
  const amount = wanted !== undefined && quantity !== open.quantity ? cents(new Decimal(wanted).abs()) : shareOf(open, quantity)
  // A quantity above the open one is not refused here; store calls refuseTooMuch for the whole
  // delivery afterwards.
  if (amount > open.amount && quantity <= open.quantity) refuse(`${serviceName}的金额超出未执行的${open.amount}元`)
  // The id has to be known before the attributes are stored, because they are filed under it. A
  // row without an attribute list leaves the stored attributes untouched.
  const recordId = former?.recordId ?? newId()
  if (row.attributeList) storeAttributes(company, { serviceId, detailId: recordId }, row.attributeList)
  return { recordId, detailId, serviceId, quantity: quantity * sign, amount: amount * sign, cost: 0 }
}

/** The lines of the request, and stored lines that the request neither changes nor deletes. */
function linesOf(call: Call, delivery: StoredDelivery, contract: Contract, former: StoredLine[]) {
  const { company, body } = call
  const [sent, removed]: [Body[], unknown[]] = [body.records ?? [], body.delList ?? []]
  // Stored lines whose contract line no longer exists are dropped without a message.
  const kept = former.filter(({ recordId, detailId }) =>
    !removed.some((id) => sameId(recordId, id)) && !sent.some((row) => sameId(recordId, row.recordId)) &&
    contract.devo.some((line) => line.detailId === detailId))
  const lines = sent.map((row) => {
    const line = contract.devo.find(({ detailId }) => sameId(detailId, row.detailId)) ??
      refuse(`${row.serviceName ?? '该产品'}不在合同中`)
    if (isMonthly(company, line.serviceId)) refuse(`${line.serviceName}按期提报，不能在此交付`)
    return lineOf(call, delivery, line, row, former.find(({ recordId }) => sameId(recordId, row.recordId)))
  })
  const all = [...kept, ...lines]
  // Since lineOf compares each line with the open amount on its own, two lines of 60 for the same
  // contract line would both pass with only 100 open.
  if (new Set(all.map(({ detailId }) => detailId)).size < all.length) refuse('同一合同明细只能交付一次')
  return all
}

function store(call: Call) {
  const { company, user, body } = call
  const former = editable(call)
  const source = sourceOf(call, former)
  // A return takes its contract from the original delivery, not from the request. It is also
  // possible after the contract has ended, since the next check skips returns.
  const contract = contractOf(company, source ?? body as StoredDelivery)
  if (!source && (contract.docType !== SALES || contract.status !== RUNNING)) refuse('请选择执行中的销售合同')
  const { sellsOrderId, sellsOrderNo, relatedName } = contract
  // These values are complete before anything is stored, so a missing date neither creates nor
  // changes a delivery.
  const fields = {
    sellsOrderId, sellsOrderNo, relatedName,
    referDeliverId: source?.deliverId,
    whId: warehouses.find(company, body.whId)?.id,
    selectCount: body.selectCount === PROJECT_STOCK ? PROJECT_STOCK : WAREHOUSE_STOCK,
    oparateTime: timeOf(body.oparateTime) || refuse('请选择交付日期！'),
    note: textOf(body.note),
    rejectReason: textOf(body.rejectReason),
    fjList: attachments(company, body.fjList, former?.fjList),
  }
  // A new delivery is added before its lines are built, because lineOf needs its deliverId.
  const delivery = former
    ? Object.assign(former, fields)
    : deliveries.add(company, { ...fields, status: DRAFT, userId: user.id, createTime: now(), records: [] })
  delivery.records = linesOf(call, delivery, contract, delivery.records)
  refuseTooMuch(company, delivery)
  return delivery
}

/** Checks for submitting. Drafts may be incomplete. */
function refuseUnfinished(company: Company, { records, whId }: StoredDelivery) {
  if (!records.length) refuse('交付明细不能为空！')
  // Users who signed in before the stock module was enabled see no warehouses, so the message asks them to sign in again.
  if (stockOn(company) && !whId) refuse('请选择仓库！如无仓库可选，请重新登录')
  for (const { recordId, serviceId, quantity } of records) {
    const { serviceName, openAttri, stock } = products.get(company, serviceId)
    if (!quantity) refuse(`请填写${serviceName}的数量`)
    if (!openAttri || !stock || !stockOn(company)) continue
    const rows = attributesOf(company, recordId)
    if (!rows.length) refuse(`请选择${serviceName}的属性`)
    // The lines of a return are negative while the attribute rows count upwards, so a line of -2
    // needs rows for 2.
    if (quantityOf(rows) !== Math.abs(quantity)) refuse(`${serviceName}的数量与行明细不一致`)
  }
}

post('/api/rs/saveDeliver', 'rs:deliver:add', (call) => {
  const delivery = store(call)
  // A rejected delivery becomes a draft again when it is saved.
  delivery.status = DRAFT
  approvalOf(delivery).keep(call, delivery, call.body.workflowInfo)
  return reply('保存成功！', delivery.deliverId)
})

post('/api/rs/submitDeliver', 'rs:deliver:add', (call) => {
  const delivery = store(call)
  // The check comes before hold, so an incomplete delivery holds nothing. What is held here is
  // released again if the delivery is rejected.
  refuseUnfinished(call.company, delivery)
  hold(call.company, delivery)
  approvalOf(delivery).submit(call, delivery, call.body.workflowInfo)
  return reply('提交成功！', delivery.deliverId)
})
