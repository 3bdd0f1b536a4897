import Decimal from 'decimal.js'
import { BATCH, PRODUCED, SERIAL, VALID_UNTIL } from '../../src/kits/attributes/records'
import type { AttributeStock, ProductStock, ProductStockDetail } from '../../src/stock/records'
import { between, cents, page, post, search, shares, type Body, type Company } from '../core'
import {
  attributeFields, attributeValues, attriBuild, averagePrice, lotsAt, onHand, quantityOf, stockValue, type AttributeValue,
  type Lot,
} from '../goods'
import { products, warehouses } from '../masterdata'
import { projects } from '../projects'

const READS = 'wh:query:view'

/** Some of a product, with its share of what all of it is worth. */
function productStock(company: Company, serviceId: number, lots: Lot[]): ProductStock {
  const { serviceNo, serviceName, specification, serviceUnit } = products.get(company, serviceId)
  const [quantity, all] = [quantityOf(lots), onHand(company, { serviceId })]
  const sumAmount = all ? cents(new Decimal(stockValue(company, serviceId)).times(quantity).div(all)) : 0
  const avgPrice = averagePrice(company, serviceId)
  return { serviceId, serviceNo, serviceName, specification, serviceUnit, quantity, avgPrice, sumAmount }
}

/** Lots that belong together, in the order in which the first of each came in. */
function groups(lots: Lot[], key: (lot: Lot) => unknown) {
  const found = new Map<string, Lot[]>()
  for (const lot of lots) {
    const name = String(key(lot))
    found.set(name, [...(found.get(name) ?? []), lot])
  }
  return [...found.values()].filter((group) => quantityOf(group))
}

const wanted = (company: Company, { keyword }: Body) =>
  new Set(search(products.of(company), keyword, 'serviceName', 'serviceNo').map(({ serviceId }) => serviceId))

post('/api/wareHouse/whInventoryAll/getInventory', ({ company, body }) => {
  const { projectId, whId } = body
  const known = wanted(company, body)
  const lots = lotsAt(company, { projectId, whId }).filter(({ serviceId }) => known.has(serviceId))
  const rows = groups(lots, ({ serviceId }) => serviceId)
  return { list: page(rows, body, (lots) => productStock(company, lots[0].serviceId, lots)) }
})

function detail(company: Company, serviceId: number, lots: Lot[]): ProductStockDetail {
  const whole = productStock(company, serviceId, lots)
  const split = (key: (lot: Lot) => unknown) => {
    const parts = groups(lots, key)
    const amounts = shares(whole.sumAmount, parts.map(quantityOf))
    return parts.map((part, index) => ({
      whName: warehouses.find(company, part[0].whId)?.name ?? '',
      projectName: projects.find(company, part[0].projectId)?.projectName ?? '无项目',
      quantity: quantityOf(part), avgPrice: whole.avgPrice, sumAmount: amounts[index],
    }))
  }
  return {
    ...whole,
    attachments: products.get(company, serviceId).fjList,
    inventoryAllList: split(({ whId }) => whId),
    inventoryProjectList: split(({ whId, projectId }) => [whId, projectId]),
  }
}

post('/api/wareHouse/whInventoryAll/getInventoryDetail', READS, ({ company, body }) => {
  const { serviceId, projectId } = body
  return detail(company, Number(serviceId), lotsAt(company, { serviceId, projectId }))
})

const idsOf = ({ values }: Lot) => values.map(({ valueId }) => valueId).filter(Boolean)
const valueOf = ({ values }: Lot, type: number) => values.find(({ fieldType }) => fieldType === type)?.valueName

const inRange = (value: string | undefined, from: unknown, to: unknown) =>
  (!from && !to) || (!!value && between(value, String(from ?? '').slice(0, 10), String(to ?? '').slice(0, 10)))

post('/api/wareHouse/whInventoryAll/getSelectAttribuView', ({ company, body }) => {
  const { projectId, whId } = body
  const known = wanted(company, body)
  const values = (body.valueAttriList ?? []).filter(Boolean).map(Number)
  const lots = lotsAt(company, { projectId, whId }).filter((lot) =>
    lot.values.length && known.has(lot.serviceId) && values.every((id: number) => idsOf(lot).includes(id)) &&
    inRange(valueOf(lot, PRODUCED), body.beginProduceTime, body.endProduceTime) &&
    inRange(valueOf(lot, VALID_UNTIL), body.beginValidTime, body.endValidTime))
  const rows = groups(lots, (lot) => [lot.serviceId, ...idsOf(lot)])
  return {
    dataList: page(rows, body, (group): AttributeStock => ({
      ...productStock(company, group[0].serviceId, group), attriBuild: attriBuild(group[0].values), valueList: idsOf(group[0]),
    })),
  }
})

post('/api/wareHouse/whInventoryAll/getSelectAttribuViewInfo', READS, ({ company, body }) => {
  const { serviceId, projectId, whId } = body
  const asked = [body.valueList ?? []].flat().join()
  const lots = lotsAt(company, { serviceId, projectId, whId }).filter((lot) => idsOf(lot).join() === asked)
  return { ...detail(company, Number(serviceId), lots), attriBuild: attriBuild(lots[0]?.values ?? []) }
})

/** The fields by which stock can be searched; dates have filters of their own. */
post('/api/attri/selectByListField', ({ company }) => ({
  pageInfo: attributeFields.of(company).filter(({ fieldType }) => fieldType <= BATCH || fieldType === SERIAL),
}))

post('/api/attri/getSelectByBatch', ({ company, body }) => {
  const known = lotsAt(company, {}).filter((lot) => valueOf(lot, BATCH))
  const rows = groups(known, (lot) => partsOf(lot).map(({ valueId }) => valueId)).map(([lot]) => {
    const list = partsOf(lot)
    return { batch: list[0].valueName, list, valueList: list.map(({ valueId }) => valueId).filter(Boolean) }
  })
  const { list: pageInfo, isLastPage } = page(search(rows, body.keyword, 'batch'), body)
  return { pageInfo, isLastPage }
})

/** A batch is told by its number and its two dates, in this order. */
const partsOf = ({ values }: Lot) =>
  [BATCH, PRODUCED, VALID_UNTIL].map((type) =>
    values.find(({ fieldType }) => fieldType === type) ?? { fieldType: type, valueName: '', valueId: 0 } as AttributeValue)

post('/api/attri/getSelectBySerial', ({ company, body }) => {
  const fields = attributeFields.of(company).filter(({ fieldType }) => fieldType === SERIAL).map(({ fieldId }) => fieldId)
  return search(attributeValues.of(company).filter(({ fieldId }) => fields.includes(fieldId)), body.keyword, 'attriValue')
})
