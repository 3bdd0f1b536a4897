import { toast } from '@/shell/notice'
import { useSession } from '@/shell/session'
import { decisions } from './decisions'
import { decide } from './useApproval'

type Id = number | string

/** 驳回 and 同意 on the card of a document that is short enough to be decided on from there. */
export const cardDecisions = (
  { verifierUserId, wfvtId }: { verifierUserId?: Id | null; wfvtId?: Id | null },
  /** Whom the decision is sent for: the approver, unless these documents want their creator. */
  userId: Id | undefined = useSession().userId,
) =>
  decisions({ verifierUserId }, async (action) => {
    const decision = await decide({ wfvtId: wfvtId ?? undefined, userId }, action === 'agree')
    if (decision?.sent) toast(decision.sent.message)
  })
