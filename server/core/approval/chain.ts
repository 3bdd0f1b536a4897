/*
 * Works out who approves a document and who receives copies, from the flow that fits its row plus
 * the submitter's choices. `flowOf` picks the flow by category, sub-kind and amount; `stepsFor`
 * and `copiesFor` expand it into user ids, and `asApprover` and `asCopy` format those for display.
 * None of them stores anything, so drafts can be shown with the same rules that submission
 * applies.
 */
import { docKinds } from '../../../src/shell/docKinds'
import { employee, employees, type Company } from '../people'
import { origin } from '../settings'
import { approvals, rowOf, type AnyRow, type Approval, type Kind, type PlannedStep, type WorkflowInfo } from './documents'
import { ADDED, flowFor, SLOT, usersAt, type Flow } from './flows'

/** Approval steps of a flow with the submitter's choices. Without `info`, each slot gets its first possible approver. */
export function stepsFor(company: Company, flow: Flow | undefined, info?: WorkflowInfo): PlannedStep[] {
  const fromFlow = (flow?.nodes ?? []).map((node) => {
    const allowed = usersAt(company, node).map(({ id }) => id)
    const chosen = info?.verifierMaker?.find(({ verifierId }) => Number(verifierId) === node.verifierId)?.userList ?? []
    // Choices for a slot are intersected with the allowed users, so an id from outside the node is
    // dropped. If none remain, `userIds` is empty, and `submit` refuses such a step.
    const userIds = node.type < SLOT
      ? allowed
      : info ? allowed.filter((id) => chosen.map(Number).includes(id)) : allowed.slice(0, 1)
    return { verifierId: node.verifierId, type: node.type, name: node.name, userIds }
  })
  const staff = employees(company).map(({ id }) => id)
  const added = (info?.verifierTabs ?? []).map(({ userId }) => Number(userId)).filter((id) => staff.includes(id))
  return [...fromFlow, ...added.map((userId) => ({ type: ADDED, userIds: [userId] }))]
}

export function copiesFor(company: Company, flow: Flow | undefined, info?: WorkflowInfo) {
  const fixed = flow?.copies ?? []
  // A fixed recipient wins over an added one: fixed [3] with added [3, 5, 5] gives 3 as type 1 and
  // 5 once as type 4.
  const added = (info?.ccTabs ?? []).map(({ userId }) => Number(userId)).filter((id) => !fixed.includes(id))
  return [
    ...fixed.map((userId) => ({ userId, type: 1 })),
    ...[...new Set(added)].map((userId) => ({ userId, type: 4 })),
  ].filter(({ userId }) => employee(company, userId))
}

export function flowOf(kind: Kind, company: Company, row: AnyRow) {
  const category = kind.category?.(row) ?? docKinds[kind.name].category
  // Without an amount field, `flowFor` gets undefined and counts it as 0, so flows with a higher
  // minimum drop out.
  const size = kind.size ?? kind.amount
  return flowFor(company, category, kind.tabType?.(row), size && row[size])
}

/** Flow of a stored document, for another document that is based on it. */
export function flowOfDocument(company: Company, docId: unknown) {
  const approval = approvals.get(Number(docId))
  return approval?.company === company ? flowOf(approval.kind, company, rowOf(approval)) : undefined
}

const groupPicture = `${origin}/host/people.svg`

/** An approval step in the format of forms and details. */
export function asApprover(company: Company, { verifierId, type, name, userIds }: PlannedStep) {
  const people = userIds.map((id) => employee(company, id)).filter((one) => one !== undefined)
  const group = type >= SLOT
  return {
    verifierId,
    type,
    realName: (!group && name) || people.map(({ realName }) => realName).join('、'),
    imgUrl: group && people.length ? groupPicture : name ? '' : (people[0]?.imgUrl ?? ''),
    userId: userIds.length === 1 ? userIds[0] : undefined,
    userList: group ? userIds : undefined,
  }
}

/** A copy recipient in the format of forms and details. */
export function asCopy(company: Company, copy: Approval['copies'][number]) {
  const { realName, imgUrl } = employee(company, copy.userId)!
  return { ...copy, realName, imgUrl }
}
