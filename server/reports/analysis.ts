/** Signed amounts by department, employee, partner, project and product, and the contract lines behind them. */
import Decimal from 'decimal.js'
import { TypeGroup } from '../../src/masterdata/records'
import type { AnalysedLine, AnalysisRow, ContractType } from '../../src/reports/records'
import {
  byKey, cents, entries, nameOf, page, post, refuse, shares, sum, taxIn, type Body, type Call, type Company,
} from '../core'
import { documentTypes, products } from '../masterdata'
import { projects } from '../projects'
import { contractKindOf, contracts, PURCHASES, saleTypes, typeName, type Contract, type Line } from '../sales'
import { chosenOf, grouped, NONE, ofGroup, ranked, type About, type GroupedBy } from './groups'

/** A contract line with the amount that was signed in a period. */
interface Part extends About {
  /**
   * One contract can give several parts, so counting contracts means counting distinct values of
   * this field.
   */
  contract: Contract
  /** Undefined if the contract has no lines. */
  line?: Line
  /**
   * Includes tax; `amountOf` takes `tax` off where a request asks for that.
   */
  amount: number
  tax: number
}

/**
 * Splits the signed amounts over the contract lines, so that they add up to the newly signed amount on the home screen.
 * Employee, department and project are those booked at the signing, even if the contract has others now.
 */
function partsOf(company: Company, { docType, startTime: from, endTime: to }: Body): Part[] {
  // Works from the entries booked in the period and not from the contract's present amount, so a
  // later change counts in the period in which it was booked.
  const signed = entries(company, contractKindOf(docType).signed, { from, to })
  // Entries are merged only if contract, employee, department and project all agree. If a contract
  // was booked under employee 3 and later under employee 5, each keeps a separate amount.
  const alike = byKey(signed, (entry) => [entry.contractId, entry.employeeId, entry.deptId, entry.projectId].join())
  return [...alike.values()].flatMap((own) => {
    const [{ contractId, employeeId, deptId, projectId }] = own
    const contract = contracts.find(company, contractId)
    // Changes within the period offset each other: 1000 signed and -200 booked later give 800. If
    // the sum is 0, the contract yields no part.
    const amount = sum(own, (entry) => entry.amount)
    if (!contract || !amount) return []
    const { devo, relatedId: partnerId, taxRate } = contract
    const common = { contract, partnerId, employeeId, deptId, projectId }
    // Without lines the whole amount becomes one part without a product, and its tax follows from
    // the contract's own rate, or 0 if it has none.
    if (!devo.length) return [{ ...common, amount, tax: taxIn(amount, taxRate || 0) }]
    // Divides in proportion to the line amounts: 800 over lines of 600 and 400 gives 480 and 320.
    const parts = shares(amount, devo.map((line) => line.amount))
    // The line's tax shrinks or grows with its share: tax of 78 on a line of 600 becomes 78 × 480
    // / 600 = 62.4. A line with amount 0 gets no tax, which avoids a division by zero.
    return devo.map((line, at): Part => ({
      ...common, line, amount: parts[at], serviceId: line.serviceId,
      tax: line.amount ? cents(new Decimal(line.tax).times(parts[at]).div(line.amount)) : 0,
    }))
  })
}

/**
 * For each `type` in a request, how to group, and the request field that holds the id when the
 * details of one group are wanted.
 */
const groups: Record<string, { by: GroupedBy; key: string }> = {
  1: { by: 'department', key: 'deptId' },
  2: { by: 'employee', key: 'userId' },
  3: { by: 'partner', key: 'relatedId' },
  4: { by: 'project', key: 'projectId' },
  5: { by: 'product', key: 'serviceId' },
}

/**
 * Contracts without a type fall under `NONE`, the id that the extra group 未分类 is offered with.
 */
const typeOf = ({ contract }: Part) => contract.orderType ?? NONE

/** In these requests `untax` has the opposite meaning: true is with tax, false without. */
const amountOf = ({ untax }: Body) => ({ amount, tax }: Part) => (untax === false ? cents(amount - tax) : amount)

/** Requires the same permissions as the menu entries of these reports. */
function mayRead({ body, can }: Call) {
  // `docType` is converted first, so the number and its text form lead to the same permission.
  if (!can(Number(body.docType) === PURCHASES ? 'fs:summary:inflow' : 'rpt:order:sale:view')) refuse('您无此权限')
}

post('/api/aa/getOmAnalysisService', mayRead, ({ company, body }) => {
  // Purchase types come from the document types and sales types from their own list; both are
  // brought to the same `groupId` and `groupName`.
  const known: ContractType[] = Number(body.docType) === PURCHASES
    ? documentTypes.of(company).filter(({ docTypeId }) => docTypeId === TypeGroup.PURCHASE_CONTRACTS)
      .map(({ typeId, typeName: groupName }) => ({ groupId: typeId, groupName }))
    : saleTypes.of(company).map(({ categoryId, categoryName }) => ({ groupId: categoryId, groupName: categoryName }))
  // The group 未分类 is offered only if the period has a part that fits none of the known types.
  const loose = partsOf(company, body).some((part) => !known.some(({ groupId }) => groupId === typeOf(part)))
  return { data: [...known, ...(loose ? [{ groupId: NONE, groupName: '未分类' }] : [])] }
})

post('/api/aa/getOmAnalysisMobile', mayRead, ({ company, body }) => {
  const { by } = chosenOf(groups, body.type)
  // Ids are compared as text, so numbers and strings match. A request without `groupType` selects
  // no types and therefore gets no rows.
  const types = ((body.groupType ?? []) as Body[]).map(({ id }) => String(id))
  const parts = partsOf(company, body).filter((part) => types.includes(String(typeOf(part))))
  // A contract split over three lines in the same group counts once in `recordCount`, since the
  // set holds contract objects, while all three amounts are added up.
  const rows = grouped(company, by, parts, (part) => part).map(({ rowId, rowName, rows: own }) => ({
    rowId, rowName, specification: by === 'product' ? products.find(company, rowId)?.specification : '',
    recordCount: new Set(own.map(({ contract }) => contract)).size, recordAmount: sum(own, amountOf(body)),
  }))
  // `ratio` is replaced by a percentage: 0.256 becomes 25.6.
  return {
    dataList: ranked(rows, ({ recordAmount }) => recordAmount, body.keyword).map(({ ratio, ...row }) =>
      ({ ...row, proportion: cents(ratio * 100) }) as AnalysisRow),
  }
})

post('/api/aa/getOmAnalysisDetails', mayRead, ({ company, body }) => {
  const { by, key } = chosenOf(groups, body.type)
  // The id is read from the field that belongs to the dimension, for example `userId` for type 2.
  // An `orderType` in the request then narrows the parts further; without one all types remain.
  const own = ofGroup(company, by, body[key], partsOf(company, body), (part) => part)
  const rows = own.filter((part) => !body.orderType || String(typeOf(part)) === String(body.orderType))
  return {
    pageInfo: page(rows, body, ({ contract, line, ...part }): AnalysedLine => {
      const { sellsOrderNo, sellsOrderAbstract, signTime: orderTime, relatedName } = contract
      // A part without a line takes its name and tax rate from the contract and leaves
      // specification and unit empty.
      const { serviceName = sellsOrderAbstract, specification = '', unit = '', taxRate = contract.taxRate ?? 0 } = line ?? {}
      // Only an explicit `false` selects the price without tax. Where there is no line to give a
      // price, the amount of the part stands in for it.
      const price = (body.untax === false ? line?.untaxPrice : line?.price) ?? part.amount
      return {
        serviceName, specification, unit, taxRate, tax: part.tax, sellsOrderNo, orderTime, relatedName,
        price, amount: amountOf(body)({ contract, line, ...part }),
        categoryName: typeName(company, contract), projectName: projects.find(company, part.projectId)?.projectName ?? '',
        sellMan: nameOf(part.employeeId),
      }
    }),
  }
})
