/** Progress of sales contracts, by project. */
import Decimal from 'decimal.js'
import type { Execution, ExecutionGroup } from '../../src/reports/records'
import {
  between, byKey, cents, entries, nameOf, newestFirst, page, post, search, shares, sum, taxIn, type Body, type Company,
  type Entry,
} from '../core'
import { projectGroups, projects } from '../projects'
import { ABORTED, contracts, DONE, saleFigures, SALES, type Contract } from '../sales'
import { NONE } from './groups'

/** The filter 已完结 includes aborted contracts. */
const ENDED = [ABORTED, DONE]

const projectOf = (company: Company, { projectId }: Contract) => projects.find(company, projectId)
/** The id of the contract's project group or, without one, of its project. */
const groupOf = (company: Company, contract: Contract) =>
  contract.groupId ?? projectOf(company, contract)?.groupId ?? contract.projectId ?? NONE

const wanted = (company: Company, { signTimeFrom, signTimeTo, status, startAmount, endAmount }: Body) =>
  contracts.of(company).filter((contract) =>
    contract.docType === SALES && between(contract.signTime, signTimeFrom, signTimeTo) &&
    (!status || (ENDED.includes(Number(status)) ? ENDED : [Number(status)]).includes(contract.status)) &&
    // The client sends 0 if there is no upper limit.
    between(contract.amount, startAmount, Number(endAmount) || ''))

/** Returns a function that takes the tax off amounts of a contract if the request has `untax`. */
function reduced({ amount, taxRate = 0, devo }: Contract, { untax }: Body) {
  const lines = devo.length ? devo : [{ amount, untaxAmount: cents(amount - taxIn(amount, taxRate)) }]
  const [whole, net] = [sum(lines, (line) => line.amount), sum(lines, (line) => line.untaxAmount)]
  return (gross: number) => (untax && whole ? cents(new Decimal(gross).times(net).div(whole)) : gross)
}

function groupsOf(company: Company, body: Body): ExecutionGroup[] {
  const byGroup = byKey(wanted(company, body), (contract) => groupOf(company, contract))
  // A group matches if any of its contracts does. It keeps all of them, since the next level shows them all.
  const texts = (own: Contract[]) => own.map((one) =>
    [one.sellsOrderNo, one.sellsOrderAbstract, projectOf(company, one)?.projectName].join(' ')).join(' ')
  const found = search([...byGroup].map(([groupId, own]) => ({ groupId, own, texts: texts(own) })), body.match, 'texts')
  const rows = found.map(({ groupId, own }) => {
    const [group, project] = [projectGroups.find(company, groupId), projects.find(company, groupId)]
    return {
      groupId, groupName: group?.groupName ?? project?.projectName ?? '未指定项目',
      projectNo: group?.groupCode ?? project?.projectNo ?? '', orderNum: own.length,
      amount: sum(own, (contract) => reduced(contract, body)(contract.amount)),
    }
  })
  return rows.sort((a, b) => b.amount - a.amount)
}

/**
 * The costs of a contract, and its share of the project costs that belong to no sales contract. The share depends on the signed
 * amounts, so that the contracts add up to the profit of their project.
 */
function costsOf(company: Company, contract: Contract, { untax }: Body) {
  const all = entries(company, 'expense')
  const total = (isMeant: (entry: Entry) => boolean) =>
    sum(all.filter(isMeant), ({ amount, tax = 0 }) => (untax ? cents(amount - tax) : amount))
  const own = total(({ contractId }) => contractId === contract.sellsOrderId)
  const { projectId } = contract
  if (!projectId) return own
  const isSale = (id?: number) => contracts.find(company, id)?.docType === SALES
  // The largest contract comes last, since the last one gets the rounding difference.
  const sharing = contracts.of(company)
    .filter((one) => one.docType === SALES && one.projectId === projectId)
    .sort((a, b) => a.signed - b.signed)
  const general = total((entry) => entry.projectId === projectId && !isSale(entry.contractId))
  return cents(own + shares(general, sharing.map(({ signed }) => signed))[sharing.indexOf(contract)])
}

function executionOf(company: Company, contract: Contract, body: Body): Execution {
  const figures = saleFigures(company, contract)
  const net = reduced(contract, body)
  /** The finished and the open part, rounded so that they add up to the whole, also without tax. */
  const parts = (done: number, open: number) => [net(done), cents(net(cents(done + open)) - net(done))]
  const costs = costsOf(company, contract, body)
  const { yjs, wjs, yjf, wjf, ykp, wkp, yskinfo, wsk, dbx, ysp, wsp, yfk, wfk } = figures
  const [settled, delivered, invoiced] = [parts(yjs, wjs), parts(yjf, wjf), parts(ykp, wkp)]
  const project = projectOf(company, contract)
  return {
    projectName: project?.projectName ?? contract.sellsOrderAbstract, projectNo: project?.projectNo ?? contract.sellsOrderNo,
    signTime: contract.signTime, sellMan: nameOf(contract.suserId), status: contract.status, amount: net(contract.amount),
    settleAmount: settled[0], unsettleAmount: settled[1], deliverAmount: delivered[0], undeliverAmount: delivered[1],
    invoiceAmount: invoiced[0], uninvoiceAmount: invoiced[1], receiveAmount: yskinfo, unreceiveAmount: wsk,
    reimburseAmount: costs, unreimburseAmount: dbx, inbInvoiceAmount: ysp, unInbInvoiceAmount: wsp,
    payAmount: yfk, unpayAmount: wfk,
    profitDeliverAmount: cents(delivered[0] - costs), cashAmount: cents(yskinfo - yfk),
  }
}

post('/api/aa/omexecution', 'fs:summary:view', ({ company, body }) => {
  if (!body.groupId) return { list: page(groupsOf(company, body), {}) }
  const own = wanted(company, body).filter((contract) => groupOf(company, contract) === Number(body.groupId))
  return { list: page(newestFirst(own, 'signTime'), body, (contract) => executionOf(company, contract, body)) }
})
