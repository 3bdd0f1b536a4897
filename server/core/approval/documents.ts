import type { TrailStep } from '../../../src/components/approval/records'
import { docKinds, type DocKindName } from '../../../src/shell/docKinds'
import type { Right } from '../../../src/shell/rightsTable'
import { now } from '../clock'
import type { Attachment } from '../files'
import { notify } from '../messages'
import type { Call, Who } from '../operations'
import { nameOf, type Company, type Employee } from '../people'
import { refuse } from '../refusal'
import { kept, onRemove, type Table } from '../store'
import { onRefusal, put } from '../undo'

/** What an editor sends of its approver chain: the people whom the submitter chose, added or copied. */
export interface WorkflowInfo {
  flowId?: number | string
  verifierMaker?: { verifierId: number; userList?: number[] }[]
  verifierTabs?: { userId: number }[]
  ccTabs?: { userId: number }[]
}

export interface PlannedStep {
  verifierId?: number
  type: number
  name?: string
  /** One of them decides. */
  userIds: number[]
}

export interface Step extends PlannedStep {
  wfvtId: number
  /** Who should have decided, where the step was handed over: to them the document goes when it is sent again. */
  planned?: Pick<PlannedStep, 'name' | 'userIds'>
}

export interface Approval {
  kind: Kind
  docId: number
  company: Company
  /** The submitter's choices, kept with a draft. */
  info?: WorkflowInfo
  state: 'draft' | 'waiting' | 'approved' | 'rejected'
  steps: Step[]
  /** Position of the step that waits. */
  current: number
  copies: { userId: number; type: number }[]
  submitted: string
  /** Others than its creator may change a document. */
  submitter: number
}

export interface Settings<Row> {
  /** Names of the fields that the inbox shows, and of the creator. */
  number: keyof Row & string
  title: keyof Row & string
  creator: keyof Row & string
  amount?: keyof Row & string
  /** The same where no field holds the amount, or where not all who decide may see it. */
  worth?: (row: Row, who: Pick<Call, 'can'>) => number | null
  created?: keyof Row & string
  /** Where the sub-kinds have trails of their own. */
  subKind?: keyof Row & string
  /** The category of its flow, where sub-kinds differ. */
  category?: (row: Row) => number | undefined
  /** The sub-kind by which the flow is chosen, as the editor asks for it. */
  tabType?: (row: Row) => unknown
  /** The figure that decides about the flow, where it is not the amount that the inbox shows. */
  size?: keyof Row & string
  statusField?: keyof Row & string
  status: Record<'waiting' | 'approved' | 'rejected', Row extends { status: infer Code } ? Code : number | string>
  /** What approval brings about. A refusal here keeps the step open; what is returned becomes the answer's data. */
  approved?: (row: Row, who: Who) => unknown
  rejected?: (row: Row, who: Who) => void
  /** The rights of which one is enough to see it; all of the staff may where none are named. */
  readers?: (row: Row) => readonly Right[]
  /** Whom it concerns beside its creator and its approvers: they see it without any right. */
  concerns?: (row: Row, who: Who) => boolean
}

export type AnyRow = Record<string, unknown>

export interface Kind extends Settings<AnyRow> {
  name: DocKindName
  rows: Table<AnyRow>
}

export const kinds: Kind[] = []
export const approvals = kept(new Map<number, Approval>())
export const steps = kept(new Map<number, { approval: Approval; step: Step }>())

export { AGREED, COMMENT, HANDED_OVER, NOTE, PENDING, REJECTED, SUBMITTED } from '../../../src/components/approval/records'

interface Entry {
  userId: number
  operationType: TrailStep
  operationTypeName: string
  updateTime: string
  opinion: string
  fjList: Attachment[]
  step?: Step
}

export const trails = kept(new Map<number, Entry[]>())
onRemove((_, id) => {
  put(approvals, id)
  put(trails, id)
})

export type Words = Partial<Pick<Entry, 'opinion' | 'fjList' | 'step'>>

export function record(docId: number, user: Employee, operationType: TrailStep, operationTypeName: string, words: Words = {}) {
  const entry = {
    userId: user.id, operationType, operationTypeName, updateTime: now(), opinion: '', fjList: [], ...words,
  }
  put(trails, docId, [...(trails.get(docId) ?? []), entry])
}

export const rowOf = ({ kind, company, docId }: Approval) => kind.rows.find(company, docId) ?? refuse('单据已被删除')
export const waiting = (approval: Approval) => (approval.state === 'waiting' ? approval.steps[approval.current] : undefined)
export const awaitsApproval = (docId: number) => approvals.get(docId)?.state === 'waiting'
export const setStatus = (kind: Kind, row: AnyRow, status: unknown) => void (row[kind.statusField ?? 'status'] = status)

type About = Pick<Approval, 'kind' | 'company' | 'docId'>

export function tell({ kind, company, docId }: About, userIds: number[], title: string, markdown = '') {
  // Kinds that no message knows lead to the inbox.
  const source = docKinds[kind.name].sources?.[0] ?? 32
  notify(company, userIds, { title, markdown, source, targetId: docId })
}

/** What users call a document. */
export const nameAndNumber = ({ name, number }: Kind, row: AnyRow) => `${docKinds[name].name}${row[number] ?? ''}`

/** The same for a document of any kind that was sent to its approvers. */
export function documentName(company: Company, id: number) {
  const kind = approvals.get(id)?.kind
  const row = kind?.rows.find(company, id)
  return kind && row ? nameAndNumber(kind, row) : ''
}

export const heading = (approval: Approval) => {
  const row = rowOf(approval)
  return `${nameOf(row[approval.kind.creator])}的${nameAndNumber(approval.kind, row)}`
}

export function move(approval: Approval, next: Partial<Pick<Approval, 'state' | 'current'>>) {
  const { state, current } = approval
  onRefusal(() => Object.assign(approval, { state, current }))
  Object.assign(approval, next)
}

export function askNext(approval: Approval) {
  const step = waiting(approval)
  if (step) tell(approval, step.userIds, `${heading(approval)}待您审批`)
}

const returned: ((company: Company, id: number) => void)[] = []
/** What a document holds until it is approved it gives back when it returns to its creator, refused or withdrawn. */
export const onReturn = (follow: (company: Company, id: number) => void) => void returned.push(follow)
export const giveUp = ({ company, docId }: Approval) => returned.forEach((follow) => follow(company, docId))

/** Whether this list of files is that of a document which has been approved. */
export const isSettled = (files: Attachment[]) =>
  [...approvals.values()].some(({ state, kind, company, docId }) =>
    state === 'approved' && Object.values(kind.rows.find(company, docId) ?? {}).includes(files))

function fieldOf(company: Company, docId: number, field: (kind: Kind) => string) {
  const kind = approvals.get(docId)?.kind
  return kind?.rows.find(company, docId)?.[field(kind)]
}

/** The number by which users know a document. */
export const numberOf = (company: Company, docId: number) => String(fieldOf(company, docId, ({ number }) => number) ?? '')

/** What it is about, in the words of its writer. */
export const titleOf = (company: Company, docId: number) => String(fieldOf(company, docId, ({ title }) => title) ?? '')

export const projectOf = (company: Company, docId: number) => fieldOf(company, docId, () => 'projectId') as number | undefined

export const docKindOf = (docId: unknown) => approvals.get(Number(docId))?.kind.name

export const usersOfStep = (company: Company, wfvtId: unknown) => {
  const entry = steps.get(Number(wfvtId))
  return entry?.approval.company === company ? entry.step.userIds : []
}
