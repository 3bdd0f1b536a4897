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
