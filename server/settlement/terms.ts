/*
 * Works out what can still be settled or refunded on contract terms and serves it to the forms and
 * lists that start a settlement. Nothing is stored here: `termOf` derives both amounts from the
 * recorded parts on each call, and `open` uses them to decide which terms to offer. The routes
 * then add contract details, either per term or per contract.
 */
import { AUTOMATIC, RECEIVABLE, REFUND, type OpenPlan, type Term } from '../../src/settlement/records'
import { cents, matches, nameOf, newestFirst, page, post, sameId, search, settled, takenAmount, type Company } from '../core'
import { subName } from '../masterdata'
import { contracts, deliveryOf, listed, RUNNING, SALES, type Contract, type Term as PlanTerm } from '../sales'

/** A plan term with the amount that is not settled (`wjamount`) and the settled amount that can be refunded (`yjamount`). */
export function termOf(company: Company, { sellsOrderId }: Contract, term: PlanTerm): Term {
  const { settlementId, termName, ration, amount } = term
  // Waiting documents reduce both amounts, but only approved ones make something refundable. On a
  // term of 10,000 with 3,000 approved and 1,000 waiting, 6,000 can be settled and 3,000 refunded;
  // a waiting refund of 500 lowers the latter to 2,500.
  return {
    settlementId, sellsOrderId, termName, ration, amount,
    wjamount: Math.max(cents(amount - takenAmount(company, settlementId, 'settle')), 0),
    yjamount: cents(settled(company, settlementId, 'settle') - takenAmount(company, settlementId, 'refund')),
  }
}

const inForce = (company: Company) =>
  contracts.of(company).filter(({ docType, status }) => docType === SALES && status === RUNNING)

/** The terms that can be settled or, for a refund, refunded. `early` includes those that would settle automatically. */
function open(company: Company, contract: Contract, jstype: unknown, early?: unknown) {
  // The type comes from a request body and may be a string, hence the conversion.
  const refund = Number(jstype) === REFUND
  // Automatic terms are hidden from manual settling, but their settled amounts can be refunded
  // like others.
  return contract.sevo.filter((term) =>
    (refund || early || term.autoSettlement !== AUTOMATIC) &&
    termOf(company, contract, term)[refund ? 'yjamount' : 'wjamount'] > 0)
}

const READERS = ['rs:sale:add', 'om:sale:view'] as const

post('/api/rs/getRecaiSettleDetail', READERS, ({ company, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  const { sellsOrderNo, sellsOrderAbstract } = contract
  // The term the user came from is moved to the top. The sort is stable, so the others keep the
  // order of the contract.
  return open(company, contract, body.jstype, body.advanceAccount)
    .map((term) => ({ ...termOf(company, contract, term), sellsOrderNo, sellsOrderAbstract }))
    .sort((a, b) => Number(sameId(body.settlementId, b.settlementId)) - Number(sameId(body.settlementId, a.settlementId)))
})

post('/api/rs/getRecaiSellsOrderNo', READERS, (call) => {
  const { company, body } = call
  // Contracts of one customer, or of all with `allTag`. Those without an open term are dropped, as
  // there would be nothing to choose.
  return newestFirst(inForce(company), 'createTime')
    .filter((row) => body.allTag || (sameId(body.relatedId, row.relatedId) && matches(body.subId, row.subId)))
    .filter((row) => open(company, row, body.jstype).length)
    .map((row) => ({ ...listed(call)(row), autoDeliver: deliveryOf(company, row) }))
})

/**
 * The `amount` of a plan is what is left to settle, not the full amount of the term, so it shrinks
 * with every settlement submitted.
 */
const planOf = (company: Company, contract: Contract, term: PlanTerm): OpenPlan => ({
  settlementId: term.settlementId,
  sellsOrderId: contract.sellsOrderId,
  sellsOrderAbstract: contract.sellsOrderAbstract,
  sellsOrderNo: contract.sellsOrderNo,
  settlementDate: term.settlementDate,
  relatedId: contract.relatedId,
  relatedName: contract.relatedName,
  subId: contract.subId,
  subName: subName(company, contract.relatedId, contract.subId),
  realName: nameOf(contract.suserId),
  termName: term.termName,
  autoSettlement: term.autoSettlement,
  autoSettlementStr: term.autoSettlement === AUTOMATIC ? '自动结算' : '手动结算',
  amount: termOf(company, contract, term).wjamount,
  billCategory: 1,
})

/** The open plan terms of all running sales contracts, sorted by planned date. */
export const openPlans = (company: Company) =>
  inForce(company)
    .flatMap((contract) => open(company, contract, RECEIVABLE, true).map((term) => planOf(company, contract, term)))
    .sort((a, b) => a.settlementDate.localeCompare(b.settlementDate))

// The keyword is applied before paging, so the pages are formed from the matches alone.
post('/api/rs/getUnReceivableList', 'rs:sale:view', ({ company, body }) => ({
  pageInfo: page(search(openPlans(company), body.keyword, 'sellsOrderAbstract', 'relatedName', 'sellsOrderNo'), body),
}))
