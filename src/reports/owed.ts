/** Parameters of the screens below `Balances.vue`: the group and the month that they show. */
export interface Group {
  /** Code of the grouping. */
  type: string
  projectId: unknown
  deptId: unknown
  userId: unknown
  relatedId: unknown
  relatedType: unknown
  /** Any time within the month. */
  month: string
  /** 0 receivables, 1 payables. */
  nowIndex: number
}

export const RECEIVABLES = 0

export const groupKeys = ({ projectId, deptId, userId, relatedId, relatedType }: Partial<Omit<Group, 'type'>>) =>
  ({ projectId, deptId, userId, relatedId, relatedType, status: 1 })

interface Line {
  label: string
  /** Field of the amount. The field of the same name with the suffix `Number` has the number of documents. */
  figure: string
  /** Code of the list with the documents of this amount, see `documentLists`. */
  list?: number
}

const ageing: Line[] = [{ label: '账期内余额', figure: 'unOverdue' }, { label: '逾期金额', figure: 'overdue' }]

/** Lines from the opening balance of a month to its closing balance. */
export const movementLines = (nowIndex: unknown): Line[] =>
  (nowIndex === RECEIVABLES
    ? [
        { label: '期初应收', figure: 'startReceivable' },
        { label: '本期增加', figure: 'thisReceivable', list: 2 },
        { label: '本期核销收款', figure: 'thisReceipt', list: 6 },
        { label: '应收余额', figure: 'endReceivable', list: 3 },
        ...ageing,
      ]
    : [
        { label: '期初应付', figure: 'startCopeWith' },
        { label: '本期增加', figure: 'thisCopeWith', list: 12 },
        { label: '本期付款', figure: 'thisPayment', list: 17 },
        { label: '本期核销', figure: 'thisSettle', list: 16 },
        { label: '应付余额', figure: 'endCopeWith', list: 13 },
        ...ageing,
      ])

/** Document lists by code. `date` is the label of the documents' date. */
export const documentLists: Record<number, { title: string; operation: string; date: string }> = {
  2: { title: '本期增加', operation: 'receivableManagementIncrease', date: '结算日期' },
  6: { title: '本期核销收款', operation: 'receivableManagementSettle', date: '收付日期' },
  3: { title: '应收余额', operation: 'receivableManagementEndSettle', date: '预计到账日期' },
  12: { title: '本期增加', operation: 'copeWithManagementIncrease', date: '结算日期' },
  17: { title: '本期付款', operation: 'copeWithManagementPayment', date: '付款日期' },
  16: { title: '本期核销', operation: 'copeWithManagementSettle', date: '核销日期' },
  13: { title: '应付余额', operation: 'copeWithManagementEndSettle', date: '记账日期' },
}

export const ages = [
  ['30天内', 'overdueFirst', '#1890ff'],
  ['30天-60天', 'overdueSecond', '#13c2c2'],
  ['60天-90天', 'overdueThird', '#2fc25b'],
  ['90天-180天', 'overdueFourth', '#facc14'],
  ['180天以上', 'overdueFifth', '#f04864'],
] as const
