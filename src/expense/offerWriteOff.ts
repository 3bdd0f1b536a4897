import type { PartyKind } from '@/components/pick/records'
import { ask, lockWhile } from '@/shell/http'
import { amountOf, moneyFormat } from '@/shell/format'
import { replace } from '@/shell/nav'
import { confirm } from '@/shell/notice'

interface Submitted {
  erId: number | string
  erType: number | string
  amount: number
  payee: { id?: number | string; kind?: PartyKind; subId?: number | string }
}

/**
 * After a submission, offers to write off the payee's open advances against the document. Returns true if the user accepts: the
 * form has then been replaced by the write-off screen. Offers nothing if the balance cannot be loaded.
 */
export async function offerWriteOff({ erId, erType, amount, payee }: Submitted) {
  const { id: skrId, kind: skrType, subId } = payee
  const open = amountOf(await lockWhile(ask('/api/es/ExpenditureRecordLeftMoney', { skrId, skrType, subId })))
  const wanted = !!open && (await confirm(`你有未核销借款${moneyFormat(open)}元人民币，本次支出报销是否要核销借款？`))
  if (wanted) replace('expenseChargeOff', { erId, expectAmount: amount, skrId, skrType, subId, erType, verifiers: [] })
  return wanted
}
