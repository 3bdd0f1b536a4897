import { sameId } from '@/shell/session'

type Id = number | string

export interface CopyRecipient {
  userId?: Id
  realName?: string | string[]
  imgUrl?: string | null
  type?: number
  /** Chosen by the flow, so that nobody can take it out; false for those whom the submitter added. */
  delete?: boolean
}

export interface Approver extends CopyRecipient {
  /** The node of the flow. */
  verifierId?: Id
  /** Whom the submitter chose for a slot. */
  userList?: Id[]
}

export interface Chain {
  flowId: Id
  approvers: Approver[]
  copies: CopyRecipient[]
}

/** What the server answers for a document, and what it stores with it. */
export interface FlowAnswer {
  flowId?: Id | null
  verifierTabs?: Approver[] | null
  ccTabs?: CopyRecipient[] | null
}

export interface StoredChain {
  verifiers?: Approver[] | null
  ccList?: CopyRecipient[] | null
  /** Whose turn it is, in which step. */
  verifierUser?: { wfvtId?: number | string } | null
}

/** How a stored document marks the people whom its submitter added. */
const ADDED_APPROVER = 5
const ADDED_COPY = 4

/** A node whose people the submitter chooses. */
export const isSlot = ({ type, delete: fromFlow }: Approver) => fromFlow !== false && Number(type) > 7

/** The people chosen for a slot; a stored document joins their names into one text. */
export function peopleOf({ userList, realName }: Approver) {
  const names = typeof realName === 'string' ? realName.split(/[、,，]/) : (realName ?? [])
  return (userList ?? []).map((userId, at) => ({ userId: Number(userId), id: Number(userId), realName: names[at] ?? '' }))
}

const fromFlow = <P extends CopyRecipient>(people?: P[] | null) =>
  (people ?? []).map((person) => ({ ...person, delete: true }))
export const added = <P extends CopyRecipient>(people: P[]) => people.filter((person) => person.delete === false)

/** The chain of the latest answer. Whom the submitter added stays, and so do those chosen for a slot that still exists. */
export function merged(chain: Chain, answer: FlowAnswer, addedFirst = false): Chain {
  const approvers = fromFlow(answer.verifierTabs).map((node) => {
    const former = isSlot(node) && chain.approvers.find((one) => isSlot(one) && sameId(one.verifierId, node.verifierId))
    return former ? { ...node, realName: former.realName, imgUrl: former.imgUrl, userList: former.userList } : node
  })
  const own = added(chain.copies)
  const copies = fromFlow(answer.ccTabs)
  return {
    flowId: answer.flowId ?? '',
    approvers: [...approvers, ...added(chain.approvers)],
    copies: addedFirst
      ? [...own, ...copies.filter(({ userId }) => !own.some((one) => sameId(one.userId, userId)))]
      : [...copies, ...own],
  }
}

/** Takes up the choices of a stored document: the people added and those in slots. The flow's own come with the answer. */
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

/** The people whom the submitter added or put into slots, by id. */
export const ownChoices = ({ approvers, copies }: Chain) => ({
  added: [...added(approvers), ...added(copies)].map(({ userId }) => Number(userId)),
  slots: approvers.filter((one) => isSlot(one) && one.userList?.length).map(({ verifierId, userList }) => [verifierId, userList]),
})

/** What travels with a document that is saved or submitted. */
export const workflowInfo = ({ flowId, approvers, copies }: Chain) => ({
  flowId,
  ccTabs: copies,
  verifierTabs: added(approvers).map(({ userId }) => ({ userId })),
  verifierMaker: approvers.filter(isSlot).map(({ verifierId, type, userList }) => ({ verifierId, type, userList })),
})
