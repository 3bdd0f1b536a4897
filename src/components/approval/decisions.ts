import { isMe } from '@/shell/session'
import type { Action } from '../document/actions'

/**
 * 驳回 and 同意 on the card of a document that waits for the user, else nothing. Both open the document, where the decision
 * is made: `...decisions(row, (action) => open(row, action))`
 */
export const decisions = (
  { verifierUserId }: { verifierUserId?: number | string | null },
  open: (action: 'reject' | 'agree') => unknown,
): Action[] =>
  isMe(verifierUserId)
    ? [{ label: '驳回', run: () => open('reject') }, { label: '同意', run: () => open('agree') }]
    : []
