import Decimal from 'decimal.js'
import { stockKinds } from '../../src/stock/kindTable'
import { CANCELLED, IN, TO_CONFIRM, WAITING, type Direction } from '../../src/stock/records'
import { refuse, sum, type Company } from '../core'
import { products } from '../masterdata'
import { stockDocuments, type StoredDocument } from './documents'
import { lotsIn, movements, quantityOf } from './ledger'

/** The documents by which a production order takes material and gives it back. */
export const materialDocumentsOf = (company: Company, processId: number) =>
  stockDocuments.of(company).filter((one) =>
    one.processId === processId && stockKinds[one.type].production === 'material' && one.status !== CANCELLED)

/** The material that an order has taken and not given back, by product, with its lots. */
export function materialsOf(company: Company, processId: number) {
  const ids = new Set(materialDocumentsOf(company, processId).map(({ id }) => id))
  const moved = movements.of(company).filter(({ documentId, takenBack }) => ids.has(documentId) && !takenBack)
  return [...new Set(moved.map(({ serviceId }) => serviceId))].map((serviceId) => {
    const rows = moved.filter((one) => one.serviceId === serviceId)
    return { serviceId, quantity: -quantityOf(rows), amount: -sum(rows, ({ amount }) => amount), lots: lotsIn(company, rows) }
  })
}

/** How much of a material is on its way to an order, or back: submitted, and not confirmed yet. */
export const materialMoving = (company: Company, processId: number, direction: Direction, serviceId: number) =>
  quantityOf(materialDocumentsOf(company, processId)
    .filter((one) => one.direction === direction && [WAITING, TO_CONFIRM].includes(one.status))
    .flatMap(({ inventoryDetails }) => inventoryDetails.filter((line) => line.serviceId === serviceId)))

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
