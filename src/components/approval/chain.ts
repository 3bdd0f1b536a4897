import { sameId } from '@/shell/session'

type Id = number | string

export interface CopyRecipient {
  userId?: Id
  realName?: string | string[]
  imgUrl?: string | null
  type?: number
  /** True for people set by the flow, who cannot be removed; false for people added by the submitter. */
  delete?: boolean
}

export interface Approver extends CopyRecipient {
  /** Id of the approval step in the flow. */
  verifierId?: Id
  /** Ids of the users that the submitter chose for a slot. */
  userList?: Id[]
}

export interface Chain {
  flowId: Id
  approvers: Approver[]
  copies: CopyRecipient[]
}

/** The flow that the server has found for a document. */
export interface FlowAnswer {
  flowId?: Id | null
  verifierTabs?: Approver[] | null
  ccTabs?: CopyRecipient[] | null
}

export interface StoredChain {
  verifiers?: Approver[] | null
  ccList?: CopyRecipient[] | null
  /** The current approval step. */
  verifierUser?: { wfvtId?: number | string } | null
}

/** In stored documents, `type` of the people added by the submitter. */
const ADDED_APPROVER = 5
const ADDED_COPY = 4

/** True for an approval step whose approvers are chosen by the submitter. */
export const isSlot = ({ type, delete: fromFlow }: Approver) => fromFlow !== false && Number(type) > 7

/** The people chosen for a slot. In stored documents, `realName` is one text with all their names. */
export function peopleOf({ userList, realName }: Approver) {
  const names = typeof realName === 'string' ? realName.split(/[、,，]/) : (realName ?? [])
  return (userList ?? []).map((userId, at) => ({ userId: Number(userId), id: Number(userId), realName: names[at] ?? '' }))
}

const fromFlow = <P extends CopyRecipient>(people?: P[] | null) =>
  (people ?? []).map((person) => ({ ...person, delete: true }))
export const added = <P extends CopyRecipient>(people: P[]) => people.filter((person) => person.delete === false)

/** Replaces the flow by a new one. People added by the submitter stay, and so do people in slots that the new flow has, too. */
export function merged(chain: Chain, answer: FlowAnswer, addedFirst = false): Chain {
  const approvers = fromFlow(answer.verifierTabs).map((node) => {
    const previous = isSlot(node) && chain.approvers.find((one) => isSlot(one) && sameId(one.verifierId, node.verifierId))
    return previous ? { ...node, realName: previous.realName, imgUrl: previous.imgUrl, userList: previous.userList } : node
  })
  const addedCopies = added(chain.copies)
  const copies = fromFlow(answer.ccTabs)
  return {
    flowId: answer.flowId ?? '',
    approvers: [...approvers, ...added(chain.approvers)],
    copies: addedFirst
      ? [...addedCopies, ...copies.filter(({ userId }) => !addedCopies.some((one) => sameId(one.userId, userId)))]
      : [...copies, ...addedCopies],
  }
}

/**
 * Restores the submitter's choices from a stored document: added people and slots. The flow's people are requested again.
 * `everyCopy` treats all copy recipients as added ones.
 */
export function choicesOf({ verifiers, ccList }: StoredChain, everyCopy = false): Chain {
  const isAdded = (person: CopyRecipient, type: number) => person.delete === false || (!person.delete && person.type === type)
  const copies = (ccList ?? []).filter((person) => everyCopy || isAdded(person, ADDED_COPY))
  return {
    flowId: '',
    approvers: (verifiers ?? [])
      .filter((person) => isAdded(person, ADDED_APPROVER) || isSlot(person))
      .map((person) => ({ ...person, delete: !isAdded(person, ADDED_APPROVER) })),
    copies: copies
      .filter(({ userId }, at) => !copies.slice(0, at).some((one) => sameId(one.userId, userId)))
      .map((person) => ({ ...person, delete: false })),
  }
}

/** Ids of the people that the submitter has added or chosen for slots. */
export const ownChoices = ({ approvers, copies }: Chain) => ({
  added: [...added(approvers), ...added(copies)].map(({ userId }) => Number(userId)),
  slots: approvers.filter((one) => isSlot(one) && one.userList?.length).map(({ verifierId, userList }) => [verifierId, userList]),
})

/** The field `workflowInfo` of a request that saves or submits a document. */
export const workflowInfo = ({ flowId, approvers, copies }: Chain) => ({
  flowId,
  ccTabs: copies,
  verifierTabs: added(approvers).map(({ userId }) => ({ userId })),
  verifierMaker: approvers.filter(isSlot).map(({ verifierId, type, userList }) => ({ verifierId, type, userList })),
})
