/** Settlement of purchase contracts: the amounts of plan terms, contract lines and prepayments that a settlement uses. */
import { DRAFT, IN_APPROVAL, REJECTED, SUBMITTED, type SettledTerm } from '../../src/expense/records'
import { AUTOMATIC } from '../../src/settlement/records'
import { isOneOf } from '../../src/shell/status'
import {
  cents, debts, moneyText, refuse, releaseParts, reserveAdvances, sum, takenAmount, takenBy, takeParts, writeOffOldest,
  type Company, type Debt, type Who,
} from '../core'
import { contracts, linesToSettle, RUNNING, typeName, type Contract, type Term } from '../sales'
import { linesOf } from '../spending'
import type { Report } from './records'

/** The unused prepayments on a contract, the oldest first. */
export const prepayments = (company: Company, contractId: unknown) =>
  debts(company, 'lent')
    .filter((advance) => advance.contractId === Number(contractId))
    .sort((a, b) => a.date.localeCompare(b.date))

/** Reserves the terms, lines and prepayments of a submitted settlement, so that no other document can use them. */
export function hold(company: Company, { erId, amount, settlements, writeOffAmount, sellOrderId }: Report) {
  const contract = contracts.find(company, sellOrderId)
  if (!contract) return
  if (contract.status !== RUNNING) refuse('只能结算执行中的合同')
  if (writeOffAmount < 0) refuse('核销金额不能小于0')
  if (cents(sum(settlements, (term) => term.amount) + writeOffAmount) !== amount) refuse('结算单明细金额不等于付款计划金额')
  const terms = settlements.map(({ settlementId, amount: part }) => {
    const term = contract.sevo.find((one) => one.settlementId === settlementId) ?? refuse('付款计划已变化，请重新关联')
    return { fromId: settlementId, amount: part, whole: term.amount, name: term.termName }
  })
  const lines = linesOf(company, erId).flatMap(({ detailId, amount: part }) => {
    const line = linesToSettle(contract).find((one) => one.detailId === detailId)
    return line ? [{ fromId: line.detailId, amount: part, whole: line.amount, name: line.serviceName }] : []
  })
  takeParts(company, erId, 'settle', [...terms, ...lines])

  const missing = reserveAdvances(company, erId, prepayments(company, sellOrderId), writeOffAmount)
  if (missing > 0) refuse(`合同的预付款只剩${moneyText(cents(writeOffAmount - missing))}元可核销`)
}

/** Writes off the reserved prepayments against an approved settlement. */
export function useHeld(who: Who, { erId, sellOrderId, writeOffAmount, createTime }: Report, debt: Debt) {
  releaseParts(who.company, erId, 'writeOff')
  if (writeOffAmount) writeOffOldest(who, prepayments(who.company, sellOrderId), debt, writeOffAmount, createTime)
}

/** Makes the refunded part of terms and lines available for settlement again. The amounts of a refund are negative. */
export function openAgain(company: Company, { erId, settlements, lines = [] }: Report) {
  const parts = [
    ...settlements.map(({ settlementId, amount }) => ({ fromId: settlementId, amount })),
    ...lines.flatMap(({ detailId, amount }) => (detailId ? [{ fromId: detailId, amount }] : [])),
  ]
  takeParts(company, erId, 'settle', parts.map((part) => ({ ...part, whole: Infinity })))
}

const CHANGEABLE = [DRAFT, REJECTED, SUBMITTED, IN_APPROVAL]

/** The terms of a settlement and, while it can be changed, the other open terms of its contract. */
export function termsOf(company: Company, report: Report): SettledTerm[] {
  const { erId, status, settlements, sellOrderId, createTime } = report
  const contract = contracts.find(company, sellOrderId)
  if (!contract) return []
  const own = takenBy(company, erId, 'settle')
  const shareOf = ({ settlementId }: Term) => settlements.find((one) => one.settlementId === settlementId)
  const isAutomatic = ({ autoSettlement }: Term) => autoSettlement === AUTOMATIC
  // Terms that settle automatically are only offered if the settlement already has one of them.
  const early = contract.sevo.some((term) => isAutomatic(term) && shareOf(term))
  return contract.sevo.flatMap((term) => {
    const { settlementId, termName, ration, amount: whole } = term
    const share = shareOf(term)
    const held = sum(own.filter(({ fromId }) => fromId === settlementId), ({ amount }) => amount)
    const alreadyAmount = cents(takenAmount(company, settlementId, 'settle') - held)
    const shouldAmount = cents(whole - alreadyAmount)
    if (!share && !(isOneOf(status, ...CHANGEABLE) && shouldAmount > 0 && (early || !isAutomatic(term)))) return []
    return [{
      settlementId, settlementName: termName, typeName: typeName(company, contract), ratio: ration, shouldAmount, alreadyAmount,
      amount: share?.amount ?? 0, settlementTime: createTime, note: share ? 'true' : '',
    }]
  })
}

export const openTerms = (company: Company, { sevo }: Contract) =>
  sevo
    .map((term) => ({ ...term, amount: cents(term.amount - takenAmount(company, term.settlementId, 'settle')) }))
    .filter(({ amount }) => amount > 0)
