/*
 * Moves material, money and finished goods for demo orders, using the same requests as the app.
 * Taking material and moving goods each create a stock document, which `processUpTo` then approves
 * and confirms or rejects until it has the wanted status. The date comes from `now()`, so callers
 * choose it by wrapping the call in `at`.
 */
import { SERIAL } from '../../src/kits/attributes/records'
import { MATERIAL, OUT } from '../../src/kits/goods/records'
import { many, now, perform, type Company, type Employee } from '../core'
import { approvalOf, fieldsOf, freeLots, quantityOf, stockDocuments, stockDocumentsOf, type StoredDocument } from '../goods'
import { documentTypes, EMPLOYEE, warehouses } from '../masterdata'
import type { Order } from './records'

const STOCK = '/api/wareHouse/whInventoryAll'

/** The status in which a demo document ends. */
export type End = 'waiting' | 'toConfirm' | 'confirmed' | 'refused'

/** Processes a submitted stock document up to the status `end`. */
function processUpTo(company: Company, keeper: Employee, document: StoredDocument, end: End) {
  // Approval comes first for every other end. With `toConfirm` nothing follows it, so the document
  // stays with the warehouse keeper.
  if (end === 'waiting') return
  approvalOf(document).agree(company, document)
  const { id } = document
  if (end === 'confirmed') perform(company, keeper, `${STOCK}/confirm`, { id })
  if (end === 'refused') perform(company, keeper, `${STOCK}/reject`, { id, rejectReason: '外观有划伤，请返修后再入库' })
}

/** Takes material for an order, but leaves at least half of the stock for others. */
export function takeMaterial(company: Company, keeper: Employee, { processId }: Order, end: End = 'confirmed') {
  // The first warehouse supplies the material; finished goods use the second, as in `moveProduct`.
  const [{ id: whId }] = warehouses.of(company)
  const { detailVOList } = perform<{ detailVOList: { serviceId: number; quantity: number; openAttri: number }[] }>(
    company, keeper, '/api/whMaterialsAll/getOneProcessMaterials', { processId },
  )
  const inventoryDetails = detailVOList.flatMap(({ serviceId, quantity: needed, openAttri }) => {
    const lots = freeLots(company, { serviceId, whId }).reverse()
    // With 50 in stock and 24 needed, floor((50 - 10) / 2) allows 20. A stock of 11 allows 0, and
    // the material is skipped.
    const quantity = Math.min(needed, Math.floor((quantityOf(lots) - 10) / 2))
    if (quantity <= 0) return []
    let open = quantity
    // Spreads the quantity over the lots in turn: 20 over lots of 15 and 10 takes 15 and 5. Lots
    // that give nothing are dropped.
    const attributeList = lots.flatMap(({ quantity: there, values: list }) => {
      const part = Math.min(open, there)
      open -= part
      return part > 0 ? [{ quantity: part, list }] : []
    })
    return [{ serviceId, quantity, ...(openAttri && { attributeList }) }]
  })
  // If the stock allows nothing at all, no document is created and the order goes without
  // material.
  if (!inventoryDetails.length) return
  const id = perform<number>(company, keeper, `${STOCK}/outStorage`, {
    type: MATERIAL, direction: OUT, processId, whId, inventoryDetails, createTime: now(), operatorId: keeper.id,
    payeeId: keeper.id, payeeType: EMPLOYEE,
  })
  processUpTo(company, keeper, stockDocuments.get(company, id), end)
}

export function spend(company: Company, keeper: Employee, { processId }: Order, typeName: string, amount: number) {
  const expensesType = documentTypes.of(company).find((type) => type.typeName === typeName)?.typeId
  perform(company, keeper, '/api/es/addExpenditureRecord', { processId, expensesType, amount, expensesDate: now(), status: 1 })
}

/** Finishes or reworks an order, and moves its goods. */
export function moveProduct(company: Company, keeper: Employee, order: Order, operatingType: number, end: End) {
  const { processId, serviceId, plannedQuantity, processNo } = order
  const [, { id: whId }] = warehouses.of(company)
  const fields = fieldsOf(company, serviceId)
  // For products with attributes, each piece gets its own row with a serial number made from the
  // order number, such as -1 to -3 for three pieces. A rework ignores these rows and the
  // warehouse, and takes both from the stock-in.
  perform(company, keeper, '/api/sys/whManufactureAll/operating', {
    processId, operatingType, operatorId: keeper.id, whId, actualQuantity: plannedQuantity, completeTime: now(),
    attributeList: fields.length ? many(plannedQuantity, (index) => ({
      quantity: 1,
      list: fields.filter(({ fieldType }) => fieldType === SERIAL)
        .map(({ fieldId }) => ({ fieldId, valueName: `${processNo}-${index + 1}` })),
    })) : undefined,
  })
  // The reply carries no document id, so the new document is found as the last one of the order.
  const made = stockDocumentsOf(company, processId)
  processUpTo(company, keeper, made[made.length - 1], end)
}
