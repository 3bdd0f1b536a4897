import { defineStore } from 'pinia'
import { OF_ADVANCE, OF_SETTLEMENT } from '@/kits/money/records'
import { UNCLAIMED } from './records'
import type { WriteOffObject } from './writeOffKinds'

/** Keeps the selected tabs while the app runs. */
export const useClaimTabs = defineStore('claimTabs', {
  state: () => ({ list: UNCLAIMED as number, objects: 'settlement' as WriteOffObject['kind'] }),
})

/** Converts a write-off for the request. `isRecaiv` is the code of the object's kind or the id of the income category. */
export function claimItem(row: WriteOffObject, writeoffAmount: number) {
  if (row.kind === 'income') return { isRecaiv: row.categoryId, writeoffAmount }
  if (row.kind === 'lent') {
    const { billType, loanId, loanNo, repaymentTime, subject, amount: unamount } = row
    return {
      bcamount: '', billType, isRecaiv: OF_ADVANCE, loanId, loanNo, receivableId: loanId, repaymentTime, subject, unamount,
      writeoffAmount,
    }
  }
  const { settlementId, termName: settlementName, receivableId, receivableNo, sellsOrderId, sellsOrderNo } = row
  return {
    writeoffAmount, settlementId, settlementName, receivableId, receivableNo, sellsOrderId, sellsOrderNo, isRecaiv: OF_SETTLEMENT,
    sellsOrderAbstract: '',
  }
}
