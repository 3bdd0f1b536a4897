import { editedIn } from '@/components/document/conflicts'
import { sum, type Num } from '@/components/decimal'
import type { PartyKind } from '@/components/pick/records'
import { openCover } from '@/shell/covers'
import { ask, listOf } from '@/shell/http'
import { lazy } from '@/shell/lazy'
import { toast } from '@/shell/notice'
import { sameId } from '@/shell/session'
import { staleGuard } from '@/shell/visits'

const ReceiptPanel = lazy(() => import('./ReceiptPanel.vue'))

type Id = number | string

/** Money that came in, with what of it is still free. */
export interface OpenReceipt {
  receivId: number
  orderNo: string
  receivTime?: string
  /** The whole of it. */
  receivAmount?: Num
  notWriteOff: Num
}

/** What a document takes of a receipt. */
export interface ReceiptShare {
  receivId: number
  orderNo?: string
  writeoffAmount: Num
}

export const editedReceipt = editedIn<ReceiptShare>(['receivId', 'writeoffAmount'], {}, 'receivId')

interface Question {
  /** Whose receipts: 1 an employee, 2 a partner with its sub-account, if any. */
  payer: { skrId?: Id; skrType?: PartyKind; subId: Id }
  shares: ReceiptShare[]
  /** What the stored document keeps of receipts until it is decided: it can have that again. */
  kept?: ReceiptShare[]
}

/** The receipts of a payer that a document can take something of. */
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

/** Lets the user say how much of which receipts a document takes; answers with all of its shares. */
export async function shareReceipts(question: Question) {
  const isCurrent = staleGuard()
  const receipts = await openReceipts(question)
  if (!receipts || !isCurrent()) return undefined
  if (!receipts.length) return void toast('该收款人无可核销收款单')
  return openCover(ReceiptPanel, { receipts, held: question.shares }, '选择核销对象')
}
