import Decimal from 'decimal.js'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { OUT } from '../../src/kits/goods/records'
import type { StockMaterial } from '../../src/production/records'
import { nameOf, post, refuseWithoutAccess, type Company } from '../core'
import {
  averagePrice, materialDocumentsOf, materialsOf, pendingMaterial, quantityOf, returnableMaterials, stockDocumentsOf,
  type StoredDocument,
} from '../goods'
import { shownProduct, warehouses } from '../masterdata'
import { billInForce, orders } from './records'

/** The material that an order has taken and can still return. */
const takenBy = (company: Company, processId: number): StockMaterial[] =>
  returnableMaterials(company, processId).map(({ serviceId, lots, ...figures }) => ({
    ...shownProduct(company, serviceId), ...figures, attributeList: lots.map((lot) => ({ ...lot, code: lot.attriBuild })),
  }))

function rowOf(company: Company, document: StoredDocument) {
  const { id, inventoryNo, direction, type, status, amount, createTime, whId, createBy, inventoryDetails } = document
  return {
    id, inventoryNo, direction, type, status, amount, sumAmount: amount, createTime,
    typeName: stockKinds[type].names[direction], whName: warehouses.find(company, whId)?.name ?? '', createUser: nameOf(createBy),
    quantity: quantityOf(inventoryDetails),
  }
}

/** The material and the stock documents of an order, in the format of the app. */
export function goodsOf(company: Company, processId: number) {
  const detailWorkList = stockDocumentsOf(company, processId).map((one) => rowOf(company, one))
  const material = materialDocumentsOf(company, processId).map((one) => rowOf(company, one))
  return { pickingList: takenBy(company, processId), detailList: [...material, ...detailWorkList], detailWorkList }
}

/** The material that an order still needs, according to the bill of materials. */
post('/api/whMaterialsAll/getOneProcessMaterials', (call) => {
  const { company, body } = call
  const { processId, serviceId: made, plannedQuantity } = orders.get(company, body.processId)
  refuseWithoutAccess(call, processId)
  const materials = billInForce(company, made)?.detailList ?? []
  const taken = new Map(materialsOf(company, processId).map(({ serviceId, quantity }) => [serviceId, quantity]))
  const there = new Map(materials.map(({ serviceId }) =>
    [serviceId, new Decimal(taken.get(serviceId) ?? 0).plus(pendingMaterial(company, processId, OUT, serviceId))]))
  // A bill may contain a material twice, so assign the quantity already taken to one line after the other.
  const detailVOList = materials.flatMap(({ serviceId, dosage }) => {
    const needed = new Decimal(dosage).times(plannedQuantity)
    const part = Decimal.min(there.get(serviceId)!, needed)
    there.set(serviceId, there.get(serviceId)!.minus(part))
    const quantity = needed.minus(part).toNumber()
    return quantity > 0 ? [{ ...shownProduct(company, serviceId), quantity, avgPrice: averagePrice(company, serviceId) }] : []
  })
  return { manufactureMaterialsDetailVOList: [], detailVOList }
})
