import { PURCHASE } from '../../src/expense/records'
import { AUTOMATIC } from '../../src/settlement/records'
import { cents, post, refuse, reply, takenAmount, withDocumentName, type Body, type Company } from '../core'
import { contracts, linesToSettle, type Contract } from '../sales'
import { save } from './save'
import { openTerms } from './settle'
import { submit } from './states'

/** Spreads an amount over the open contract lines in their order. */
function linesUpTo(company: Company, contract: Contract, amount: number): Body[] {
  let left = amount
  return linesToSettle(contract).flatMap(({ detailId, serviceId, amount: whole, createTime }) => {
    const part = Math.min(left, cents(whole - takenAmount(company, detailId, 'settle')))
    left = cents(left - part)
    return part > 0 ? [{ detailId, serviceId, amount: part, expensesDate: createTime, expensesType: contract.orderType }] : []
  })
}

/** The request that the editor would send to settle a whole term of a purchase contract. */
export function settlementOf(company: Company, contract: Contract, term: { settlementId: number; amount: number }): Body {
  const { sellsOrderId: sellOrderId, sellsOrderAbstract, deptId, projectId } = contract
  const { settlementId, amount } = term
  return {
    erType: PURCHASE, sellOrderId, erSubject: `${sellsOrderAbstract}结算`, deptId, projectId,
    details: linesUpTo(company, contract, amount), settlements: [{ settlementId, amount }],
  }
}

/** Settles one open term of each listed contract. If a contract is listed twice, two of its terms are settled. */
post('/api/es/batchReceivable', 'es:purchase:new', (call) => {
  const { company, body } = call
  const ids: unknown[] = body.sellsOrderIds ?? []
  if (!ids.length) refuse('请选择采购合同')
  for (const id of ids) {
    const contract = contracts.get(company, id)
    const { erTime: createTime, expectedPaymentTime, userId: suserId } = body
    withDocumentName(contract.sellsOrderNo, () => {
      const term = openTerms(company, contract).find(({ autoSettlement }) => autoSettlement !== AUTOMATIC) ??
        refuse('没有待结算的付款计划')
      submit(call, save(call, { ...settlementOf(company, contract, term), createTime, expectedPaymentTime, suserId }))
    })
  }
  return reply(`已提交${ids.length}张结算单`)
})
