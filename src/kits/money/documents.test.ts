/*
 * Checks which panel a write-off or a payment opens and under which parameter name the id is
 * passed. The openers are built with the table; each test then calls its own and looks at the
 * mocked `openPanel`.
 */
import { expect, test, vi } from 'vitest'
import { openPanel } from '@/shell/panels'
import { openPaid, openWrittenOff } from './documents'
import type { Payment, WriteOff } from './records'

vi.mock('@/shell/panels', () => ({ openPanel: vi.fn() }))

const writtenOff = (item: object) =>
  openWrittenOff({ receivableId: 7, detailName: '应收结算单', ...item } as WriteOff)
const paid = (source: number) => openPaid({ source, targetId: 7 } as Payment['list'][0])

// The refund row has `isRecaiv` 0, which alone would lead to `settlementInfo`: `detailName` has to
// be compared first.
test.each([
  ['a received settlement', writtenOff({ isRecaiv: 0 }), 'settlementInfo', { SettlementId: 7 }],
  ['a repaid advance', writtenOff({ isRecaiv: -1 }), 'setLoanInfo', { loanId: 7 }],
  ['a refund of an expense report', writtenOff({ isRecaiv: 0, detailName: '支出退款单' }), 'expenseInfo', { erId: 7 }],
  ['income without a document', writtenOff({ isRecaiv: 31 }), undefined, {}],
  ['a paid expense report', paid(1), 'expenseInfo', { erId: 7, receipts: 'withoutContract' }],
  ['a paid advance', paid(2), 'setLoanInfo', { loanId: 7 }],
  ['a refund to a customer', paid(3), 'settlementInfo', { SettlementId: 7 }],
])('opens the panel for %s, if there is one', (_, open, panel, id) => {
  // Earlier rows leave their calls in the mock, so just the last one counts.
  open?.()
  if (panel) expect(openPanel).toHaveBeenLastCalledWith(panel, id)
  else expect(open).toBeUndefined()
})
