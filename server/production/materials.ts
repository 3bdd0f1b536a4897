import Decimal from 'decimal.js'
import type { StockMaterial } from '../../src/production/records'
import { stockKinds } from '../../src/stock/kindTable'
import { OUT } from '../../src/stock/records'
import { nameOf, post, refuseStrangers, type Company } from '../core'
import {
  averagePrice, materialDocumentsOf, materialMoving, materialsOf, quantityOf, stockDocumentsOf, type StoredDocument,
} from '../goods'
import { shownProduct, warehouses } from '../masterdata'
import { billInForce, orders } from './records'

/** What an order has taken and not given back, with the lots that can still come back. */
const takenBy = (company: Company, processId: number): StockMaterial[] =>
  materialsOf(company, processId).filter(({ quantity }) => quantity > 0).map(({ serviceId, quantity, amount, lots }) => ({
    ...shownProduct(company, serviceId), quantity, amount,
    price: new Decimal(amount).div(quantity).toDecimalPlaces(4).toNumber(),
    attributeList: lots.map((lot) => ({ ...lot, code: lot.attriBuild })),
  }))

function rowOf(company: Company, document: StoredDocument) {
  const { id, inventoryNo, direction, type, status, amount, createTime, whId, createBy, inventoryDetails } = document
  return {
    id, inventoryNo, direction, type, status, amount, sumAmount: amount, createTime,
    typeName: stockKinds[type].names[direction], whName: warehouses.find(company, whId)?.name ?? '', createUser: nameOf(createBy),
    quantity: quantityOf(inventoryDetails),
  }
}

/** The goods that have moved for an order, and the documents by which they did. */
export function goodsOf(company: Company, processId: number) {
  const detailWorkList = stockDocumentsOf(company, processId).map((one) => rowOf(company, one))
  const material = materialDocumentsOf(company, processId).map((one) => rowOf(company, one))
  return { pickingList: takenBy(company, processId), detailList: [...material, ...detailWorkList], detailWorkList }
}

/** What an order still needs by the bill of its product. */
post('/api/whMaterialsAll/getOneProcessMaterials', (call) => {
  const { company, body } = call
  const { processId, serviceId: made, plannedQuantity } = orders.get(company, body.processId)
  refuseStrangers(call, processId)
  const taken = materialsOf(company, processId)
  const detailVOList = (billInForce(company, made)?.detailList ?? []).flatMap(({ serviceId, dosage }) => {
    const quantity = new Decimal(dosage).times(plannedQuantity)
      .minus(taken.find((one) => one.serviceId === serviceId)?.quantity ?? 0)
      .minus(materialMoving(company, processId, OUT, serviceId)).toNumber()
    return quantity > 0 ? [{ ...shownProduct(company, serviceId), quantity, avgPrice: averagePrice(company, serviceId) }] : []
  })
  return { manufactureMaterialsDetailVOList: [], detailVOList }
})
