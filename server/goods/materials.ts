import Decimal from 'decimal.js'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { IN, type Direction } from '../../src/kits/goods/records'
import { isOneOf } from '../../src/shell/status'
import { CANCELLED, TO_CONFIRM, WAITING } from '../../src/stock/records'
import { cents, refuse, sum, type Company } from '../core'
import { products } from '../masterdata'
import { attributesOf } from './attributes'
import { stockDocuments, type StoredDocument } from './documents'
import { lotsIn, movements, quantityOf } from './stock'

/** The documents by which a production order takes material and gives it back. */
export const materialDocumentsOf = (company: Company, processId: number) =>
  stockDocuments.of(company).filter((one) =>
    one.processId === processId && stockKinds[one.type].production === 'material' && one.status !== CANCELLED)

/** The material that an order has taken and not given back, by product. */
export function materialsOf(company: Company, processId: number) {
  const ids = new Set(materialDocumentsOf(company, processId).map(({ id }) => id))
  const moved = movements.of(company).filter(({ documentId, takenBack }) => ids.has(documentId) && !takenBack)
  return [...new Set(moved.map(({ serviceId }) => serviceId))].map((serviceId) => {
    const rows = moved.filter((one) => one.serviceId === serviceId)
    return { serviceId, quantity: -quantityOf(rows), amount: -sum(rows, ({ amount }) => amount), rows }
  })
}

const onTheirWay = (company: Company, processId: number, direction: Direction, serviceId: number) =>
  materialDocumentsOf(company, processId)
    .filter((one) => one.direction === direction && isOneOf(one.status, WAITING, TO_CONFIRM))
    .flatMap(({ inventoryDetails }) => inventoryDetails.filter((line) => line.serviceId === serviceId))

/** How much of a material is on its way to an order, or back: submitted, and not confirmed yet. */
export const materialMoving = (...which: Parameters<typeof onTheirWay>) => quantityOf(onTheirWay(...which))

/** The material that an order can still give back, with its lots: what is on its way back already is not. */
export const returnableMaterials = (company: Company, processId: number) =>
  materialsOf(company, processId).flatMap(({ serviceId, quantity: taken, amount: worth, rows }) => {
    const back = onTheirWay(company, processId, IN, serviceId)
    const quantity = new Decimal(taken).minus(quantityOf(back)).toNumber()
    if (quantity <= 0) return []
    const coming = back.flatMap(({ id }) => attributesOf(company, id))
    const price = new Decimal(worth).div(taken)
    return [{
      serviceId, quantity, price: price.toDecimalPlaces(4).toNumber(), amount: cents(price.times(quantity)),
      lots: lotsIn(company, rows, coming),
    }]
  })

/** What a piece of material is worth that comes back: as much as it was when the order took it. */
export function priceOfReturn(company: Company, processId: number, serviceId: number) {
  const taken = materialsOf(company, processId).find((one) => one.serviceId === serviceId)
  if (!taken?.quantity) refuse(`${products.find(company, serviceId)?.serviceName ?? '该产品'}没有可退的领料`)
  return new Decimal(taken.amount).div(taken.quantity).toNumber()
}

/** An order gives back no more than it has taken, all documents on their way together. */
export function refuseMoreThanTaken(company: Company, { processId, inventoryDetails }: StoredDocument) {
  const taken = materialsOf(company, processId ?? 0)
  for (const serviceId of new Set(inventoryDetails.map((line) => line.serviceId))) {
    const there = new Decimal(taken.find((one) => one.serviceId === serviceId)?.quantity ?? 0)
    if (there.gte(materialMoving(company, processId ?? 0, IN, serviceId))) continue
    refuse(`${products.get(company, serviceId).serviceName}的退料数量超出已领数量`)
  }
}
