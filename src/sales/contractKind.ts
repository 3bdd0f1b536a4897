/*
 * Configures the shared contract screens for sales: which fields they show, what each mode locks,
 * how a new line starts and what is added to the body on saving. The shared code calls the
 * functions here with the mode or the current form. They return values and leave the form as it
 * is.
 */
import { difference, product, sum } from '@/components/decimal'
import type { ContractKind, Mode } from '@/kits/contract/kind'
import { saleRow } from '@/kits/contract/kindTable'
import { firstDay } from '@/kits/contract/lines'
import { businessTypeList, CHANGED, RENEWED, RUNNING, SIGNED, WAITING, type LineType } from '@/kits/contract/records'
import { omType } from './api'

/**
 * Being in this table decides two things: the type of the lines, and that the contract is
 * submitted as running. Modes without an entry get `SIGNED` and `WAITING`.
 */
const lineTypes: Partial<Record<Mode, LineType>> = { renew: RENEWED, change: CHANGED }

/** Settings of sales contracts for the screens that they share with purchase contracts. */
export const saleContract: ContractKind = {
  ...saleRow,
  docKind: 'saleContract',
  list: 'Order',
  detail: 'orderInfo',
  creator: 'salesOrderEdit',
  editor: 'editSalesOrder',
  totals: '/api/sys/getSellsOrderTotal',
  registration: {
    header: 'orderAdd', line: 'OrderDetails', terms: 'balanceCondition', partners: 'customer', products: 'productServerList',
    lineType: SIGNED,
  },
  plan: '收款计划',

  fields: [
    'order_type', 'sells_order_abstract', 'suser_id', 'related_id', 'sub_id', 'sign_time', 'amount', 'taxRate',
    'sells_order_no', 'project_id_sales', 'project_group', 'dept_id',
  ],
  cells: (mode) => [
    'order_type', 'sells_order_no',
    ...(mode === 'new' ? ['project_id_sales', 'project_group'] : ['project_group', 'project_id_sales']),
    'sells_order_abstract', 'suser_id', 'dept_id', 'related_id', 'sub_id', 'sign_time',
  ],
  lineFields: [
    'service_id', 'quantity', 'price', 'sumAll', 'tupian', 'discountRate', 'taxRate', 'create_time', 'unit', 'yjr', 'note1',
    'note2', 'service_no',
  ],
  unique: ['sells_order_no', 'sells_order_abstract', 'project_id_sales'],
  locks: {
    withdraw: ['draft'],
    change: [
      'order_type', 'sells_order_no', 'suser_id', 'related_id', 'sub_id', 'taxRate', 'options', 'lines', 'agreed', 'stored',
      'draft',
    ],
    renew: [
      'sells_order_no', 'sells_order_abstract', 'suser_id', 'related_id', 'sub_id', 'sign_time', 'taxRate', 'lines', 'plan',
      'draft',
    ],
  },

  // If the request yields no rows, the result stays undefined instead of becoming an empty list.
  types: async () => (await omType())?.map(({ categoryName: text, categoryId: value }) => ({ text, value })),
  products: { showZT: 1 },

  lineTypes: businessTypeList,
  lineType: (mode) => lineTypes[mode] ?? SIGNED,
  // A header field keeps its text in `code` and its id in `value`; a date such as `sign_time` is
  // in `code`. The seller thus fills both `yjr` and `realName`.
  newLine: ({ suser_id: seller, sign_time: signed }) => ({
    discountRate: 1, createTime: firstDay(String(signed.code)), yjr: seller.value, realName: String(seller.code), note2: 0,
  }),
  linesFollowSigning: true,
  submitted: (mode) => (lineTypes[mode] ? RUNNING : WAITING),
  // The cost fields are sent just for a contract with lines. With quantity 2, price 100 and a
  // total of 180, `costSum` is 180 and `costMoney` 200 − 180 = 20.
  body({ autoCreateProject, withLines, devo }, total) {
    if (!withLines) return { autoCreateProject }
    const full = sum(devo.map(({ quantity, price }) => product(quantity, price)))
    return { autoCreateProject, costSum: total, costMoney: difference(full, total) }
  },
  question({ devo }) {
    // `Number` makes "0.13" and 0.13 one rate, so that a mere difference in type doesn't raise the
    // question. One rate, or no lines, gives `false`.
    const rates = new Set(devo.map(({ taxRate }) => Number(taxRate)))
    return rates.size > 1 && '该合同存在多个税率，将会拆分为多个合同，原合同将作为一个项目组并关联拆分之后的合同'
  },
}
