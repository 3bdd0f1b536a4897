import { sum, type Num } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { PartyKind } from '@/components/pick/records'
import { openCover } from '@/shell/covers'
import { ask, listOf } from '@/shell/http'
import { lazy } from '@/shell/lazy'
import { toast } from '@/shell/notice'
import { sameId } from '@/shell/session'
import { staleGuard } from '@/shell/visits'

const ReceiptPanel = lazy(() => import('./ReceiptPanel.vue'))

type Id = number | string

/** A receipt that is not written off completely. `notWriteOff` is the open amount. */
export interface OpenReceipt {
  receivId: number
  orderNo: string
  receivTime?: string
  receivAmount?: Num
  notWriteOff: Num
}

/** The amount of a receipt that a document writes off. */
export interface ReceiptShare {
  receivId: number
  orderNo?: string
  writeoffAmount: Num
}

export const editedReceipt = editedIn<ReceiptShare>(['receivId', 'writeoffAmount'], {}, 'receivId')

interface Question {
  /** The employee or partner whose receipts are offered. `skrType` is the kind; `subId` is a sub-account of the partner. */
  payer: { skrId?: Id; skrType?: PartyKind; subId: Id }
  shares: ReceiptShare[]
  /** Amounts that the stored document reserves until it is approved or rejected. They are available to it again. */
  kept?: ReceiptShare[]
}

/** Loads the receipts of a payer, with the amounts in `kept` added to their open amounts. */
async function openReceipts({ payer, kept = [] }: Question) {
  const answer = await ask<object>('/api/fs/selectFsReceiptsAllhx', payer)
  if (!answer) return undefined
  const free = listOf<OpenReceipt>(answer)
  const own = kept.map(({ receivId, orderNo = '', writeoffAmount }): OpenReceipt => {
    const row = free.find((one) => sameId(one.receivId, receivId))
    return { orderNo, ...row, receivId, notWriteOff: sum([row?.notWriteOff, writeoffAmount]) }
  })
  return [...own, ...free.filter(({ receivId }) => !own.some((one) => sameId(one.receivId, receivId)))]
}

/** Lets the user choose receipts, and how much of each to write off. Returns all shares of the document. */
export async function shareReceipts(question: Question) {
  const isCurrent = staleGuard()
  const receipts = await openReceipts(question)
  if (!receipts || !isCurrent()) return undefined
  if (!receipts.length) return void toast('该收款人无可核销收款单')
  return openCover(ReceiptPanel, { receipts, held: question.shares }, '选择核销对象')
}
