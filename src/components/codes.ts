import { reactive } from 'vue'
import { moneyFormat } from '@/shell/format'

/** A record with its first values; given ones lie over them, also those that the template does not know. */
const template =
  <T extends object>(first: () => T) =>
  <G extends object>(given = {} as G) => ({ ...first(), ...given })

/** The empty text in each of these fields. */
const empty = <K extends string>(...fields: K[]) =>
  Object.fromEntries(fields.map((field) => [field, ''])) as Record<K, string>

/** How a contract line came about; kept in its `note1`. */
export const businessTypeList = [
  { text: '新签', value: 1 },
  { text: '续费', value: 2 },
  { text: '变更', value: 3 },
]

export const contractLine = template(() => ({
  ...empty(
    'note1', 'note2', 'yjr', 'realName', 'serviceId', 'amount', 'quantity', 'taxRate', 'tax', 'unit', 'price',
    'untaxPrice', 'untaxAmount', 'createTime', 'key',
  ),
  isChanged: '0',
}))

/** The rates of products. Documents take those that the company keeps. */
export const taxRateList = [0, 3, 5, 6, 7, 8, 9, 10, 11, 13, 16, 17].map((percent) => ({
  text: `${percent}%`,
  value: percent / 100,
}))

export const incomeInvoice = template(() => ({
  ...empty(
    'relatedId', 'relatedName', 'invoiceDate', 'invoiceCode', 'invoceNumber', 'itype', 'content', 'tax', 'invoiceMoney',
  ),
  rate: 0,
  fjList: [] as object[],
}))

const receiptTypes: Record<number, string> = {
  1: '销售回款',
  2: '押金',
  3: '保证金',
  4: '代收款项',
  5: '员工还款',
  6: '收外借款',
  7: '供应商退款',
  8: '投资款',
  9: '收回投资',
  10: '收到贷款',
  11: '其他款项',
  12: '冲减费用',
}

/** What a receipt was for. */
export const sktype = (code: unknown) => receiptTypes[Number(code)] ?? '其他'

/** The types that a claim of a bank receipt can take, in the order in which they are offered. */
export const claimReceiptTypes = [1, 3, 2, 7, 4, 5, 6, 8, 9, 10, 11].map((value) => ({
  value,
  text: value === 6 ? '外借款' : receiptTypes[value]!,
}))

export const receiptClaim = template(() => ({
  ...empty(
    'reciverType', 'companyBankName', 'receivTime', 'receivAmount', 'relatedId', 'subId', 'referNo', 'note', 'paymentId',
    'bjournalId',
  ),
  termName: ' ',
  skType: '1',
  status: 2,
  list: [] as object[],
}))

type Row = Record<string, unknown>

const pickerRow = (value: Row, title: unknown, key: unknown, lines: [label: string, inner: unknown][]) => ({
  title,
  key,
  value,
  preview: lines.map(([label, inner]) => ({ label, inner })),
})

/** What a claimed receipt can be written off against: a tab for each, its rows, and the item that a row becomes. */
export const paymentClaimTabs = {
  accountOrder: {
    label: '应收结算单',
    row: (row: Row) =>
      pickerRow(row, row.sellsOrderAbstract, `${row.receivableId}#${row.settlementId}`, [
        ['单据号', row.receivableNo],
        ['结算条件', row.termName],
        ['可核销金额', moneyFormat(row.objSettledAmount)],
      ]),
    item: template(() => ({
      ...empty(
        'settlementId', 'settlementName', 'receivableId', 'receivableNo', 'sellsOrderId', 'sellsOrderNo',
        'sellsOrderAbstract',
      ),
      isRecaiv: 0,
    })),
  },
  sundrySell: {
    label: '杂项收款',
    row: (row: Row) =>
      pickerRow(row, row.categoryName, row.categoryId, [
        ['归属科目', row.accountingName],
        ['说明', row.categoryDescprition || '无'],
      ]),
    item: template(() => empty('writeoffAmount')),
  },
  otherSell: {
    label: '预支申请单',
    row: (row: Row) =>
      pickerRow(row, row.subject, row.loanId, [
        ['单据号', row.loanNo],
        ['单据类型', row.billType],
        ['可核销金额', moneyFormat(row.amount)],
      ]),
    item: template(() => ({
      ...empty(
        'bcamount', 'billType', 'loanId', 'loanNo', 'receivableId', 'repaymentTime', 'subject', 'unamount',
        'writeoffAmount',
      ),
      isRecaiv: -1,
    })),
  },
}

/** The tab chosen last stays chosen while the app runs. */
export const paymentClaimTab = reactive({ selected: 'accountOrder' as keyof typeof paymentClaimTabs })
