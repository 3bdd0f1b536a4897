/*
 * Registers the requests that read deliveries: a single document, the lines proposed for a new
 * delivery or return, the filtered lists, and the delivered and open parts of a contract. Handlers
 * load stored deliveries and contracts and work out open quantities anew for each request, so the
 * answers depend on the current bookings and not on stored totals. The single document and the
 * proposed lines go through shared line builders, which replace amounts by null for callers
 * without the money permission. Importing the module has side effects: it adds the routes and the
 * line lookup that the goods area uses.
 */
import Decimal from 'decimal.js'
import {
  CONFIRMED, DRAFT, MONEY, type Delivery, type DeliveryLine, type DeliveryRow, type OpenContract,
} from '../../src/delivery/records'
import {
  between, cents, matches, nameOf, newestFirst, page, post, refuse, refuseWithoutAccess, search, sum, type Body, type Call,
  type Company,
} from '../core'
import { maySee } from '../core/approval/readers'
import { fulfilled, onHand, registerLineLookup } from '../goods'
import { EMPLOYEE, products, shownProduct, warehouses } from '../masterdata'
import { projects } from '../projects'
import { contracts, deliversWith, listed, READERS, readsContract, RUNNING, SALES, type Contract } from '../sales'
import {
  approvalOf, contractOf, deliveries, openOf, returnableOf, returnedOf, worthOf, type Open, type StoredDelivery, type StoredLine,
} from './deliveries'
import { isMonthly, monthRows, serviceOf } from './months'

/**
 * Decimal keeps binary remainders out of quantities: 0.3 minus 0.1 gives 0.2, where plain
 * subtraction gives 0.19999999999999998.
 */
const minus = (one: number, other: number) => new Decimal(one).minus(other).toNumber()

/** The part of a contract line that is still open after a delivery. For a confirmed delivery, the returned part instead. */
function restOf(company: Company, delivery: StoredDelivery, { detailId, quantity, amount }: StoredLine): Open {
  const { deliverId, referDeliverId, status } = delivery
  // A confirmed return does not stop here, because its referDeliverId is set; it is calculated
  // below like an unconfirmed one.
  if (status === CONFIRMED && !referDeliverId) return returnedOf(company, deliverId, detailId)
  // The document's own id goes along because its own quantity is subtracted below. The result is
  // only right if the open part does not already count this document.
  const open = referDeliverId ? returnableOf(company, referDeliverId, detailId, deliverId) : openOf(company, detailId, deliverId)
  // Returns count downwards. With 10 returnable and a line quantity of -3, the rest is 10 * -1 -
  // (-3) = -7, so 7 can still be returned.
  const sign = referDeliverId ? -1 : 1
  return { quantity: minus(open.quantity * sign, quantity), amount: cents(minus(open.amount * sign, amount)) }
}

/**
 * Both amounts depend on the same permission, so a caller sees either the booked and the open
 * amount or neither. Quantities stay visible.
 */
function lineAs({ company, can }: Call, delivery: StoredDelivery, line: StoredLine): DeliveryLine {
  const { recordId, detailId, serviceId, quantity, amount } = line
  const rest = restOf(company, delivery, line)
  return {
    ...shownProduct(company, serviceId), recordId, deliverId: delivery.deliverId, detailId,
    recordUnit: quantity, recordAmount: can(MONEY) ? amount : null,
    recordUndeliverUnit: rest.quantity, recordUndeliverAmount: can(MONEY) ? rest.amount : null,
  }
}

/** A proposed line for a new delivery or return, with a quantity of 0. */
const openLine = (
  { company, can }: Call, { detailId, serviceId }: Pick<StoredLine, 'detailId' | 'serviceId'>, open: Open,
): DeliveryLine => ({
  ...shownProduct(company, serviceId), detailId, recordUnit: 0, recordAmount: 0,
  recordUndeliverUnit: open.quantity, recordUndeliverAmount: can(MONEY) ? open.amount : null,
})

/** The contract lines that can still be delivered by documents. */
const openLines = (company: Company, { devo }: Contract) =>
  devo.filter(({ serviceId }) => !isMonthly(company, serviceId))
    .map((line) => ({ line, open: openOf(company, line.detailId) }))
    .filter(({ open }) => open.quantity > 0)

/**
 * Gives an empty string if the project is not found, so callers need no check of their own.
 */
const projectNameOf = (company: Company, { projectId }: Contract) => projects.find(company, projectId)?.projectName ?? ''

post('/api/rs/getDeliverOne', (call) => {
  const { company, body, can } = call
  // The id may belong to a monthly service instead of a stored delivery. This has to be tried
  // first, with its own access rule: the view permission, or being the user in suserId.
  const service = serviceOf(call, body.deliverId)
  if (service) return can('rs:deliver:view') || service.suserId === call.user.id ? service : refuse('您无此权限')
  const delivery = deliveries.get(company, body.deliverId)
  // Access is checked before the contract is read, so a refused caller learns nothing from it.
  refuseWithoutAccess(call, delivery.deliverId)
  const contract = contractOf(company, delivery)
  // Takes the two internal times out of the answer; everything else that is stored on the delivery
  // is passed on.
  const { bookedOn: _booked, createTime: _created, ...fields } = delivery
  // The order of the spreads matters: records replaces the stored lines by the display lines, and
  // the approval fields come last, so they win over fields of the same name.
  const answer: Delivery = {
    ...fields,
    sellsOrderAmount: can(MONEY) ? contract.amount : null,
    projectId: contract.projectId ?? '', projectName: projectNameOf(company, contract),
    whId: delivery.whId ?? '', whName: warehouses.find(company, delivery.whId)?.name ?? '',
    suserId: contract.suserId, realName: nameOf(contract.suserId),
    records: delivery.records.map((line) => lineAs(call, delivery, line)),
    ...approvalOf(delivery).of(call, delivery),
  }
  return answer
})

post('/api/rs/getDeliverSellsOrderDetails', ['rs:deliver:add', 'rs:deliver:view'], (call) => {
  const { company, body } = call
  const contract = contracts.get(company, body.sellsOrderId)
  // The request can name any contract id, so type and status are checked here and not just in the
  // list the user chose from.
  if (contract.docType !== SALES || contract.status !== RUNNING) refuse('请选择执行中的销售合同')
  return openLines(company, contract).map(({ line, open }) => openLine(call, line, open))
})

post('/api/rs/getReverseDeliverOrderDetails', 'rs:deliver:add', (call) => {
  const { company, body } = call
  const { deliverId, referDeliverId, status, records } = deliveries.get(company, body.deliverId)
  // A return has a referDeliverId itself and cannot be returned again.
  if (referDeliverId || status !== CONFIRMED) refuse('只有已确认的合同交付可以退货')
  // No document id is passed as the last argument, unlike in restOf, since the new return does not
  // exist yet.
  const open = records.map((line) => ({ line, open: returnableOf(company, deliverId, line.detailId) }))
    .filter((one) => one.open.quantity > 0)
  // Refuses instead of answering with an empty list, so that the user learns why there is nothing
  // to return.
  if (!open.length) refuse('该交付已全部退回')
  return open.map((one) => openLine(call, one.line, one.open))
})

/** Contract filters that the lists of deliveries and of open contracts share. */
function ofContract(company: Company, contract: Contract, body: Body) {
  // Contracts are made with business partners only.
  const party = Number(body.reciverType) === EMPLOYEE && body.relatedId ? false : matches(body.relatedId, contract.relatedId)
  // The group of the contract wins. The group of its project only counts if the contract has none.
  const groupId = contract.groupId ?? projects.find(company, contract.projectId)?.groupId
  return party && matches(body.suserId, contract.suserId) && matches(body.projectId, contract.projectId) &&
    matches(body.groupId, groupId)
}

/**
 * Compared as strings, because the handler converts tabType with String. A missing or different
 * value shows deliveries and returns together.
 */
const [DELIVERIES, RETURNS] = ['1', '2']
const BY_HAND = '1'

function rowOf(call: Call, delivery: StoredDelivery): DeliveryRow {
  const { company } = call
  const { deliverId, referDeliverId, status, relatedName, oparateTime, sellsOrderNo, userId } = delivery
  const contract = contractOf(company, delivery)
  return {
    deliverId, referDeliverId, status, relatedName, oparateTime, sellsOrderNo, userId, realName: nameOf(contract.suserId),
    projectName: projectNameOf(company, contract), sellsOrderAmount: worthOf(delivery, call),
    ...approvalOf(delivery).nextApprover(call, delivery),
  }
}

const ofMonths = ({ body }: Call) => Number(body.orgId) === 1

post('/api/rs/getDeliverByAnyField', 'rs:deliver:view', (call) => {
  const { company, body } = call
  // Monthly rows take a separate path: they have no stored delivery, so the conditions below are
  // not applied to them.
  if (ofMonths(call)) {
    return page(search(monthRows(call), body.keyword, 'relatedName', 'serviceName', 'sellsOrderNo', 'realName'), body)
  }
  const tab = String(body.tabType ?? '')
  const rows = deliveries.of(company)
    .filter((one) => {
      // A delivery passes the valuation filter if at least one of its products has the requested
      // value. A product that is not found gives undefined and so never matches.
      const valuations = one.records.map(({ serviceId }) => products.find(company, serviceId)?.serviceValuation)
      // The access check stands last, so it only runs for deliveries that pass the other filters.
      return matches(body.status, one.status) && between(one.oparateTime, body.sDate, body.eDate) &&
        (tab !== DELIVERIES || !one.referDeliverId) && (tab !== RETURNS || !!one.referDeliverId) &&
        matches(body.source, BY_HAND) && (!body.serviceValuation || valuations.includes(body.serviceValuation)) &&
        ofContract(company, contractOf(company, one), body) && maySee(call, one.deliverId)
    })
    .map((one) => ({
      one, sellsOrderNo: one.sellsOrderNo, oparateTime: one.oparateTime,
      goods: one.records.map(({ serviceId }) => products.find(company, serviceId)?.serviceName).join(),
    }))
  // The rows carry the joined product names just for this search, so a keyword finds a delivery by
  // its number or by one of its products. The mapper below then unwraps the delivery.
  const named = search(rows, body.keyword, 'sellsOrderNo', 'goods')
  return page(newestFirst(named, 'oparateTime'), body, ({ one }) => rowOf(call, one))
})

/**
 * A contract drops out once its last line is delivered, and one with nothing but monthly services
 * does not appear at all.
 */
const running = (company: Company) =>
  contracts.of(company).filter((one) => one.docType === SALES && one.status === RUNNING && openLines(company, one).length > 0)

post('/api/rs/getUnDeliverByAnyField', 'rs:deliver:view', (call) => {
  const { company, body, can } = call
  // The names come from all contract lines, so a keyword also finds a contract by a product that
  // is already fully delivered.
  const rows = running(company).filter((one) => ofContract(company, one, body))
    .map((one) => ({ ...one, goods: one.devo.map(({ serviceName }) => serviceName).join() }))
  return page(newestFirst(search(rows, body.keyword, 'sellsOrderNo', 'goods'), 'signTime'), body, (one): OpenContract => {
    // These rows describe contracts and not documents, hence the fixed draft status. The open
    // amount adds up only lines that documents can still deliver.
    const { sellsOrderId, sellsOrderNo, sellsOrderAbstract, projectId = '', relatedName } = one
    return {
      sellsOrderId, sellsOrderNo, sellsOrderAbstract, projectId, projectName: projectNameOf(company, one), relatedName,
      realName: nameOf(one.suserId), undeliverAmount: can(MONEY) ? sum(openLines(company, one), ({ open }) => open.amount) : null,
      status: DRAFT, autoDeliver: deliversWith(company) ? 1 : 2,
    }
  })
})

/** Contracts to choose from for a new delivery. */
post('/api/rs/getDeliverSellsOrders', READERS, (call) => {
  const { company, body, can } = call
  // The view is prepared once per request and then applied to the rows; the amount set after the
  // spread overrides the one it may contain.
  const view = listed(call)
  return page(newestFirst(search(running(company), body.keyword, 'sellsOrderNo'), 'createTime'), body, (row) =>
    ({ ...view(row), sellsOrderAmount: can(MONEY) ? row.amount : null }))
})

/** The delivered and the open part of each contract line. */
post('/api/om/sellsorderTB', readsContract, ({ company, body }) =>
  contracts.get(company, body.sellsOrderId).devo.map(({ detailId, serviceName, specification, quantity, amount }) => {
    // Deliveries may exceed the contract, so the open parts below stop at 0: 10 ordered and 12
    // delivered gives 0, not -2.
    const [done, earned] = [fulfilled(company, detailId), cents(fulfilled(company, detailId, 'amount'))]
    return {
      serviceName, specification, recordUnit: quantity, recordAmount: amount, trueRecordUnit: done, trueRecordAmount: earned,
      recordUndeliverUnit: Math.max(minus(quantity, done), 0), recordUndeliverAmount: Math.max(cents(amount - earned), 0),
    }
  }))

// The Set answers a repeated product id once, and a missing list gives an empty answer.
post('/api/wareHouse/whInventoryDetail/getServiceStorage', ({ company, body }) =>
  [...new Set<number>(body.serviceIdList ?? [])].map((serviceId) =>
    ({ serviceId, quantity: onHand(company, { serviceId, whId: body.whId, projectId: body.projectId }) })))

/** The app requests the attributes of a delivery line by the id of the contract line. */
registerLineLookup((company, documentId, detailId) =>
  deliveries.find(company, documentId)?.records.find((line) => line.detailId === detailId)?.recordId)
