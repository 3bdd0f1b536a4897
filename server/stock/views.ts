/*
 * Answers the read requests for stock documents: one document in full, the list of documents, the
 * contracts that still wait for goods, and a price token for a contract line. Ids in the stored
 * records are turned into names on the way out. Both lists work in the same order: filter on
 * stored fields, search by keyword, sort with the newest first, then cut a page and shape its
 * rows.
 */
import Decimal from 'decimal.js'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { IN } from '../../src/kits/goods/records'
import type { AwaitingContract, StockDocument, StockLine, StockRow } from '../../src/stock/records'
import {
  between, matches, nameOf, newestFirst, numberOf, page, post, refuse, refuseWithoutAccess, sameId, search, type Call,
  type Company,
} from '../core'
import { maySee } from '../core/approval/readers'
import { approvalOf, openQuantity, priceToken, quantityOf, stockDocuments, type StoredDocument, type StoredLine } from '../goods'
import { documentTypes, partyName, products, warehouses } from '../masterdata'
import { projects } from '../projects'
import { contracts, PURCHASES, RUNNING, SALES, type Contract } from '../sales/records'

/**
 * A reference that is not set or not found becomes an empty text, so a document without a project
 * or contract can still be shown.
 */
const names = (company: Company, document: StoredDocument) => ({
  whName: warehouses.find(company, document.whId)?.name ?? '',
  projectName: projects.find(company, document.projectId)?.projectName ?? '',
  sellsOrderNo: contracts.find(company, document.sellsOrderId)?.sellsOrderNo ?? '',
  operator: nameOf(document.operatorId),
  createUser: nameOf(document.createBy),
})

/**
 * Joins a stored line with its product. The stored fields are spread first, so the price chosen
 * here replaces the stored one, and the token is made for that same price.
 */
function lineOf(company: Company, document: StoredDocument, line: StoredLine, beforeChange: boolean): StockLine {
  const { serviceId, whStock, afterPrice = 0, amount } = line
  const { serviceNo, serviceName, serviceUnit, specification, openAttri, fjList } = products.get(company, serviceId)
  // Works back from a cost change to the price before it. With 50 pieces, an amount of 100 and a
  // new price of 12, the old price is 12 - 100 / 50 = 10. An empty stock divides by 1 instead of
  // 0.
  const before = () => new Decimal(afterPrice).minus(new Decimal(amount).div(whStock || 1)).toDecimalPlaces(4).toNumber()
  // Applies only to kinds that revalue stock, and only if the caller asks with `changePrice`. All
  // other lines show their stored price.
  const price = stockKinds[document.type].revalues && beforeChange ? before() : line.price
  return {
    ...line, price, avgPrice: price, inventoryId: document.id, direction: document.direction, serviceNo, serviceName, serviceUnit,
    specification, openAttri, attachments: fjList, avgPriceToken: priceToken(company, serviceId, price),
  }
}

post('/api/wareHouse/whInventoryAll/getOne', (call) => {
  const { company, body } = call
  const document = stockDocuments.get(company, body.id)
  refuseWithoutAccess(call, document.id)
  // Takes `summary` out of the answer and renames `amount`, which is sent as `sumAmount`. A
  // missing project becomes an empty text.
  const { summary: _summary, amount, projectId = '', ...fields } = document
  const answer: StockDocument = {
    ...fields, ...names(company, document), projectId,
    processNo: numberOf(company, document.processId ?? 0),
    payeeName: partyName(company, document.payeeType, document.payeeId),
    orderCategoryName: documentTypes.find(company, document.orderType)?.typeName ?? '',
    inventoryDetails: document.inventoryDetails.map((line) => lineOf(company, document, line, !!body.changePrice)),
    sumAmount: amount,
    ...approvalOf(document).of(call, document),
  }
  return answer
})

/**
 * A list row carries the total quantity in place of the lines. The next approver is worked out for
 * the calling user, so it needs the call and not only the company.
 */
function rowOf(call: Call, document: StoredDocument): StockRow {
  const { id, inventoryNo, direction, type, status, createTime, createBy, referId, amount, summary } = document
  return {
    id, inventoryNo, direction, type, status, createTime, createBy, referId, amount, summary, ...names(call.company, document),
    quantity: quantityOf(document.inventoryDetails), ...approvalOf(document).nextApprover(call, document),
  }
}

post('/api/wareHouse/whInventoryAll/list', (call) => {
  const { company, body } = call
  // Documents that the user may not see are dropped here, before paging, so they cannot count
  // towards a page.
  const rows = stockDocuments.of(company)
    .filter((one) =>
      matches(body.checkId, one.referId) && matches(body.direction, one.direction) && matches(body.type, one.type) &&
      matches(body.status, one.status) && matches(body.createBy, one.createBy) && matches(body.projectId, one.projectId) &&
      matches(body.whId, one.whId) && between(one.createTime, body.beginTime, body.endTime) && maySee(call, one.id))
    .map((one) => ({
      one, inventoryNo: one.inventoryNo, createTime: one.createTime, operator: nameOf(one.operatorId),
      goods: one.inventoryDetails.map(({ serviceId }) => products.find(company, serviceId)?.serviceName).join(),
    }))
  // `goods` holds the joined product names, which lets a keyword find a document by what it
  // contains. `one` keeps the stored document for `rowOf`.
  const named = search(rows, body.keyword, 'inventoryNo', 'operator', 'goods')
  return page(newestFirst(named, 'createTime'), body, ({ one }) => rowOf(call, one))
})

/** True if goods of a contract still have to be received or delivered. */
const awaitsGoods = (company: Company, { devo }: Contract) =>
  devo.some(({ serviceId, detailId }) => products.find(company, serviceId)?.stock && openQuantity(company, detailId) > 0)

post('/api/wareHouse/whInventoryAll/unList', (call) => {
  const { company, body, can } = call
  // Any direction other than `IN`, even a missing one, selects sales contracts. The right needed
  // depends on this choice, so it is checked inside the handler.
  const docType = Number(body.direction) === IN ? PURCHASES : SALES
  if (!can(docType === PURCHASES ? 'wh:in:view' : 'wh:out:view')) refuse('您无此权限')
  const rows = contracts.of(company)
    .filter((one) =>
      one.docType === docType && one.status === RUNNING && matches(body.projectId, one.projectId) &&
      matches(body.suserId, one.suserId) && matches(body.relatedId, one.relatedId) &&
      between(one.amount, body.samount, body.eamount))
    .map((one) => ({ ...one, goods: one.devo.map(({ serviceName }) => serviceName).join() }))
  const named = search(rows, body.keyword, 'sellsOrderNo', 'sellsOrderAbstract', 'goods')
  // Looks at each line's product and open quantity, and therefore runs only on contracts that
  // passed the filters and the search.
  const found = named.filter((one) => awaitsGoods(company, one))
  return page(newestFirst(found, 'createTime'), body, (one): AwaitingContract => {
    const { sellsOrderId, sellsOrderNo, sellsOrderAbstract, relatedName, amount } = one
    return {
      sellsOrderId, sellsOrderNo, sellsOrderAbstract, relatedName, amount, status: 0, suserName: nameOf(one.suserId),
      projectName: projects.find(company, one.projectId)?.projectName ?? '',
    }
  })
})

post('/api/wareHouse/whInventoryAll/getStoragePrice', ({ company, body }) => {
  const { devo } = contracts.get(company, body.sellsOrderId)
  // If a product occurs on several lines of the contract, the first one sets the price. Only a
  // token for that price is returned, not the price as a field.
  const line = devo.find(({ serviceId }) => sameId(serviceId, body.serviceId)) ?? refuse('该产品不在关联合同中')
  return { storagePriceToken: priceToken(company, line.serviceId, line.untaxPrice) }
})
