import { sum } from '@/components/decimal'
import type { SellsOrder } from '@/kits/contract/records'
import { advanceOnWire, blankAdvance, type AdvanceDraft } from './advanceForm'
import { ofContract } from './prepaymentForm'
import { PREPAYMENT } from './records'

/** The form data of a prepayment in two steps. If it has a contract, the terms are linked in the second step. */
export interface SteppedDraft extends AdvanceDraft {
  contract?: SellsOrder
}

export const blankStepped = (): SteppedDraft => blankAdvance(PREPAYMENT)

/** Defaults from the contract. The amount is everything that is not settled yet. */
export function onContract(contract: SellsOrder) {
  const { payee, projectId, projectName } = ofContract(contract)
  return {
    contract, payee, projectId, projectName, subject: `${contract.sellsOrderAbstract ?? ''}预付款`,
    amount: sum((contract.sevo ?? []).map(({ wjamount }) => wjamount)),
  }
}

export function steppedOnWire({ contract, ...form }: SteppedDraft, submit: boolean) {
  const { loanId: _id, relatedBankId: _bank, ...body } = advanceOnWire(form, submit)
  return {
    ...body, billType: String(PREPAYMENT), amount: Number(form.amount),
    ...(contract && { sellOrderId: contract.sellsOrderId, ownerId: contract.userId }),
  }
}
