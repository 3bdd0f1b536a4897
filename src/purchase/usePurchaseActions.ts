/*
 * Builds the buttons and start actions of a purchase contract on top of the actions that the
 * contract kit shares. The kit supplies the order, its id and the permission checks; this code
 * adds the prepayment and the settlement, which both ask the server first and then open a form.
 * The same functions serve the buttons at the foot of the page and the actions started by name
 * from outside, so a check added to one of them covers both ways in.
 */
import type { Actions } from '@/components/document/actions'
import { figuresOf } from '@/kits/contract/api'
import { ABORTED, RUNNING, type SellsOrder } from '@/kits/contract/records'
import { useContractActions, type Detail } from '@/kits/contract/useContractActions'
import { go } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { can } from '@/shell/session'
import { isOneOf } from '@/shell/status'
import { staleGuard } from '@/shell/visits'
import { purchaseLoanNotPay } from './api'
import { purchaseContract } from './contractKind'
import type { PurchaseFigures } from './records'

/** Actions for a loaded purchase contract. */
export function usePurchaseActions(detail: () => Detail) {
  // `detail` is handed on uncalled, so no contract is captured when the composable is set up.
  const contract = useContractActions(purchaseContract, detail)
  const { order, id, may } = contract

  const renew = () => contract.open('xufei')

  // The guard is taken before the request, so that an answer arriving after the user has moved on
  // neither shows a message nor navigates. `Number` makes a `wjs` of "0.00" or null count as 0,
  // which stops with a message; a missing `wjs` gives NaN and lets the form open.
  async function prepay() {
    const isCurrent = staleGuard()
    const answer = await figuresOf<PurchaseFigures>(id())
    if (!isCurrent()) return
    if (answer.status !== 200) return toast(answer.message)
    if (Number(answer.data?.wjs) === 0) return toast('该合同已结算完！')
    go('advancePayment', { id: -1, sellId: id() })
  }

  // An answer without a list ends the action silently, whereas an empty list is truthy and leads
  // on to the form. One unpaid prepayment is enough to block the settlement.
  async function settle() {
    const isCurrent = staleGuard()
    const unpaid = await purchaseLoanNotPay(id())
    if (!unpaid || !isCurrent()) return
    if (unpaid.length) return toast('该采购合同有未付款的预付款单据，请先将预付款单据付款后再进行结算!')
    go('procurementHasOrder', { id: -1, soId: id() })
  }

  /** Menu 更多 of a contract in execution. */
  const more = () => [
    may('change') && contract.change,
    may('finish') && contract.finish,
    contract.mayCopy() && contract.copy,
    may('pause') && contract.abort,
    may('delete') && contract.remove,
    can('er:er:add') && contract.surcharge,
    contract.mine() && contract.withdraw,
  ]

  return {
    /** Buttons at the foot of the page. */
    buttons(): Actions {
      // The status is read on each call, so the buttons follow a contract that is reloaded. A
      // condition that fails leaves `false` in the array in place of a button.
      const running = order().status === RUNNING
      return [
        ...contract.buttons(more, renew),
        running && { label: '预付', run: prepay },
        running && can('es:purchase:new') && { label: '结算', run: settle, primary: true },
      ]
    },

    /** Actions of the creator in a panel. */
    own: (doc: SellsOrder) => [
      ...contract.own(doc),
      ...(doc.status === ABORTED ? [contract.reopen] : []),
      ...(isOneOf(doc.status, RUNNING, ABORTED) ? [contract.copy] : []),
    ],

    /** Actions that a list or a message can start when it opens the contract. */
    start: { ...contract.start, handleChange2: renew, prepaidTo: prepay, expenseTo: settle },
  }
}
