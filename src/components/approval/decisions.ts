import { isMe } from '@/shell/session'
import type { Action } from '../document/actions'

/**
 * 驳回 and 同意 on the card of a document that waits for the user, else nothing. Mostly they open the document, where the
 * decision is made: `...decisions(row, (action) => open(row, action))`
 */
export const decisions = (
  { verifierUserId }: { verifierUserId?: number | string | null },
  begin: (action: 'reject' | 'agree') => unknown,
): Action[] =>
  isMe(verifierUserId)
    ? [{ label: '驳回', run: () => begin('reject') }, { label: '同意', run: () => begin('agree') }]
    : []
