/*
 * Runs one month's report requests against each other and fails where two of them give different
 * totals. `expectAgreement` first reads the home screen and the fund totals, which serve as
 * expected values, and then sums the rows of each report for each way of grouping. After that it
 * checks opening and closing balances, contract totals, project costs, stock and the operating
 * profit table. `reader` wraps the signed-in request function, so that a failed request stops the
 * check with its path and message, and `months` supplies the periods to check.
 */
import dayjs from 'dayjs'
import { expect } from 'vitest'
import { PURCHASES, SALES } from '../../src/kits/contract/records'
import type { StockSummary } from '../../src/stock/records'
import { cents, period, sum, type Body } from '../core'
import type { signIn } from '../testing'
import { NONE } from './groups'

export type Row = Record<string, number>
/**
 * The request function that `signIn` resolves to; its permissions decide which of the reports
 * answer.
 */
type Ask = Awaited<ReturnType<typeof signIn>>

const STOCK = '/api/wareHouse/whInventoryAll'

/** Finds the rows in a response; each report has them in another field. */
const listOf = (data: Body): Row[] =>
  (Array.isArray(data) ? data : listOf(data.list ?? data.pageInfo ?? data.dataList ?? data.data))
/**
 * Adds up one field over all rows, which turns a grouped report back into a single total.
 */
export const add = (list: Row[], key: string) => sum(list, (row) => row[key])

/** Functions that request reports and expect them to succeed. */
export function reader(ask: Ask) {
  // The type parameter is only asserted: nothing checks that the data has this shape.
  async function read<T = Row>(path: string, body: Body) {
    const { status, message, data } = await ask(path, body)
    // Path and message stand on both sides, so only the status can make this fail; they are there
    // to be shown in the failure.
    expect([path, status, message]).toEqual([path, 200, message])
    return data as T
  }
  return { read, rows: async (path: string, body: Body) => listOf(await read<Body>(path, body)) }
}

/** The current month and two past ones; in the last of these three, a contract without lines was signed. */
export const months = [0, 2, 1].map((back) => {
  // The month is subtracted before `startOf`, so `from` is the first day at 00:00:00 and `to` the
  // last day at 23:59:59.
  const start = dayjs().subtract(back, 'month').startOf('month')
  const [from, to] = [start, start.endOf('month')].map((day) => day.format('YYYY-MM-DD HH:mm:ss'))
  return { name: period(from), from, to }
})

/** Expects the groups of every report to add up to the figures on the home screen for a month. */
export async function expectAgreement(ask: Ask, { name, from, to }: typeof months[number]) {
  const { read, rows } = reader(ask)
  const month = { period: name }
  // The same bounds under two pairs of names; the receivables, contract and fund analyses read
  // `startTime` and `endTime`.
  const span = { startTime: from, endTime: to, sDate: from, eDate: to }
  const home = await read('/api/index/getCompanyNewsletter', month)
  const funds = await read<Row & { details: Row[] }>('/api/sys/getFinancial', { ...span, getFinancialDetails: true })
  // The groups have to be read before the table below is built, since their ids go into the
  // `groupType` of the analysis requests.
  const sold = await rows('/api/aa/getOmAnalysisService', { ...span, docType: SALES })
  const bought = await rows('/api/aa/getOmAnalysisService', { ...span, docType: PURCHASES })
  // Names every group, the one for contracts without a type included. The analysis leaves out
  // contracts whose type is not listed, so a missing id would lower the total.
  const analysis = (docType: number, list: Row[]) =>
    ({ ...span, docType, groupType: list.map(({ groupId: id }) => ({ id, children: [] })) })

  // The same report is requested once for each entry in `dimensions`, and `key` is the row field
  // whose sum must equal `expected`.
  const reports: [path: string, body: Body, key: string, expected: number, dimensions: unknown[]][] = [
    ['/api/aa/receivableManagement', month, 'amount', home.receivableBalance, [1, 2, 3, 4]],
    ['/api/sys/getOutputCurrentSituation', month, 'amount', home.payableBalance, [1, 2, 3, 4]],
    ['/api/aa/fundAnalysisInner', span, 'amount', funds.lr, [1, 2, 3, 4, 5]],
    ['/api/aa/fundAnalysisOuter', span, 'amount', funds.lc, [1, 2, 3, 4, 5]],
    ['/api/aa/getOmAnalysisMobile', analysis(1, sold), 'recordAmount', home.salesNewSignAmount, [1, 2, 3, 4, 5]],
    ['/api/aa/getOmAnalysisMobile', analysis(2, bought), 'recordAmount', home.purchaseNewSignAmount, [1, 5]],
    ['/api/sys/getGrossProfit', span, 'grossProfit', home.profitThisMonth, [1, 2, 3, 4, 5]],
    ['/api/sys/getInTable', span, 'inAmount', home.incomeThisMonth, [1, 5]],
    ['/api/sys/getOutTable', span, 'outAmount', home.expenseThisMonth, [1, 6, 7]],
    ['/api/sys/getReceivAchievement', span, 'receivAmount', home.salesReturnAmount, [1, 2, 3]],
    ['/api/sys/getChargeAchievement', span, 'receivAmount', home.incomeThisMonth, [1, 2, 3]],
    ['/api/sys/getSellsOrderAchievement', span, 'receivAmount', home.salesNewSignAmount, [1, 2, 3]],
  ]
  for (const [path, body, key, expected, dimensions] of reports) {
    for (const type of dimensions) {
      // The dimension is sent as both `type` and `getType`, so one loop serves reports that read
      // either name.
      const list = await rows(path, { ...body, type, getType: type })
      expect([path, type, add(list, key)]).toEqual([path, type, expected])
      // Ratios must add up to 1 within 0.005. A total of 0 has no meaningful shares, and rows
      // without `ratio`, such as those of the contract analysis with its `proportion`, are passed
      // over.
      if (expected && list[0]?.ratio !== undefined) expect(list.reduce((all, { ratio }) => all + ratio, 0)).toBeCloseTo(1, 2)
    }
  }
  expect([add(funds.details, 'amount'), add(funds.details, 'receivAmount'), add(funds.details, 'payAmount')])
    .toEqual([funds.balance, funds.lr, funds.lc])
  // One day before the first of the month falls in the month before: 1 March gives February, whose
  // closing balances must be the opening balances here.
  const former = await read('/api/index/getCompanyNewsletter', { period: period(dayjs(from).subtract(1, 'day').format()) })
  // Without `period` this path returns the movement in a single row, and without `relatedId` that
  // row covers the whole company.
  const [owing] = await rows('/api/aa/receivableManagement', { ...span, type: 4 })
  const [owed] = await rows('/api/aa/copeWithManagement', { ...span, type: 4 })
  expect([owing.startReceivable, owing.endReceivable, owed.startCopeWith, owed.endCopeWith])
    .toEqual([former.receivableBalance, home.receivableBalance, former.payableBalance, home.payableBalance])
  // Opening balance plus new claims less receipts gives the closing balance, as in 100 + 50 - 30 =
  // 120. `cents` removes the floating point remainder before the exact comparison.
  expect(cents(owing.startReceivable + owing.thisReceivable - owing.thisReceipt)).toBe(owing.endReceivable)
  expect(cents(owed.startCopeWith + owed.thisCopeWith - owed.thisPayment - owed.thisSettle)).toBe(owed.endCopeWith)
  const lists: [total: string, figures: Row][] = [
    ['SellsSettle', { receipt: home.salesReturnAmount, unReceipt: home.receivableBalance }],
    ['PurchaseSettle', { payment: home.purchasePayAmount, unPayment: home.payableBalance }],
    ['SellsOrder', { newSigning: home.salesNewSignAmount }],
    ['PurchaseOrder', { newSigning: home.purchaseNewSignAmount }],
  ]
  for (const [total, figures] of lists) {
    // The totals may hold further fields; `toMatchObject` compares just the ones given in
    // `figures`.
    expect([total, await read(`/api/sys/get${total}Total`, { ...span, docType: 1 })]).toMatchObject([total, figures])
  }
  // The row for amounts without a project is left out, because the project board is compared with
  // projects alone.
  const onProjects = (await rows('/api/sys/getGrossProfit', { ...span, getType: 5 })).filter(({ rowId }) => rowId !== NONE)
  const { cumulativeOutputValue, cumulativeExpense } = await read('/api/index/getProjectBoard', month)
  expect([add(onProjects, 'inAmount'), add(onProjects, 'outAmount')]).toEqual([cumulativeOutputValue, cumulativeExpense])
  const { data: goods } = await ask<StockSummary[]>(`${STOCK}/inboundAndOutboundSummary`, { beginTime: from, endTime: to })
  expect(sum(goods, ({ ending }) => ending.amount)).toBe(home.totalInventory)
  const lines = await rows('/api/sys/getOperatingProfit', month)
  expect(lines).toHaveLength(20)
  // The rows are found by position, so a row added to or moved within the operating profit table
  // breaks these checks.
  expect([4, 13, 19].map((at) => lines[at].amountMonth))
    .toEqual([home.incomeThisMonth, home.expenseThisMonth, home.profitThisMonth])
  // For the year, rows 0 to 3 less rows 5 to 12 must give row 19. Row 4 is skipped because it is
  // compared with the income above, and would count twice if it were added to the rows before it.
  expect(cents(add(lines.slice(0, 4), 'amountYear') - add(lines.slice(5, 13), 'amountYear'))).toBe(lines[19].amountYear)
}
