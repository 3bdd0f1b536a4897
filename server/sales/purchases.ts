/** Stock-in, payments and prepayments of purchase contracts, and purchase drafts for the needs of sales contracts. */
import { SIGNED, type OmDocType } from '../../src/kits/contract/records'
import { CONFIRMED } from '../../src/kits/money/records'
import { TypeGroup } from '../../src/masterdata/records'
import {
  cents, debts, entries, docKindOf, now, numberOf, post, refuse, sum, type Body, type Call, type Company,
} from '../core'
import { fulfilled, onHand } from '../goods'
import { documentTypes, products } from '../masterdata'
import { beingMade, partsOf } from '../production/records'
import { approvalOf } from './contracts'
import { contracts, PURCHASES, readsContract, RUNNING, SALES, type Contract, type Line } from './records'
import { moneyOn } from './money'
import { save } from './save'

// Compares ordered and received goods for each line, valued at the contract price. Of 10 ordered
// at 20 with 4 received, 6 are open and the amount is 80.
post('/api/om/warehousingSituation', readsContract, ({ company, body }) => ({
  detail: contracts.get(company, body.sellsOrderId).devo.map((line) => {
    const { detailId, serviceName, specification, price } = line
    const quantity = fulfilled(company, detailId)
    // Receiving more than ordered leaves 0 open, not a negative quantity.
    const unQuantity = Math.max(line.quantity - quantity, 0)
    return { serviceName, specification, price, quantity, unQuantity, amount: cents(quantity * price) }
  }),
}))

/**
 * Values of `referType` by document kind. Kinds that are not listed, and payments that settle no
 * document, get undefined.
 */
const references: Record<string, number> = { expense: 2, otherExpense: 2, advance: 3 }

/** Payments for a contract and refunds by its supplier, with one row for each document that they settle. */
post('/api/fs/getCGFKDetail', readsContract, ({ company, body }) => {
  const contractId = Number(body.sellsOrderId)
  return moneyOn(company, contractId).flatMap(({ id, time, documentNo, kind }) => {
    // Only paid entries are read, so a document that has just received entries on this contract
    // yields no row.
    const paid = entries(company, 'paid', {}, { contractId, documentId: id })
    // Entries without `settles` are grouped under 0, here and in the filter below; the two
    // defaults must stay the same. A payment with 300 for document 7 and 200 for none gives two
    // rows.
    return [...new Set(paid.map(({ settles }) => settles))].flatMap((referId = 0) => {
      const amount = sum(paid.filter(({ settles = 0 }) => settles === referId), (entry) => entry.amount)
      // Entries that cancel each other out give no row. The sign is dropped from `subAmount`, so
      // `isPay` has to tell payments from other documents.
      return amount === 0 ? [] : {
        orderNo: documentNo, subAmount: Math.abs(amount), paymentDate: time, status: CONFIRMED, isPay: kind === 'payment',
        receivPayId: id, referId, referNo: numberOf(company, referId), referType: references[docKindOf(referId) ?? ''],
      }
    })
  })
})

/** Prepayments on a contract that are not paid yet. */
post('/api/om/purchaseLoanNotPay', readsContract, ({ company, body }) =>
  debts(company, 'advance').filter(({ contractId }) => contractId === Number(body.sellsOrderId)).map((one) => ({
    loanId: one.documentId, loanNo: one.documentNo, amount: one.amount,
  })),
)

/** The materials for the products of a contract, from the bills of materials in force. */
post('/api/om/listMaterial', readsContract, ({ company, body }) =>
  contracts.get(company, body.sellsOrderId).devo.flatMap((line) =>
    partsOf(company, line.serviceId).map((part) => {
      const { serviceId, serviceName, serviceNo, specification, serviceUnit: unit, cost, taxRatio: taxRate } = part
      const { note1, createTime, quantity } = line
      // The dosage is per unit of the product: 1.5 for a line of 4 units gives 6. A material used
      // by several lines is listed once for each, not added up.
      const dosage = cents(part.dosage * quantity)
      return { serviceId, serviceName, serviceNo, specification, unit, cost, taxRate, dosage, note1, createTime }
    })),
)

/** The lines of all running contracts of one kind. */
const runningLines = (company: Company, docType: OmDocType, except?: Contract) =>
  contracts.of(company).filter((one) => one.docType === docType && one.status === RUNNING && one !== except)
    .flatMap(({ devo }) => devo)

/** The products that a sales contract needs, with the available stock. The flags choose the quantities that count for it. */
post('/api/om/changePurchase', 'om:purchase:add', ({ company, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  // The contract itself is left out of the sold lines, since its own demand would otherwise reduce
  // the stock meant to cover it.
  const [bought, sold] = [runningLines(company, PURCHASES), runningLines(company, SALES, contract)]
  return contract.devo.map(({ detailId, serviceId, quantity }) => {
    const { serviceName, serviceNo, specification, serviceUnit, cost, openAttri } = products.get(company, serviceId)
    const whStock = onHand(company, { serviceId })
    // Quantities that are only held by submitted documents have not moved yet.
    const toMove = (lines: Line[]) => sum(lines.filter((line) => line.serviceId === serviceId), (line) =>
      Math.max(line.quantity - fulfilled(company, line.detailId), 0))
    // With all flags set, 10 in stock, 5 to arrive, 3 being made and 8 due elsewhere give 10. The
    // result is negative if other contracts need more than there is.
    const inTransit = cents(
      (body.quantityFlag ? whStock : 0) +
      (body.inTransitFlag ? toMove(bought) : 0) +
      (body.plannedQuantityFlag ? beingMade(company, serviceId) : 0) -
      (body.recordUndeliverUnitFlag ? toMove(sold) : 0))
    return {
      detailId, sellsOrderId: contract.sellsOrderId, serviceId, serviceName, serviceNo, specification, serviceUnit, cost,
      openAttri, quantity, whStock, inTransit,
    }
  })
})

/**
 * Saves the rows of one supplier as a purchase contract. Rows can carry the `detailId` of a sales
 * line, as `changePurchase` returns it, so it is removed. The contract has no tax rate of its own;
 * each line takes that of its product.
 */
function draftFor(call: Call, sale: Contract | undefined, relatedId: number, rows: Body[]) {
  const contract = save(call, {
    docType: PURCHASES,
    relatedId,
    sellsOrderAbstract: sale && `采购${sale.sellsOrderAbstract}`,
    orderType: documentTypes.of(call.company).find(({ docTypeId }) => docTypeId === TypeGroup.PURCHASE_CONTRACTS)?.typeId,
    signTime: now(),
    deliveryTime: now(),
    projectId: sale?.projectId,
    taxRate: null,
    devo: rows.map(({ detailId: _line, ...row }) => ({
      ...row, taxRate: products.get(call.company, row.serviceId).taxRatio, note1: SIGNED, createTime: now(), endTime: now(),
    })),
  })
  // `purchasesFor` finds the contract by this link once it is signed. It is set before `keep`
  // receives the contract, and stays undefined if no sales contract was found.
  contract.saleContractId = sale?.sellsOrderId
  approvalOf(contract).keep(call, contract)
}

/** Creates one draft contract for each supplier. */
post('/api/om/generatePurchaseOrder', 'om:purchase:add', (call) => {
  const rows: Body[] = call.body.devo ?? []
  // The first row that names a sales contract decides for all drafts of the request.
  const sale = contracts.find(call.company, rows.find(({ sellsOrderId }) => sellsOrderId)?.sellsOrderId)
  const missing = rows.find(({ relatedId }) => !relatedId)
  // Checked for all rows before the first draft is saved, so a refusal leaves nothing half done.
  if (missing) refuse(`请为“${missing.serviceName}”选择供应商`)
  // Ids are compared as numbers, so 7 and '7' are one supplier. Rows for 7, 9 and 7 give two
  // drafts, with two lines and one; no rows give none.
  for (const relatedId of new Set(rows.map((row) => Number(row.relatedId)))) {
    draftFor(call, sale, relatedId, rows.filter((row) => Number(row.relatedId) === relatedId))
  }
})
