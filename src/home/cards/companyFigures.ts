/*
 * Turns the company newsletter into labelled display values, grouped into the pages of the card.
 * The order in `pages` is the order on screen.
 */
import { moneyFormatNice } from '@/shell/format'
import type { CompanyNewsletter } from '../records'

/** Figures of each page. A page has two columns, which are filled row by row. */
const pages: [label: string, field: keyof CompanyNewsletter][][] = [
  [
    ['执行中项目(个)', 'executiveProject'],
    ['资金金额(元)', 'amountBalance'],
    ['销售新签金额(元)', 'salesNewSignAmount'],
    ['销售回款(元)', 'salesReturnAmount'],
    ['采购新签金额(元)', 'purchaseNewSignAmount'],
    ['采购付款(元)', 'purchasePayAmount'],
  ],
  [
    ['营业利润(元)', 'profitThisMonth'],
    ['库存总值(元)', 'totalInventory'],
    ['交付收入(元)', 'incomeThisMonth'],
    ['应收余额(元)', 'receivableBalance'],
    ['记账支出(元)', 'expenseThisMonth'],
    ['应付付款(元)', 'payableBalance'],
  ],
]

/**
 * Without a newsletter, every label still appears. The project count is a plain number, so 3 gives
 * '3' and a missing count gives '0'; all other fields are formatted as money.
 */
export const companyFigures = (newsletter: CompanyNewsletter = {}) =>
  pages.map((page) => page.map(([label, field]) => ({
    label,
    value: field === 'executiveProject' ? String(newsletter[field] || 0) : moneyFormatNice(newsletter[field]),
  })))
