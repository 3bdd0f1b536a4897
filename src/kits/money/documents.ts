import { openPanel } from '@/shell/panels'
import { OF_ADVANCE, OF_SETTLEMENT, type Payment, type WriteOff } from './records'

const openReport = (erId: number) => openPanel('expenseInfo', { erId })
const openAdvance = (loanId: number) => openPanel('setLoanInfo', { loanId })
const openSettlement = (SettlementId: number) => openPanel('settlementInfo', { SettlementId })

/** Returns a function that opens the document of a write-off, or undefined if there is none. */
export function openWrittenOff({ isRecaiv, detailName, receivableId }: WriteOff) {
  if (!receivableId) return undefined
  if (detailName === '支出退款单') return () => openReport(receivableId)
  if (Number(isRecaiv) === OF_ADVANCE) return () => openAdvance(receivableId)
  return Number(isRecaiv) === OF_SETTLEMENT ? () => openSettlement(receivableId) : undefined
}

const paid: Record<number, { name: string; open: (id: number) => unknown }> = {
  1: { name: '支出报销单', open: (erId) => openPanel('expenseInfo', { erId, receipts: 'withoutContract' }) },
  2: { name: '预支申请/其他单', open: openAdvance },
  3: { name: '应收结算单', open: openSettlement },
}

export const paymentType = (source: unknown) => paid[Number(source)]?.name ?? '其他'

/** Returns a function that opens the document that a payment pays, or undefined for unknown kinds. */
export function openPaid({ source, targetId }: Pick<Payment['list'][number], 'source' | 'targetId'>) {
  const kind = paid[source]
  return kind && targetId ? () => kind.open(targetId) : undefined
}
