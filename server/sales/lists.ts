import { AUTOMATIC } from '../../src/settlement/records'
import { isOneOf } from '../../src/shell/status'
import {
  between, cents, expectedEntries, matches, matchesOwnerFilter, newestFirst, page, post, refuse, sameId, search, sum, takenAmount,
  type Body, type Call, type Company,
} from '../core'
import { openQuantity, returnable } from '../goods'
import { contractKindOf, contractKinds } from './kinds'
import { ABORTED, contracts, DONE, PURCHASES, READERS, SALES, saleTypes, type Contract } from './records'
import { progressOf } from './progress'
import { listed } from './views'

/**
 * Filters the contracts that can still be settled. Mark 1, for prepayments, selects those with an open plan term; any other mark
 * selects those with an unsettled amount that no settlement in approval covers. Terms that settle automatically do not count,
 * since users cannot choose them.
 */
function openFor(company: Company, mark: unknown): (contract: Contract) => boolean {
  if (!Number(mark)) return () => true
  const open = ({ settlementId, amount }: Contract['sevo'][number]) => amount - takenAmount(company, settlementId, 'settle')
  if (Number(mark) === 1) return ({ sevo }) => sevo.some((term) => term.autoSettlement !== AUTOMATIC && open(term) > 0)
  const waiting = expectedEntries(company)
  return (contract) => {
    const { settled } = contractKinds[contract.docType]
    const own = waiting.filter(({ kind, contractId }) => kind === settled && contractId === contract.sellsOrderId)
    const later = contract.sevo.filter(({ autoSettlement }) => autoSettlement === AUTOMATIC)
    return progressOf(company, contract).unsettled > cents(sum(own, ({ amount }) => amount) + sum(later, open))
  }
}

/** Whether a contract has goods still to be received or delivered (`stock` 1), or goods that can be returned (2). */
const movesGoods = (company: Company, { devo }: Contract, stock: unknown) =>
  devo.some(({ detailId }) => (Number(stock) === 1 ? openQuantity : returnable)(company, detailId) > 0)

/** The contracts that match the filters of a request. */
function found(call: Pick<Call, 'company' | 'user' | 'body'>): Contract[] {
  const { company, body } = call
  // The tab 已完结 asks for aborted contracts, but shows completed ones, too.
  const states = Number(body.status) === ABORTED ? [ABORTED, DONE] : [Number(body.status)]
  const hasOpen = openFor(company, body.isHaveAmount)
  const rows = contracts.of(company).filter((row) =>
    row.docType === contractKindOf(body.docType).docType &&
    (!body.status || states.includes(row.status)) &&
    between(row.amount, body.samount, body.eamount) &&
    between(row.signTime, body.sDate, body.eDate) &&
    ((!body.sEndTime && !body.eEndTime) || (!!row.finishTime && between(row.finishTime, body.sEndTime, body.eEndTime))) &&
    matches(body.suserId, row.suserId) && matches(body.deptId, row.deptId) && matches(body.projectId, row.projectId) &&
    matches(body.source, row.source) && matches(body.relatedId, row.relatedId) &&
    matchesOwnerFilter(call, row.suserId) &&
    (!Number(body.stock) || movesGoods(company, row, body.stock)) &&
    hasOpen(row))
  return newestFirst(search(rows, body.keyword, 'sellsOrderNo', 'sellsOrderAbstract', 'relatedName'), 'createTime')
}

post('/api/om/sellsorder', READERS, (call) => page(found(call), call.body, listed(call)))

/** As on the home screen, pending changes do not count yet, and contracts that have ended have no unsettled amount. */
function totals(company: Company, rows: Contract[]) {
  const progress = rows.filter(({ signed }) => signed)
    .map((row) => ({ ...row, ...progressOf(company, { ...row, amount: row.signed }) }))
  return {
    newSigning: sum(progress, ({ signed }) => signed),
    settled: sum(progress, ({ settled }) => settled),
    unSettled: sum(progress.filter(({ status }) => !isOneOf(status, ABORTED, DONE)), ({ unsettled }) => unsettled),
  }
}

post('/api/sys/getSellsOrderTotal', READERS, (call) => totals(call.company, found(call)))
post('/api/sys/getPurchaseOrderTotal', READERS, (call) =>
  totals(call.company, found({ ...call, body: { ...call.body, docType: PURCHASES } as Body })),
)

post('/api/om/omType', ({ company }) => saleTypes.of(company))

/** The price of a product in the latest contract with a customer or supplier. */
post('/api/sys/getbeforePrice', ({ company, body, can }) => {
  if (!can(`${contractKindOf(body.docType).rights}:view`)) refuse('您无此权限')
  const signed = contracts.of(company).map((row) => row.agreed ?? row).filter((row) =>
    row.signed && matches(body.docType || SALES, row.docType) && sameId(body.relatedId, row.relatedId))
  const [line] = newestFirst(signed, 'signTime')
    .flatMap(({ devo }) => devo.filter((one) => sameId(body.serviceId, one.serviceId)))
  return { price: line?.price ?? null }
})
