import { isMe } from '@/shell/session'
import type { Action } from '../document/actions'

/**
 * Buttons 驳回 and 同意 for the card of a document, if the user is its current approver. In most lists, they open the document,
 * where the user then decides: `...decisions(row, (action) => open(row, action))`
 */
export const decisions = (
  { verifierUserId }: { verifierUserId?: number | string | null },
  begin: (action: 'reject' | 'agree') => unknown,
): Action[] =>
  isMe(verifierUserId)
    ? [{ label: '驳回', run: () => begin('reject') }, { label: '同意', run: () => begin('agree') }]
    : []
