import type { TrailStep } from '../../../src/components/approval/records'
import { docKinds, type DocKindName } from '../../../src/shell/docKinds'
import type { Right } from '../../../src/shell/rightsTable'
import { now } from '../clock'
import type { Attachment } from '../files'
import { notify } from '../messages'
import type { Call, Who } from '../operations'
import { nameOf, type Company, type Employee } from '../people'
import { refuse } from '../refusal'
import { onRemove, registerState, type Table } from '../store'
import { onRollback, put } from '../undo'

/** Choices of the submitter in a form: approvers for the slots of the flow, added approvers and copy recipients. */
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
  /** Possible approvers, of whom only one has to decide. */
  userIds: number[]
}

export interface Step extends PlannedStep {
  wfvtId: number
  /** The original approvers of a step that was handed over. They are suggested again when the document is resubmitted. */
  planned?: Pick<PlannedStep, 'name' | 'userIds'>
}

export interface Approval {
  kind: Kind
  docId: number
  company: Company
  /** The submitter's choices, also stored for drafts. */
  info?: WorkflowInfo
  state: 'draft' | 'waiting' | 'approved' | 'rejected'
  steps: Step[]
  /** Index of the pending step. */
  current: number
  copies: { userId: number; type: number }[]
  submitted: string
  /** May differ from the creator, since other users may also edit a document. */
  submitter: number
}

export interface Settings<Row> {
  /** Field names for the inbox and for access checks. */
  number: keyof Row & string
  title: keyof Row & string
  creator: keyof Row & string
  amount?: keyof Row & string
  /** Replaces `amount` if no field contains it, or if not all approvers may see it. */
  worth?: (row: Row, who: Pick<Call, 'can'>) => number | null
  created?: keyof Row & string
  /** Field of the sub-kind, if the trail code depends on it. */
  subKind?: keyof Row & string
  /** Flow category, if it depends on the sub-kind. */
  category?: (row: Row) => number | undefined
  /** Sub-kind that selects the flow; same value as `tabType` in requests of the form. */
  tabType?: (row: Row) => unknown
  /** Field whose amount selects the flow, if it is not `amount`. */
  size?: keyof Row & string
  statusField?: keyof Row & string
  status: Record<'waiting' | 'approved' | 'rejected', Row extends { status: infer Code } ? Code : number | string>
  /** Called on final approval. A refusal keeps the step pending. The return value becomes `data` of the response. */
  approved?: (row: Row, who: Who) => unknown
  rejected?: (row: Row, who: Who) => void
  /** Permissions of which one is enough to see the document. If not set, all employees may see it. */
  readers?: (row: Row) => readonly Right[]
  /** True for users who may see the document without a permission, in addition to its creator and approvers. */
  concerns?: (row: Row, who: Who) => boolean
}

export type AnyRow = Record<string, unknown>

export interface Kind extends Settings<AnyRow> {
  name: DocKindName
  rows: Table<AnyRow>
}

export const kinds: Kind[] = []
export const approvals = registerState(new Map<number, Approval>())
export const steps = registerState(new Map<number, { approval: Approval; step: Step }>())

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

export const trails = registerState(new Map<number, Entry[]>())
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

export function notifyAbout({ kind, company, docId }: About, userIds: number[], title: string, markdown = '') {
  // Messages about documents without a source code open the inbox (32).
  const source = docKinds[kind.name].sources?.[0] ?? 32
  notify(company, userIds, { title, markdown, source, targetId: docId })
}

export const nameAndNumber = ({ name, number }: Kind, row: AnyRow) => `${docKinds[name].name}${row[number] ?? ''}`

/** `nameAndNumber` by document id; empty for documents without approval data. */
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
  onRollback(() => Object.assign(approval, { state, current }))
  Object.assign(approval, next)
}

export function notifyApprovers(approval: Approval) {
  const step = waiting(approval)
  if (step) notifyAbout(approval, step.userIds, `${heading(approval)}待您审批`)
}

const returnListeners: ((company: Company, id: number) => void)[] = []
/** Registers a callback for rejected and withdrawn documents, to release what they reserved while awaiting approval. */
export const onReturnToCreator = (listener: (company: Company, id: number) => void) => void returnListeners.push(listener)
export const releaseReserved = ({ company, docId }: Approval) => returnListeners.forEach((listener) => listener(company, docId))

/** True if this array is the attachment list of an approved document. */
export const inApprovedDocument = (files: Attachment[]) =>
  [...approvals.values()].some(({ state, kind, company, docId }) =>
    state === 'approved' && Object.values(kind.rows.find(company, docId) ?? {}).includes(files))

function fieldOf(company: Company, docId: number, field: (kind: Kind) => string) {
  const kind = approvals.get(docId)?.kind
  return kind?.rows.find(company, docId)?.[field(kind)]
}

/** Document number as shown to users. */
export const numberOf = (company: Company, docId: number) => String(fieldOf(company, docId, ({ number }) => number) ?? '')

/** Title field of a document, such as its subject or partner. */
export const titleOf = (company: Company, docId: number) => String(fieldOf(company, docId, ({ title }) => title) ?? '')

export const projectOf = (company: Company, docId: number) => fieldOf(company, docId, () => 'projectId') as number | undefined

export const docKindOf = (docId: unknown) => approvals.get(Number(docId))?.kind.name

export const usersOfStep = (company: Company, wfvtId: unknown) => {
  const entry = steps.get(Number(wfvtId))
  return entry?.approval.company === company ? entry.step.userIds : []
}
