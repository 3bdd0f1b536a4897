/*
 * Answers queries about the stock on hand: by product, by warehouse and project, and by attribute
 * values, along with the batches and serial numbers to choose from. The stock queries take lots
 * from lotsAt, filter them, merge them with groups and value the result with productStock. Amounts
 * are derived from the value of a product's whole stock, whatever place was selected. Prices are
 * hidden only when a row is put out, so the calculations before that work with the real figures.
 */
import Decimal from 'decimal.js'
import { BATCH, PRODUCED, SERIAL, VALID_UNTIL } from '../../src/kits/attributes/records'
import type { AttributeStock, ProductStock, ProductStockDetail } from '../../src/stock/records'
import { between, byKey, cents, page, post, search, shares, type Body, type Call, type Company } from '../core'
import {
  attributeFields, attributeValues, attriBuild, averagePrice, lotsAt, onHand, quantityOf, stockValue, type AttributeValue,
  type Lot,
} from '../goods'
import { products, warehouses } from '../masterdata'
import { projects } from '../projects'

const READS = 'wh:query:view'

/** Hides prices and amounts from users who may not see them. */
const priced = <Row extends object>({ can }: Call, row: Row): Row =>
  (can('data:wh:money:menu') ? row : { ...row, avgPrice: null, sumAmount: null })

/** The value of a part of a product's stock, at the average price of all its stock. */
export const valueOfPart = (quantity: number, all: { quantity: number; amount: number }) =>
  (all.quantity ? cents(new Decimal(all.amount).times(quantity).div(all.quantity)) : 0)

/** Sums up some lots of a product. Their amount is a proportional part of the product's stock value. */
function productStock(company: Company, serviceId: number, lots: Lot[]): ProductStock {
  const { serviceNo, serviceName, specification, serviceUnit } = products.get(company, serviceId)
  const quantity = quantityOf(lots)
  // The lots may come from one place, while this total covers all of them: 4 out of 10 pieces
  // worth 100 are valued at 40.
  const sumAmount = valueOfPart(quantity, { quantity: onHand(company, { serviceId }), amount: stockValue(company, serviceId) })
  const avgPrice = averagePrice(company, serviceId)
  return { serviceId, serviceNo, serviceName, specification, serviceUnit, quantity, avgPrice, sumAmount }
}

/** Groups lots by a key, leaving out groups without stock. */
const groups = (lots: Lot[], key: (lot: Lot) => unknown) =>
  [...byKey(lots, (lot) => String(key(lot))).values()].filter((group) => quantityOf(group))

const wanted = (company: Company, { keyword }: Body) =>
  new Set(search(products.of(company), keyword, 'serviceName', 'serviceNo').map(({ serviceId }) => serviceId))

post('/api/wareHouse/whInventoryAll/getInventory', (call) => {
  const { company, body } = call
  const { projectId, whId } = body
  const known = wanted(company, body)
  const lots = lotsAt(company, { projectId, whId }).filter(({ serviceId }) => known.has(serviceId))
  const rows = groups(lots, ({ serviceId }) => serviceId)
  // Grouping comes before paging, so a product with many lots is one row and cannot be split
  // between two pages.
  return { list: page(rows, body, (lots) => priced(call, productStock(company, lots[0].serviceId, lots))) }
})

function detail(call: Call, serviceId: number, lots: Lot[]): ProductStockDetail {
  const { company } = call
  // Kept with its amounts, because split divides them. Each output below goes through priced on
  // its own.
  const whole = productStock(company, serviceId, lots)
  // A key may be an array: groups turns [3, 7] into the text 3,7, so lots are merged only if both
  // parts match.
  const split = (key: (lot: Lot) => unknown) => {
    const parts = groups(lots, key)
    // Divides the one total by quantity instead of valuing each part by itself. Three equal parts
    // of 10, each rounded alone, would be 3.33 and add up to only 9.99.
    const amounts = shares(whole.sumAmount ?? 0, parts.map(quantityOf))
    return parts.map((part, index) => priced(call, {
      whName: warehouses.find(company, part[0].whId)?.name ?? '',
      projectName: projects.find(company, part[0].projectId)?.projectName ?? '无项目',
      quantity: quantityOf(part), avgPrice: whole.avgPrice, sumAmount: amounts[index],
    }))
  }
  return {
    ...priced(call, whole),
    attachments: products.get(company, serviceId).fjList,
    inventoryAllList: split(({ whId }) => whId),
    inventoryProjectList: split(({ whId, projectId }) => [whId, projectId]),
  }
}

post('/api/wareHouse/whInventoryAll/getInventoryDetail', READS, (call) => {
  // No warehouse is passed on, so the breakdown covers all warehouses even if the list was
  // filtered by one.
  const { serviceId, projectId } = call.body
  return detail(call, Number(serviceId), lotsAt(call.company, { serviceId, projectId }))
})

/**
 * Values without an id are dropped, so they play no part in comparing or grouping lots.
 */
const idsOf = ({ values }: Lot) => values.map(({ valueId }) => valueId).filter(Boolean)
const valueOf = ({ values }: Lot, type: number) => values.find(({ fieldType }) => fieldType === type)?.valueName

/**
 * Without limits every lot passes, even one that has no such date. As soon as one limit is set,
 * lots without the date are left out. The limits are cut to ten characters, the length of a
 * YYYY-MM-DD day, so a time of day in the filter has no effect.
 */
const inRange = (value: string | undefined, from: unknown, to: unknown) =>
  (!from && !to) || (!!value && between(value, String(from ?? '').slice(0, 10), String(to ?? '').slice(0, 10)))

post('/api/wareHouse/whInventoryAll/getSelectAttribuView', (call) => {
  const { company, body } = call
  const { projectId, whId } = body
  const known = wanted(company, body)
  // Converted to numbers, because includes compares strictly and would not find the text 12 among
  // numeric ids.
  const values = (body.valueAttriList ?? []).filter(Boolean).map(Number)
  // A lot must have attributes and contain all of the chosen values, not just one. If none are
  // chosen, this condition excludes nothing.
  const lots = lotsAt(company, { projectId, whId }).filter((lot) =>
    lot.values.length && known.has(lot.serviceId) && values.every((id: number) => idsOf(lot).includes(id)) &&
    inRange(valueOf(lot, PRODUCED), body.beginProduceTime, body.endProduceTime) &&
    inRange(valueOf(lot, VALID_UNTIL), body.beginValidTime, body.endValidTime))
  // Lots with the same product and value ids become one row, even if they lie in different
  // warehouses.
  const rows = groups(lots, (lot) => [lot.serviceId, ...idsOf(lot)])
  return {
    dataList: page(rows, body, (group): AttributeStock => ({
      ...priced(call, productStock(company, group[0].serviceId, group)),
      attriBuild: attriBuild(group[0].values), valueList: idsOf(group[0]),
    })),
  }
})

post('/api/wareHouse/whInventoryAll/getSelectAttribuViewInfo', READS, (call) => {
  const { company, body } = call
  const { serviceId, projectId, whId } = body
  // Accepts a single id as well as a list. The ids are compared as joined text, so their order
  // matters: 7,12 does not match 12,7. The caller should send the valueList as
  // getSelectAttribuView returned it.
  const wantedIds = [body.valueList ?? []].flat().join()
  const lots = lotsAt(company, { serviceId, projectId, whId }).filter((lot) => idsOf(lot).join() === wantedIds)
  return { ...detail(call, Number(serviceId), lots), attriBuild: attriBuild(lots[0]?.values ?? []) }
})

/** The attribute fields by which stock can be searched. Dates have separate filters. */
post('/api/attri/selectByListField', ({ company }) => ({
  pageInfo: attributeFields.of(company).filter(({ fieldType }) => fieldType <= BATCH || fieldType === SERIAL),
}))

post('/api/attri/getSelectByBatch', ({ company, body }) => {
  const known = lotsAt(company, {}).filter((lot) => valueOf(lot, BATCH))
  // Lots with the same batch number but different dates stay separate. One lot of each group is
  // enough, since only its batch values are shown.
  const rows = groups(known, (lot) => partsOf(lot).map(({ valueId }) => valueId)).map(([lot]) => {
    const list = partsOf(lot)
    // The batch comes first in partsOf, so list[0] is its number. Fields that the lot lacks have
    // the id 0 there and are filtered out of valueList.
    return { batch: list[0].valueName, list, valueList: list.map(({ valueId }) => valueId).filter(Boolean) }
  })
  const { list: pageInfo, isLastPage } = page(search(rows, body.keyword, 'batch'), body)
  return { pageInfo, isLastPage }
})

/** A batch is identified by its number, production date and expiry date, in this order. */
const partsOf = ({ values }: Lot) =>
  [BATCH, PRODUCED, VALID_UNTIL].map((type) =>
    values.find(({ fieldType }) => fieldType === type) ?? { fieldType: type, valueName: '', valueId: 0 } as AttributeValue)

post('/api/attri/getSelectBySerial', ({ company, body }) => {
  // The numbers come from the stored attribute values and not from lots, so stock on hand plays no
  // part in this list.
  const fields = attributeFields.of(company).filter(({ fieldType }) => fieldType === SERIAL).map(({ fieldId }) => fieldId)
  return search(attributeValues.of(company).filter(({ fieldId }) => fields.includes(fieldId)), body.keyword, 'attriValue')
})
