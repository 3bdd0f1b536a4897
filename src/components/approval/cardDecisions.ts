import { toast } from '@/shell/notice'
import { useSession } from '@/shell/session'
import { decisions } from './decisions'
import { decide } from './useApproval'

type Id = number | string

/** Buttons 驳回 and 同意 for a card of a list: the user decides there, without opening the document. */
export const cardDecisions = (
  { verifierUserId, wfvtId }: { verifierUserId?: Id | null; wfvtId?: Id | null },
  /** The user to send with the decision: the approver or, if the server expects that, the document's creator. */
  userId: Id | undefined = useSession().userId,
) =>
  decisions({ verifierUserId }, async (action) => {
    const decision = await decide({ wfvtId: wfvtId ?? undefined, userId }, action === 'agree')
    if (decision?.sent) toast(decision.sent.message)
  })
