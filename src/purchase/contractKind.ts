/*
 * Supplies the purchase side of the contract screens as two `ContractKind` objects.
 * `purchaseContract` holds the route names, fields, locks and line rules, and can exchange the
 * products of a contract for their materials. `purchaseForSale` inherits all of that but has its
 * own `read`, which turns a sales contract into a purchase draft, and it switches the exchange for
 * materials off. Both ways of making lines go through `priced`, so that amount and tax are
 * calculated alike.
 */
import { fixed, product, sum, taxSplit } from '@/components/decimal'
import { readContract } from '@/kits/contract/api'
import type { ContractKind } from '@/kits/contract/kind'
import { purchaseRow } from '@/kits/contract/kindTable'
import { RENEWED, SALES, SIGNED, WAITING, type SellsOrder, type SellsOrderDetail } from '@/kits/contract/records'
import { dateFormat } from '@/shell/format'
import { recordOf } from '@/shell/http'
import { useSession } from '@/shell/session'
import { contractTypes, listMaterial } from './api'
import { wantsMaterials } from './materials'
import type { Material } from './records'

/** Sets quantity and price of a line, and calculates its amount and tax. */
function priced<Line extends { taxRate: number | string }>(line: Line, quantity: number, price: number) {
  // The tax is taken out of the rounded amount, not added to it. For 3 pieces at 1.5 with a rate
  // of 0.13 the amount is '4.50' and the tax 4.5 - 4.5 / 1.13 = 0.52.
  const amount = fixed(product(quantity, price))
  return { ...line, quantity, price, amount, tax: taxSplit(amount, line.taxRate).tax }
}

/**
 * Takes `dosage` and `cost` out of the material, so that the line carries them only as `quantity`
 * and `price`.
 */
const lineOf = ({ dosage, cost, ...material }: Material): SellsOrderDetail => priced(material, dosage, cost)

/** Settings of purchase contracts for the screens that they share with sales contracts. */
export const purchaseContract: ContractKind = {
  ...purchaseRow,
  docKind: 'purchaseContract',
  list: 'procurementOrder',
  detail: 'procurementInfo',
  creator: 'purchaseNewOrder',
  editor: 'purchaseEditOrder',
  totals: '/api/sys/getPurchaseOrderTotal',
  registration: {
    header: 'procurementAdd', line: 'procurementDetails', terms: 'balanceConditionPro', partners: 'supplier',
    products: 'preductServerList', lineType: RENEWED,
  },
  plan: '付款计划',

  fields: [
    'order_type', 'sells_order_abstract', 'suser_id', 'related_id', 'sub_id', 'sign_time', 'amount', 'taxRate',
    'sells_order_no', 'project_id', 'delivery_time',
  ],
  cells: () => [
    'order_type', 'sells_order_no', 'sells_order_abstract', 'suser_id', 'project_id', 'related_id', 'sub_id', 'sign_time',
    'delivery_time',
  ],
  lineFields: [
    'service_id', 'quantity', 'price', 'sumAll', 'tupian', 'taxRate', 'create_time', 'unit', 'note1', 'endTime', 'tax',
    'service_no',
  ],
  unique: ['sells_order_no'],
  locks: {
    withdraw: ['marked', 'draft'],
    change: ['order_type', 'suser_id', 'project_id', 'related_id', 'sub_id', 'taxRate', 'options', 'lines', 'stored'],
    renew: ['related_id', 'lines'],
  },

  // Keeps the order of the types, because the first one is the default. The result is undefined if
  // no types were returned.
  types: async () => (await contractTypes())?.map(({ typeName: text, typeId: value }) => ({ text, value })),
  products: { cg: 2, showZT: 1, projectId: -1 },

  async replaceLines(soId, latest) {
    const materials = await latest(listMaterial(soId))
    // The user is asked only if there are materials. An empty list, a failed request and a refusal
    // all give undefined, which leaves the lines of the contract as they are.
    return materials?.length && (await wantsMaterials()) ? materials.map(lineOf) : undefined
  },
  lineTypes: [{ text: '新签', value: SIGNED }, { text: '续购', value: RENEWED }],
  // A function, so that each new line gets the date on which it is added.
  newLine: () => ({ createTime: dateFormat(new Date()), endTime: dateFormat(new Date()) }),

  submitted: () => WAITING,
}

/** A new purchase contract for the lines of a sales contract, at their purchase prices. */
export const purchaseForSale: ContractKind = {
  ...purchaseContract,
  replaceLines: undefined,
  async read(soId) {
    // Neither request needs the result of the other, so they run together.
    const [answer, types] = await Promise.all([readContract(soId, { docType: SALES }), purchaseContract.types()])
    const sale = recordOf<SellsOrder>(answer.data)
    // Without a contract the answer goes back unchanged, which keeps its status and message for
    // the caller.
    if (!sale) return answer
    const { id, realName } = useSession().currentUser
    const today = dateFormat(new Date())
    // `detailId` belongs to the line of the sales contract and must not be sent with the new one.
    // The dates are set after the spread to override those of the sale. A missing purchase price
    // counts as 0.
    const devo = sale.devo.map(({ detailId: _line, ...line }) =>
      ({ ...priced(line, line.quantity, line.purchasePrice ?? 0), createTime: today, endTime: today }))
    // Only these fields are copied from the sale. Its partner is left out, so the supplier starts
    // empty, and the amount is summed from the new lines because the sale's own amount is at
    // selling prices.
    const { sellsOrderId, sellsOrderAbstract, projectId, projectName } = sale
    const draft: Partial<SellsOrder> = {
      sellsOrderId, projectId, projectName, sellsOrderAbstract: `采购${sellsOrderAbstract ?? ''}`, orderType: types?.[0]?.value,
      categoryName: types?.[0]?.text, suserId: id, userName: realName, signTime: today, deliveryTime: today, taxRate: 0, devo,
      amount: sum(devo.map(({ amount }) => amount)), sevo: [], definedList: [],
    }
    return { ...answer, data: draft as SellsOrder }
  },
}
