/*
 * Runs documents through their approval. approvable ties a table to its settings and returns the
 * operations on its documents; submit turns the matching flow and the submitter's choices into
 * steps, and decide works on the step that waits until finish sets the document's status and calls
 * the kind's callback. The maps approvals, steps and trails hold this state outside the documents,
 * keyed by document or step id. move and handOver register an undo before they change anything, so
 * that a refusal later in the request can roll the change back.
 */
import { docKinds, trailCode, type DocKindName } from '../../src/shell/docKinds'
import { at, hoursAfter, now } from './clock'
import type { Attachment } from './files'
import { ADDED, flowFor, SLOT, usersAt, type Flow } from './flows'
import { documentSeen, notify } from './messages'
import type { Call } from './operations'
import { employee, employees, nameOf, type Company, type Employee } from './people'
import { refuse } from './refusal'
import { origin } from './settings'
import { newId, onEmpty, onRemove, type Table } from './store'
import { onRefusal, put, remember } from './undo'

/** What an editor sends of its approver chain: the people whom the submitter chose, added or copied. */
export interface WorkflowInfo {
  /**
   * submit refuses when this differs from the flow that now applies, since the people were then
   * chosen for other steps.
   */
  flowId?: number | string
  verifierMaker?: { verifierId: number; userList?: number[] }[]
  verifierTabs?: { userId: number }[]
  ccTabs?: { userId: number }[]
}

interface PlannedStep {
  verifierId?: number
  type: number
  name?: string
  /** One of them decides. */
  userIds: number[]
}

interface Step extends PlannedStep {
  /**
   * Given anew at each submission, so an id from an earlier round cannot decide a later one.
   */
  wfvtId: number
}

interface Approval {
  kind: Kind
  docId: number
  company: Company
  /** The submitter's choices, kept with a draft. */
  info?: WorkflowInfo
  state: 'draft' | 'waiting' | 'approved' | 'rejected'
  steps: Step[]
  /** Position of the step that waits. */
  current: number
  /**
   * Type 1 marks copies that the flow prescribes, type 4 those that the submitter added.
   */
  copies: { userId: number; type: number }[]
  submitted: string
}

type Who = Pick<Call, 'company' | 'user'>

interface Settings<Row> {
  /** Names of the fields that the inbox shows, and of the creator. */
  number: keyof Row & string
  title: keyof Row & string
  creator: keyof Row & string
  amount?: keyof Row & string
  created?: keyof Row & string
  /** Where the sub-kinds have trails of their own. */
  subKind?: keyof Row & string
  /** The sub-kind by which the flow is chosen, as the editor asks for it. */
  tabType?: (row: Row) => unknown
  statusField?: keyof Row & string
  status: { waiting: number | string; approved: number | string; rejected: number | string }
  /** What approval brings about. A refusal here keeps the step open; what is returned becomes the answer's data. */
  approved?: (row: Row, who: Who) => unknown
  rejected?: (row: Row, who: Who) => void
}

type AnyRow = Record<string, unknown>

interface Kind extends Settings<AnyRow> {
  name: DocKindName
  rows: Table<AnyRow>
}

const kinds: Kind[] = []
/**
 * Keyed by the document id alone, as trails is, so ids must not repeat across tables or companies.
 */
const approvals = new Map<number, Approval>()
/**
 * Steps of earlier rounds stay here. ownStep turns them down, because their approval is no longer
 * waiting.
 */
const steps = new Map<number, { approval: Approval; step: Step }>()

export const SUBMITTED = 1
export const COMMENT = 2
export const HANDED_OVER = 3
export const NOTE = 4
export const AGREED = 6
export const REJECTED = 7
/**
 * Appears in the last row of trailOf while a step waits and is not stored in a trail.
 */
const PENDING = 99

interface Entry {
  userId: number
  operationType: number
  operationTypeName: string
  updateTime: string
  opinion: string
  fjList: Attachment[]
  step?: Step
}

const trails = new Map<number, Entry[]>()
// kinds is left alone, since it holds registrations and not data.
onEmpty(() => [approvals, steps, trails].forEach((kept) => kept.clear()))
onRemove((_, id) => {
  put(approvals, id)
  put(trails, id)
})

type Words = Partial<Pick<Entry, 'opinion' | 'fjList' | 'step'>>

function record(docId: number, user: Employee, operationType: number, operationTypeName: string, words: Words = {}) {
  const entry = {
    userId: user.id, operationType, operationTypeName, updateTime: now(), opinion: '', fjList: [], ...words,
  }
  // A longer copy replaces the list, so the former array stays as it was and can be put back after
  // a refusal.
  put(trails, docId, [...(trails.get(docId) ?? []), entry])
}

const rowOf = ({ kind, company, docId }: Approval) => kind.rows.find(company, docId) ?? refuse('单据已被删除')
/**
 * Gives the one step that may be decided now, or undefined for a draft or a finished approval.
 * ownStep compares it by identity, so a step has to be changed in place and not replaced by a
 * copy.
 */
const waiting = (approval: Approval) => (approval.state === 'waiting' ? approval.steps[approval.current] : undefined)
const setStatus = (kind: Kind, row: AnyRow, status: unknown) => void (row[kind.statusField ?? 'status'] = status)

function tell(approval: Approval, userIds: number[], title: string, markdown = '') {
  // Kinds that no message knows lead to the inbox.
  const source = docKinds[approval.kind.name].sources?.[0] ?? 32
  notify(approval.company, userIds, { title, markdown, source, targetId: approval.docId })
}

const heading = (approval: Approval) => {
  // Refuses when the document is gone, so a decision on a deleted document stops here.
  const row = rowOf(approval)
  return `${nameOf(row[approval.kind.creator])}的${docKinds[approval.kind.name].name}${row[approval.kind.number] ?? ''}`
}

/** The people of a flow with the submitter's choices; without any, a slot takes the first who may approve there. */
function stepsFor(company: Company, flow: Flow | undefined, info?: WorkflowInfo): PlannedStep[] {
  const fromFlow = (flow?.nodes ?? []).map((node) => {
    const allowed = usersAt(company, node).map(({ id }) => id)
    const chosen = info?.verifierMaker?.find(({ verifierId }) => Number(verifierId) === node.verifierId)?.userList ?? []
    // With 4, 7 and 9 allowed and 7 and 12 chosen, a slot gets 7, since a choice outside the
    // allowed people is dropped. With info but no choice it stays empty, which submit refuses;
    // without info it gets 4. Below SLOT the choice is ignored and all allowed people may decide.
    const userIds = node.type < SLOT
      ? allowed
      : info ? allowed.filter((id) => chosen.map(Number).includes(id)) : allowed.slice(0, 1)
    return { verifierId: node.verifierId, type: node.type, name: node.name, userIds }
  })
  const staff = employees(company).map(({ id }) => id)
  // People who are not employees of the company drop out. Each remaining one becomes a step of its
  // own after the flow's steps, in the order sent.
  const added = (info?.verifierTabs ?? []).map(({ userId }) => Number(userId)).filter((id) => staff.includes(id))
  return [...fromFlow, ...added.map((userId) => ({ type: ADDED, userIds: [userId] }))]
}

function copiesFor(company: Company, flow: Flow | undefined, info?: WorkflowInfo) {
  const fixed = flow?.copies ?? []
  // With 3 fixed and 3, 5 and 5 added, the result is 3 as type 1 and 5 once as type 4, provided
  // both are employees.
  const added = (info?.ccTabs ?? []).map(({ userId }) => Number(userId)).filter((id) => !fixed.includes(id))
  return [
    ...fixed.map((userId) => ({ userId, type: 1 })),
    ...[...new Set(added)].map((userId) => ({ userId, type: 4 })),
  ].filter(({ userId }) => employee(company, userId))
}

const flowOf = (kind: Kind, company: Company, row: AnyRow) =>
  flowFor(company, docKinds[kind.name].category, kind.tabType?.(row), kind.amount && row[kind.amount])

const groupPicture = `${origin}/host/people.svg`

/** An approver as editors and details show one. */
export function asApprover(company: Company, { verifierId, type, name, userIds }: PlannedStep) {
  const people = userIds.map((id) => employee(company, id)).filter((one) => one !== undefined)
  const group = type >= SLOT
  // A group shows its people's names and a userList, while other steps prefer the name of the
  // flow's node. handOver clears that name, so the step then shows the new person.
  return {
    verifierId,
    type,
    realName: (!group && name) || people.map(({ realName }) => realName).join('、'),
    imgUrl: group && people.length ? groupPicture : name ? '' : (people[0]?.imgUrl ?? ''),
    userId: userIds.length === 1 ? userIds[0] : undefined,
    userList: group ? userIds : undefined,
  }
}

function move(approval: Approval, next: Partial<Pick<Approval, 'state' | 'current'>>) {
  const { state, current } = approval
  // The old values are captured above, before the assignment below overwrites them.
  onRefusal(() => Object.assign(approval, { state, current }))
  Object.assign(approval, next)
}

function finish(approval: Approval, state: 'approved' | 'rejected', who: Who) {
  const { kind } = approval
  const row = kind.rows.get(who.company, approval.docId)
  move(approval, { state })
  setStatus(kind, row, kind.status[state])
  // The states approved and rejected are also the names of the callbacks in Settings, so they must
  // be renamed together. The row already has its new status when the callback runs.
  return kind[state]?.(row, who)
}

function askNext(approval: Approval) {
  const step = waiting(approval)
  if (step) tell(approval, step.userIds, `${heading(approval)}待您审批`)
}

/** Makes the documents of a table approvable. */
export function approvable<Row extends object>(name: DocKindName, rows: Table<Row>, settings: Settings<Row>) {
  // Kinds with different row types share one list, so the row type is given up here. Settings has
  // already checked the field names against Row.
  const kind = { ...settings, name, rows } as unknown as Kind
  kinds.push(kind)
  const idOf = (row: Row) => rows.idOf(row)
  const entryOf = (row: Row) => approvals.get(idOf(row))

  function turn({ user }: Who, row: Row) {
    const approval = entryOf(row)
    const step = approval && waiting(approval)
    if (!step) return { verifierUser: null, verifierUserId: null, wfvtId: null }
    // With 4 and 7 as deciders, user 7 is shown as the one whose turn it is, while user 9 sees 4.
    const userId = step.userIds.includes(user.id) ? user.id : step.userIds[0]
    const { wfvtId } = step
    return { verifierUser: { userId, realName: nameOf(userId), wfvtId }, verifierUserId: userId, wfvtId }
  }

  function open({ company }: Who, row: Row, info: WorkflowInfo | undefined): Approval {
    const former = entryOf(row)
    if (former?.state === 'waiting') refuse('单据正在审批中')
    // Starts with a new object even if there was an approval before. Only the earlier choices are
    // taken over, and only when none are given.
    return {
      kind, company, docId: idOf(row), info: info ?? former?.info, state: 'draft', steps: [], current: 0, copies: [],
      submitted: now(),
    }
  }

  return {
    /** Keeps the submitter's choices with a draft. */
    keep(who: Who, row: Row, info?: WorkflowInfo) {
      put(approvals, idOf(row), open(who, row, info))
    },

    /**
     * Sends a document on its way, with the choices kept in its draft where none are given. Answers the approvers; where
     * nobody has to approve, the document is approved at once and `result` is what that brought about.
     */
    submit(who: Who, row: Row, info?: WorkflowInfo) {
      const { company, user } = who
      const approval = open(who, row, info)
      const flow = flowOf(kind, company, row as AnyRow)
      if (info?.flowId && Number(info.flowId) !== flow?.flowId) refuse('审批流程已变化，请刷新审批人后再提交')
      approval.steps = stepsFor(company, flow, approval.info).map((step) => ({ ...step, wfvtId: newId() }))
      // Comes before the approval is stored or announced, so a refused submission leaves the
      // former draft as it was.
      if (approval.steps.some(({ userIds }) => !userIds.length)) refuse('请先选择审批人')
      approval.copies = copiesFor(company, flow, approval.info)

      let result: unknown
      if (approval.steps.length) {
        // Set directly and not through move, since this approval is new and not yet in the map, so
        // there is no earlier state to restore.
        approval.state = 'waiting'
        setStatus(kind, row as AnyRow, kind.status.waiting)
      } else {
        result = finish(approval, 'approved', who)
      }
      put(approvals, approval.docId, approval)
      for (const step of approval.steps) steps.set(step.wfvtId, { approval, step })
      record(approval.docId, user, SUBMITTED, '提交')
      // Does nothing if the document was approved at once, as no step waits then.
      askNext(approval)
      tell(approval, approval.copies.map(({ userId }) => userId), `${heading(approval)}抄送给您`)
      const approvers = approval.steps.flatMap(({ userIds }) => userIds)
      return { approvers: approvers.map((userId) => ({ userId, realName: nameOf(userId) })), result }
    },

    /** Whose turn it is: for the rows of a list. */
    turn,

    /** What a detail shows: whose turn it is, the planned approvers and who gets a copy. */
    of(who: Who, row: Row) {
      const { company, user } = who
      documentSeen(company, user.id, idOf(row))
      const approval = entryOf(row)
      // A draft follows the flow as it is now, so its approvers can change between two views.
      // After submission, the steps fixed at that time are shown.
      const draft = !approval || approval.state === 'draft'
      const flow = draft ? flowOf(kind, company, row as AnyRow) : undefined
      // The empty object keeps a slot without a choice empty. With undefined, stepsFor would fill
      // in the first allowed person.
      const planned = draft ? stepsFor(company, flow, approval?.info ?? {}) : approval.steps
      const copies = draft ? copiesFor(company, flow, approval?.info) : approval.copies
      return {
        ...turn(who, row),
        verifiers: planned.map((one) => asApprover(company, one)),
        ccList: copies.map((copy) => {
          const { realName, imgUrl } = employee(company, copy.userId)!
          return { ...copy, realName, imgUrl }
        }),
      }
    },

    /** Takes a document back from its approvers, as long as none of them has decided. */
    withdraw({ user }: Who, row: Row) {
      const approval = entryOf(row)
      // current stays 0 until the first step is agreed to, so a higher value means that somebody
      // has decided.
      if (!approval || !waiting(approval) || approval.current > 0) refuse('单据已审批，不能撤回')
      move(approval, { state: 'draft' })
      record(approval.docId, user, NOTE, '撤回')
    },

    /** Any other entry of the trail. */
    note({ user }: Who, row: Row, what: string, opinion = '', fjList: Attachment[] = []) {
      record(idOf(row), user, NOTE, what, { opinion, fjList })
    },

    /** For demo data: all approvers agree, a few hours apart. */
    agree(company: Company, row: Row) {
      const approval = entryOf(row)
      // decideFirst moves current on or finishes the approval, which ends the loop. Each decision
      // is dated from the one before, and nothing happens for a document without a waiting step.
      for (let time = approval?.submitted ?? now(); approval && waiting(approval); ) {
        time = hoursAfter(time, 3)
        decideFirst(company, approval, time, true, '同意')
      }
    },

    reject(company: Company, row: Row, opinion: string) {
      const approval = entryOf(row)
      if (approval && waiting(approval)) decideFirst(company, approval, hoursAfter(approval.submitted, 3), false, opinion)
    },
  }
}

function decideFirst(company: Company, approval: Approval, time: string, agrees: boolean, opinion: string) {
  // Both callers have checked that a step waits, and submit has made sure that it has at least one
  // person.
  const step = waiting(approval)!
  const user = employee(company, step.userIds[0])!
  at(time, () => decide({ company, user }, step.wfvtId, agrees, { opinion }))
}

/** The step that waits for this user, or a refusal. */
function ownStep({ company, user }: Who, wfvtId: unknown) {
  const { approval, step } = steps.get(Number(wfvtId)) ?? refuse('审批已处理，请刷新后查看')
  // Covers a step of another company, one already decided or withdrawn, and one whose turn has not
  // come.
  if (approval.company !== company || waiting(approval) !== step) refuse('审批已处理，请刷新后查看')
  if (!step.userIds.includes(user.id)) refuse('当前不是由您审批')
  return { approval, step }
}

export function decide(who: Who, wfvtId: unknown, agrees: boolean, words: Omit<Words, 'step'> = {}) {
  const { approval, step } = ownStep(who, wfvtId)
  documentSeen(who.company, who.user.id, approval.docId)
  const last = approval.current === approval.steps.length - 1
  // Read before finish, because the callback there receives the row and may change it.
  const subject = heading(approval)
  const creator = Number(rowOf(approval)[approval.kind.creator])
  // One rejection ends the whole approval, while an agreement finishes it only at the last step:
  // with 3 steps, when current is 2.
  const result = !agrees ? finish(approval, 'rejected', who) : last ? finish(approval, 'approved', who) : undefined
  // Follows finish, so a refusal from the callback comes before the decision is entered in the
  // trail.
  record(approval.docId, who.user, agrees ? AGREED : REJECTED, agrees ? '同意' : '驳回', { ...words, step })
  if (agrees && !last) {
    move(approval, { current: approval.current + 1 })
    askNext(approval)
  } else {
    tell(approval, [creator], `${subject}${agrees ? '已通过审批' : '被驳回'}`, words.opinion)
  }
  return result
}

export function handOver(who: Who, wfvtIds: unknown[], userId: unknown) {
  const next = employee(who.company, userId)
  if (!next || next.status !== 0) refuse('该员工不能审批')
  if (next.id === who.user.id) refuse('不能移交给自己')
  // map checks all ids before the first step changes, so one bad id refuses the whole request up
  // front.
  for (const { approval, step } of wfvtIds.map((id) => ownStep(who, id))) {
    onRefusal(remember(step))
    // Replaces all deciders of the step, not only the user who hands it over. The step keeps its
    // wfvtId and its place in the chain.
    step.userIds = [next.id]
    step.name = undefined
    record(approval.docId, who.user, HANDED_OVER, `移交给${next.realName}`, { step })
    askNext(approval)
  }
}

/** The document that a trail code and an id name. */
function documentAt(company: Company, docType: unknown, docId: unknown) {
  for (const kind of kinds) {
    const row = kind.rows.find(company, docId)
    // The id must exist and its kind and sub-kind must match the code, so a wrong docType counts
    // as not found.
    if (row && trailCode(kind.name, kind.subKind && row[kind.subKind]) === Number(docType)) return { kind, row }
  }
  return undefined
}

const stepFields = ({ wfvtId, verifierId, type }: Partial<Step> = {}) => ({ wfvtId, verifierId, type })

export function trailOf(company: Company, docType: unknown, docId: unknown) {
  // trails is not divided by company, so this lookup is what ties the id to the caller's company.
  if (!documentAt(company, docType, docId)) return []
  const id = Number(docId)
  const done = (trails.get(id) ?? []).map(({ step, userId, ...entry }) => ({
    ...entry, ...stepFields(step), docType, userId, userName: nameOf(userId), imgUrl: employee(company, userId)?.imgUrl ?? '',
  }))
  const approval = approvals.get(id)
  const step = approval && waiting(approval)
  if (!step) return done
  const { realName, imgUrl } = asApprover(company, step)
  const pending = {
    ...stepFields(step),
    docType,
    userName: realName,
    imgUrl,
    operationType: PENDING,
    operationTypeName: '待审批',
    dingMessageBody: `${heading(approval)}需要您审批！`,
    dingIdList: step.userIds.map((userId) => employee(company, userId)?.dingId),
  }
  return [...done, pending]
}

export function comment(who: Who, docType: unknown, docId: unknown, opinion: string, fjList: Attachment[], to: number[]) {
  const { kind, row } = documentAt(who.company, docType, docId) ?? refuse('单据不存在或已被删除')
  const id = Number(docId)
  record(id, who.user, COMMENT, '评论', { opinion, fjList })
  const source = docKinds[kind.name].sources?.[0] ?? 32
  const title = `${who.user.realName}评论了${docKinds[kind.name].name}${row[kind.number] ?? ''}`
  // Without named recipients, the comment goes to the creator of the document.
  notify(who.company, to.length ? to : [Number(row[kind.creator])], { title, markdown: opinion, source, targetId: id })
}

export const kindOf = (docId: unknown) => approvals.get(Number(docId))?.kind.name

export const usersOfStep = (company: Company, wfvtId: unknown) => {
  const entry = steps.get(Number(wfvtId))
  // A step of another company gives an empty list, just as an unknown id does.
  return entry?.approval.company === company ? entry.step.userIds : []
}

/** The approvals that concern a user: waiting for, decided, started by or copied to that user, or all of these. */
export function inboxOf({ company, user }: Who, getType?: unknown) {
  const concerns: Record<number, (approval: Approval) => boolean> = {
    1: (approval) => !!waiting(approval)?.userIds.includes(user.id),
    // Trails outlive a new submission, so a decision in an earlier round still counts.
    2: ({ docId }) =>
      !!trails.get(docId)?.some(({ userId, operationType }) =>
        userId === user.id && [AGREED, REJECTED].includes(operationType)),
    3: (approval) => rowOf(approval)[approval.kind.creator] === user.id,
    4: ({ copies }) => copies.some(({ userId }) => userId === user.id),
  }
  // An absent or unknown getType finds no test, and then all four apply. An approval that meets
  // several of them still appears once.
  const one = concerns[Number(getType)]
  const tests = one ? [one] : Object.values(concerns)
  return [...approvals.values()]
    .filter((approval) => approval.company === company && approval.state !== 'draft')
    .filter(({ kind }) => docKinds[kind.name].inbox !== undefined)
    .filter((approval) => tests.some((test) => test(approval)))
    .map((approval) => {
      const { kind, docId, submitted } = approval
      const row = rowOf(approval)
      // The row carries a wfvtId only if this user may decide the waiting step now; for others it
      // stays undefined.
      const step = waiting(approval)
      return {
        billId: docId,
        billType: docKinds[kind.name].inbox,
        typeName: docKinds[kind.name].name,
        billNo: String(row[kind.number] ?? ''),
        receiver: String(row[kind.title] ?? ''),
        amount: kind.amount ? row[kind.amount] : null,
        billStatus: row[kind.statusField ?? 'status'],
        createTime: String((kind.created && row[kind.created]) ?? submitted),
        ownerName: nameOf(row[kind.creator]),
        wfvtId: step?.userIds.includes(user.id) ? step.wfvtId : undefined,
      }
    })
}
