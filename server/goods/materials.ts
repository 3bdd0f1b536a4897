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

/** The stock documents by which a production order takes and returns material, without cancelled ones. */
export const materialDocumentsOf = (company: Company, processId: number) =>
  stockDocuments.of(company).filter((one) =>
    one.processId === processId && stockKinds[one.type].production === 'material' && one.status !== CANCELLED)

/** The material that an order has taken and not returned, by product. */
export function materialsOf(company: Company, processId: number) {
  const ids = new Set(materialDocumentsOf(company, processId).map(({ id }) => id))
  const moved = movements.of(company).filter(({ documentId, takenBack }) => ids.has(documentId) && !takenBack)
  return [...new Set(moved.map(({ serviceId }) => serviceId))].map((serviceId) => {
    const rows = moved.filter((one) => one.serviceId === serviceId)
    return { serviceId, quantity: -quantityOf(rows), amount: -sum(rows, ({ amount }) => amount), rows }
  })
}

const pendingLines = (company: Company, processId: number, direction: Direction, serviceId: number) =>
  materialDocumentsOf(company, processId)
    .filter((one) => one.direction === direction && isOneOf(one.status, WAITING, TO_CONFIRM))
    .flatMap(({ inventoryDetails }) => inventoryDetails.filter((line) => line.serviceId === serviceId))

/** The quantity of a material that was submitted, but is not confirmed yet: taken by the order or returned. */
export const pendingMaterial = (...which: Parameters<typeof pendingLines>) => quantityOf(pendingLines(...which))

/** The material that an order can still return, with its lots. Excludes pending returns. */
export const returnableMaterials = (company: Company, processId: number) =>
  materialsOf(company, processId).flatMap(({ serviceId, quantity: taken, amount: worth, rows }) => {
    const pending = pendingLines(company, processId, IN, serviceId)
    const quantity = new Decimal(taken).minus(quantityOf(pending)).toNumber()
    if (quantity <= 0) return []
    const coming = pending.flatMap(({ id }) => attributesOf(company, id))
    const price = new Decimal(worth).div(taken)
    return [{
      serviceId, quantity, price: price.toDecimalPlaces(4).toNumber(), amount: cents(price.times(quantity)),
      lots: lotsIn(company, rows, coming),
    }]
  })

/** The unit price of returned material: the average price at which the order took it. */
export function priceOfReturn(company: Company, processId: number, serviceId: number) {
  const taken = materialsOf(company, processId).find((one) => one.serviceId === serviceId)
  if (!taken?.quantity) refuse(`${products.find(company, serviceId)?.serviceName ?? '该产品'}没有可退的领料`)
  return new Decimal(taken.amount).div(taken.quantity).toNumber()
}

/** An order cannot return more material than it has taken, pending returns included. */
export function refuseMoreThanTaken(company: Company, { processId, inventoryDetails }: StoredDocument) {
  const taken = materialsOf(company, processId ?? 0)
  for (const serviceId of new Set(inventoryDetails.map((line) => line.serviceId))) {
    const there = new Decimal(taken.find((one) => one.serviceId === serviceId)?.quantity ?? 0)
    if (there.gte(pendingMaterial(company, processId ?? 0, IN, serviceId))) continue
    refuse(`${products.get(company, serviceId).serviceName}的退料数量超出已领数量`)
  }
}
