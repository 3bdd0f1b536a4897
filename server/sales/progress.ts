import { isOneOf } from '../../src/shell/status'
import {
  booked, cents, entries, moneyText, post, refuse, settled as counted, sum, takenAmount, type Company, type Kind,
} from '../core'
import { fulfilled } from '../goods'
import { contractKinds } from './kinds'
import { ABORTED, contracts, DONE, PURCHASES, readsContract, type Contract, type Line } from './records'
import { moneyOn } from './money'

const rest = (whole: number, part: number) => Math.max(cents(whole - part), 0)

const ofContract = (company: Company, { sellsOrderId }: Contract) => (kind: Kind) =>
  booked(company, kind, {}, { contractId: sellsOrderId })

/** Settled, unsettled and undelivered amount of a contract. A purchase counts as delivered once it is settled. */
export function progressOf(company: Company, contract: Contract) {
  const total = ofContract(company, contract)
  const settled = total(contractKinds[contract.docType].settled)
  const delivered = contract.docType === PURCHASES ? settled : total('delivered')
  return { settled, unsettled: rest(contract.amount, settled), undelivered: rest(contract.amount, delivered) }
}

/** Purchases are settled line by line. Sales are settled as a whole, so each line has its share of that. */
export function settledOnLine(company: Company, contract: Contract, line: Pick<Line, 'detailId' | 'amount'>) {
  if (contract.docType === PURCHASES) return takenAmount(company, line.detailId, 'settle')
  return contract.amount ? cents((progressOf(company, contract).settled * line.amount) / contract.amount) : 0
}

/** The lines to settle. A contract without lines is settled as if it had a single one for its whole amount. */
export function linesToSettle({ devo, sellsOrderId, sellsOrderAbstract, amount, signTime }: Contract) {
  const whole = { detailId: sellsOrderId, serviceName: sellsOrderAbstract, amount, createTime: signTime, serviceId: undefined }
  return devo.length ? devo : [whole]
}

type Parts = Pick<Contract, 'sevo' | 'devo'> & { agreed?: Parts }

const partsOf = ({ sevo, devo }: Parts) => [
  ...sevo.map(({ settlementId: id, termName: name, amount }) => ({ id, name, amount })),
  ...devo.map(({ detailId: id, serviceName: name, amount }) => ({ id, name, amount })),
]

/**
 * Refuses if more is settled on a plan term or line than its amount. Needed wherever a contract is changed or settled. While a
 * change is pending, both versions have to cover the settled amount.
 */
export function refuseOversettled(company: Company, contract: Parts, former: Parts = contract.agreed ?? contract) {
  const versions = [contract, former].map(partsOf)
  for (const { id, name } of versions.flat()) {
    const used = takenAmount(company, id, 'settle')
    const amount = Math.min(...versions.map((parts) => parts.find((part) => part.id === id)?.amount ?? 0))
    if (used > amount) refuse(`“${name}”已结算${moneyText(used)}元，超过合同中的${moneyText(amount)}元`)
  }
}

/** The signed purchase contracts for a sales contract, linked to it directly or by its project. */
export const purchasesFor = (company: Company, { sellsOrderId, projectId }: Contract) =>
  contracts.of(company).filter((one) =>
    one.docType === PURCHASES && one.signed > 0 &&
    (one.saleContractId === sellsOrderId || (!!projectId && one.projectId === projectId)))

/** The expenses of a contract, including those of its project that name no contract. */
const spent = (company: Company, { sellsOrderId, projectId }: Contract) =>
  sum(
    entries(company, 'expense').filter((entry) =>
      entry.contractId ? entry.contractId === sellsOrderId : !!projectId && entry.projectId === projectId),
    ({ amount }) => amount,
  )

/** The figures for the progress chart of a sales contract. */
export function saleFigures(company: Company, contract: Contract) {
  const total = ofContract(company, contract)
  const { settled: yjs, unsettled: wjs, undelivered: wjf } = progressOf(company, contract)
  const yskinfo = total('received')
  const purchases = purchasesFor(company, contract)
  const bought = (kind: Kind) => sum(purchases, (one) => ofContract(company, one)(kind))
  const [owed, yfk, ysp] = [bought('payable'), bought('paid'), bought('invoiceIn')]
  // Contracts that have ended cause no further costs.
  const toBook = purchases.filter(({ status }) => !isOneOf(status, ABORTED, DONE))
  const untaxed = sum(contract.devo, (line) => line.untaxAmount)
  return {
    yjs, wjs,
    yjf: total('delivered'), wjf,
    ykp: total('invoiceOut'), wkp: rest(yjs, total('invoiceOut')),
    ysk: sum(moneyOn(company, contract.sellsOrderId), ({ amount }) => Math.max(amount, 0)), yskinfo, wsk: rest(yjs, yskinfo),
    ybx: spent(company, contract),
    dbx: cents(
      sum(toBook, (one) => one.signed - ofContract(company, one)('payable')) +
        takenAmount(company, contract.sellsOrderId, 'surcharge'),
    ),
    yfk, wfk: rest(owed, yfk),
    ysp, wsp: rest(owed, ysp),
    sl: untaxed ? Number((contract.amount / untaxed - 1).toFixed(4)) : contract.taxRate,
  }
}

/** The received goods at contract prices, with tax. The stock value would be lower, since it excludes tax. */
const receivedOf = (company: Company, { devo }: Contract) =>
  sum(devo, ({ detailId, quantity, amount }) => (quantity ? cents((amount * fulfilled(company, detailId)) / quantity) : 0))

function purchaseFigures(company: Company, contract: Contract) {
  const total = ofContract(company, contract)
  const { settled: yjs, unsettled: wjs } = progressOf(company, contract)
  const terms = contract.sevo.map(({ settlementId }) => settlementId)
  const inApproval = sum(terms, (term) => takenAmount(company, term, 'settle') - counted(company, term, 'settle'))
  return {
    yjs, wjs,
    ybx: cents(yjs + total('expense')), dbx: cents(inApproval + takenAmount(company, contract.sellsOrderId, 'surcharge')),
    yrk: receivedOf(company, contract), osa: contract.amount,
    ykp: total('invoiceIn'), wkp: rest(yjs, total('invoiceIn')),
    ysk: total('paid'), wsk: rest(yjs, total('paid')),
  }
}

post('/api/om/getSellsordercircle', readsContract, ({ company, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  return contract.docType === PURCHASES ? purchaseFigures(company, contract) : saleFigures(company, contract)
})

post('/api/om/sellsOrderPurchaseSituation', readsContract, ({ company, body }) =>
  purchasesFor(company, contracts.get(company, body.sellsOrderId)).flatMap((purchase) =>
    purchase.devo.map((line) => {
      const settlementAmount = settledOnLine(company, purchase, line)
      const { serviceName, specification, price, quantity, amount } = line
      return {
        serviceName, specification, price, quantity, amount, settlementAmount,
        unSettlementAmount: cents(amount - settlementAmount),
        sellsOrderNo: purchase.sellsOrderNo,
        sellsOrderId: purchase.sellsOrderId,
      }
    })),
)
