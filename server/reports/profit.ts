/** Income, spending and profit: the monthly statement of the company, and reports by group for any period. */
import type { StatementLine } from '../../src/reports/records'
import {
  between, cents, entries, expectedEntries, page, post, sum, taxIn, type Body, type Call, type Company, type Kind, type NewEntry,
} from '../core'
import { reports } from '../expense'
import { documentTypes, partyName, products } from '../masterdata'
import { contracts, saleTypes } from '../sales'
import { chosenOf, grouped, headOf, ranked, type About, type GroupedBy } from './groups'
import { monthOf, type Span } from './spans'

/** An amount earned (`delivered`) or spent (`expense`). Spent amounts are positive, too. */
interface Part extends About {
  kind: Kind
  amount: number
  /** The type of its contract. */
  saleType?: number
}

/**
 * Income must stay first and spending second: statement, profits and the route for the sums unpack
 * the results of KINDS.map by position.
 */
const KINDS: Kind[] = ['delivered', 'expense']
/** Values of `status`: booked amounts, or those that documents in approval will book. An empty `status` selects both. */
const [BOOKED, FORESEEN] = ['1', '2']

function partsOf(company: Company, { from, to }: Span, { untax, status = BOOKED }: Body): Part[] {
  // The default BOOKED replaces a missing status alone; null and an empty string arrive here as
  // they are. String() lets a request send the number 2 as well as the text.
  const wanted = (one: string) => status === null || status === '' || String(status) === one
  const all: NewEntry[] = [
    ...(wanted(BOOKED) ? entries(company, KINDS, { from, to }) : []),
    ...(wanted(FORESEEN)
      ? expectedEntries(company).filter(({ kind, date }) => KINDS.includes(kind) && between(date, from, to))
      : []),
  ]
  return all.map((entry) => {
    const { kind, amount, contractId, serviceId } = entry
    const contract = contracts.find(company, contractId)
    // This line supplies the tax rate for deliveries that carry no tax of their own. If no line
    // has the service of the entry, the first line of the contract stands in, and without a
    // contract the rate is 0.
    const line = contract?.devo.find((one) => one.serviceId === serviceId) ?? contract?.devo[0]
    // The cost of goods is stored without tax.
    const tax = entry.tax ?? (kind === 'delivered' ? taxIn(amount, line?.taxRate ?? 0) : 0)
    // The payee comes from the expense report that booked the entry. Entries from other documents
    // have none and land in the group for no payee.
    const report = reports.find(company, entry.documentId)
    // The amount is replaced after the spread, so all later sums are net of tax if `untax` is set.
    // An entry without a partner takes the one of its contract.
    return {
      ...entry, amount: untax ? cents(amount - tax) : amount, saleType: contract?.orderType,
      partnerId: entry.partnerId ?? contract?.relatedId,
      payee: report && partyName(company, report.payeeType, report.payeeId),
    }
  })
}

const total = (parts: Part[], kind: Kind) => sum(parts.filter((part) => part.kind === kind), ({ amount }) => amount)

const COST_OF_SALES = '销售成本'
/**
 * The order of both lists sets the positions in the statement. The last name of each list is the
 * catch-all of lineIn, so a new name has to go before it.
 */
const sales = ['产品销售', '项目工程', '技术服务', '其他销售']
const costs = [COST_OF_SALES, '差旅交通', '办公行政', '市场营销', '人力福利', '物料成本', '加工与服务', '其他支出']

/** Amounts whose name has no line in the statement count in the last line. */
const lineIn = (lines: string[], name = '') => (lines.includes(name) ? name : lines[lines.length - 1])

/** Five lines of income, nine of spending and six of profit. The client identifies them by their position. */
function statement(company: Company, parts: Part[]): [name: string, amount: number][] {
  const saleOf = ({ saleType }: Part) => lineIn(sales, saleTypes.find(company, saleType)?.categoryName)
  // Contract types and expense types can have the same name, so look for the cost categories only.
  const categoryOf = (type?: string) => documentTypes.of(company)
    .find(({ typeName, categoryName }) => typeName === type && costs.includes(categoryName))?.categoryName
  // Cost of sales is an entry type in its own right and is matched by name; other types are first
  // translated to their category.
  const costOf = ({ type }: Part) => lineIn(costs, type === COST_OF_SALES ? type : categoryOf(type))
  const [income, spent] = KINDS.map((kind) => parts.filter((part) => part.kind === kind))
  const amountOf = (some: Part[]) => sum(some, ({ amount }) => amount)
  // Gross profit subtracts these costs alone, while the total profit subtracts all spending. With
  // income of 1000, goods for 600 and travel for 100, the gross profit is 400 and the total profit
  // 300.
  const goods = spent.filter(({ type }) => type === COST_OF_SALES)
  const [earned, cost, ofGoods] = [income, spent, goods].map(amountOf)
  // Goods are matched to a line of sales by the contract type on the cost entry. Costs whose type
  // has no line reduce the margin of the last one, just as such income counts there.
  const margin = (name: string) => {
    const own = (part: Part) => saleOf(part) === name
    return cents(amountOf(income.filter(own)) - amountOf(goods.filter(own)))
  }
  return [
    ...sales.map((name): [string, number] => [`${name}收入`, amountOf(income.filter((part) => saleOf(part) === name))]),
    ['收入合计', earned],
    ...costs.map((name): [string, number] => [name, amountOf(spent.filter((part) => costOf(part) === name))]),
    ['支出合计', cost],
    ...sales.map((name): [string, number] => [`${name}毛利`, margin(name)]),
    ['毛利合计', cents(earned - ofGoods)],
    ['利润总额', cents(earned - cost)],
  ]
}

post('/api/sys/getOperatingProfit', 'rpt:profit:corp:view', ({ company, body }) => {
  const { from, to } = monthOf(body.period)
  // The year runs from January to the end of the chosen month. For 2025年07月 its start is the bare
  // text "2025", which sorts before each date of that year.
  const [month, year] = [from, from.slice(0, 4)].map((begin) =>
    statement(company, partsOf(company, { from: begin, to }, { untax: body.untax })))
  // Both statements have the same lines in the same order, so the index pairs the month with the
  // year.
  return page(month.map(([typeName, amountMonth], at): StatementLine => ({ typeName, amountMonth, amountYear: year[at][1] })), {})
})

const groups: Record<string, GroupedBy> = {
  1: 'product', 2: 'department', 3: 'employee', 4: 'partner', 5: 'project', 6: 'type', 7: 'payee',
}

/** Income, spending and profit of each group. */
function profits({ company, body }: Call, ...kinds: Kind[]) {
  const by = chosenOf(groups, body.getType)
  // A kind that was not asked for leaves its column at 0. In the income report the gross profit
  // thus equals the income, and the rate is 1.
  const parts = partsOf(company, { from: body.sDate, to: body.eDate }, body).filter(({ kind }) => kinds.includes(kind))
  return grouped(company, by, parts, (part) => part).map((group) => {
    const [inAmount, outAmount] = KINDS.map((kind) => total(group.rows, kind))
    // Passing undefined lets headOf use the normal field name of the group. The rate is a
    // fraction, such as 0.4 for income of 1000 and costs of 600, and 0 where there is no income to
    // divide by.
    return {
      ...headOf(by, group, by === 'type' ? 'expenseTypeName' : undefined), inAmount, outAmount,
      grossProfit: cents(inAmount - outAmount), grossProfitRate: inAmount ? (inAmount - outAmount) / inAmount : 0,
      ...(by === 'product' && { specification: products.find(company, group.rowId)?.specification ?? '' }),
    }
  }).filter(({ inAmount, outAmount }) => inAmount || outAmount)
}

post('/api/sys/getGrossProfit', 'rpt:profit:3d:view', (call) =>
  page(ranked(profits(call, ...KINDS), ({ grossProfit }) => grossProfit, call.body.keyword), {}))
post('/api/sys/getInTable', 'rpt:income:summary:view', (call) =>
  page(ranked(profits(call, 'delivered'), ({ inAmount }) => inAmount, call.body.keyword), {}))
post('/api/sys/getOutTable', 'rpt:cost:summary:view', (call) =>
  page(ranked(profits(call, 'expense'), ({ outAmount }) => outAmount, call.body.keyword), {}))

post('/api/sys/getGrossSum', ['rpt:profit:3d:view', 'rpt:income:summary:view', 'rpt:cost:summary:view'], ({ company, body }) => {
  // The request's `status` is not passed on, so these sums cover booked amounts, whereas the three
  // tables above hand over the whole body.
  const parts = partsOf(company, { from: body.sDate, to: body.eDate }, { untax: body.untax })
  const [earned, spent] = KINDS.map((kind) => total(parts, kind))
  return { in: earned, out: spent, profit: cents(earned - spent) }
})
