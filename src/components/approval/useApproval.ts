import { computed, reactive, ref, watch, type Ref } from 'vue'
import { docKinds, trailCode, type DocKindName } from '@/shell/docKinds'
import { call, listOf, refused } from '@/shell/http'
import { onlyLatest } from '@/shell/latest'
import { returnTo, useParams, type Params } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { isMe } from '@/shell/session'
import { saves, sendDocument } from '../document/send'
import type { Attachment } from '../files/attachment'
import { pickEmployee } from '../pick/pick'
import type { Approver, CopyRecipient } from './chain'
import { askDecision, askOpinion, newOpinion, type Opinion } from './opinion'
import type { TrailStep } from './records'

type Id = number | string

/** What every approvable document brings from the server. */
export interface Approvable {
  status?: number | string
  /** Whose turn it is. */
  verifierUser?: { userId?: Id; wfvtId?: Id } | null
  verifiers?: Approver[] | null
  ccList?: CopyRecipient[] | null
}

export interface OrderRecord {
  docType?: number
  userName?: string
  /** Of an approver who is only planned. */
  realName?: string | string[]
  imgUrl?: string | null
  operationType?: TrailStep
  operationTypeName?: string
  updateTime?: string
  opinion?: string
  fjList?: Attachment[] | null
  dingMessageBody?: string
  dingIdList?: unknown[]
  type?: number
  verifierId?: Id
  wfvtId?: Id
}

interface Step {
  wfvtId?: Id
  /** Whom the decision is sent for: the creator of the document, or the approver. */
  userId?: Id
}

/** Asks the approver for an opinion and sends the decision. Answers nothing when the approver gave up. */
export async function decide(step: Step, agrees: boolean, draft?: Opinion) {
  const decision = await askDecision(agrees, draft)
  return decision && { sent: await sendDocument('/api/sys/modifyStatus', { ...step, ...decision }) }
}

interface Settings<Doc> {
  /** The fields that hold the document's id and its creator. */
  id: keyof Doc & string
  creator: keyof Doc & string
  /** These documents want decisions under the approver's own id, not the creator's. */
  ownId?: boolean
  /** Nobody hands these decisions over to somebody else. */
  personal?: boolean
  /** Decided on in this status alone: an old document may still name an approver. */
  waiting?: number
  /** An agreement is told in the server's words. */
  quotes?: boolean
  /** Decides the trail of documents whose sub-kinds have trails of their own. */
  subKind?: keyof Doc & string
  /** Comments are filed under the code that the trail has on the server, which may be another one. */
  filedAsTrail?: boolean
  /** In this status the planned approvers follow the trail. */
  draft?: number
  /** Whether the trail is shown; always, unless this is given. */
  trailed?: (doc: Doc) => boolean
  /** Reads the document again. */
  reload: () => unknown
  /** What the list of these documents wants to be opened with. */
  list?: (doc: Doc) => Params
  /** What an agreement brought about; true when the user has been told. */
  agreed?: (data: unknown) => Promise<boolean> | boolean
  /** What follows a decision in place of the way to the list. */
  leave?: () => void
}

/** The approval of a document that is shown: its trail, and what the current approver can do. */
export function useApproval<Doc extends Approvable>(
  kind: DocKindName,
  doc: Ref<Doc | undefined>,
  {
    id, creator, ownId, personal, waiting, quotes, subKind, filedAsTrail, draft, trailed = () => true, reload, list,
    agreed, leave: close,
  }: Settings<Doc>,
) {
  const params = useParams<{ billReturn?: unknown }>()
  const records = ref<OrderRecord[]>([])
  const isVerifierUser = computed(() => {
    const { status, verifierUser } = doc.value ?? {}
    return (waiting === undefined || Number(status) === waiting) && isMe(verifierUser?.userId)
  })
  // Words for an agreement must never turn up in a refusal.
  const agreement = newOpinion()
  const refusal = newOpinion()
  const remark = newOpinion()

  /** Under which name the server keeps the trail. */
  const address = () => ({
    docType: trailCode(kind, subKind && doc.value?.[subKind]) ?? '',
    docId: doc.value?.[id],
  })

  const latest = onlyLatest()
  async function load() {
    const shown = doc.value
    // Documents of some kinds have no trail.
    if (!shown || !docKinds[kind].trail) return
    if (!trailed(shown)) return void (records.value = [])
    const answer = await latest(call('/api/public/orderRecords', address()))
    if (!answer) return
    if (answer.status !== 200) return refused(answer)
    const planned = draft !== undefined && Number(shown.status) === draft ? (shown.verifiers ?? []) : []
    records.value = [...listOf<OrderRecord>(answer.data), ...(planned as OrderRecord[])]
  }
  watch(doc, load, { immediate: true })
  // Somebody else may have been quicker.
  watch(() => saves.refusals, () => reload())

  /** Leaves the document for where it was opened from: the inbox, or the list of its kind. */
  function leave() {
    if (params.billReturn) returnTo('billDocument', { activeTab: 'new' })
    else if (close) close()
    else returnTo(docKinds[kind].list, doc.value && list?.(doc.value))
  }

  async function finish(agrees: boolean) {
    if (!isVerifierUser.value) return toast('当前不是由您审批')
    const { userId, wfvtId } = doc.value!.verifierUser!
    const step = { wfvtId, userId: ownId ? userId : (doc.value![creator] as Id) }
    const decision = await decide(step, agrees, agrees ? agreement : refusal)
    if (!decision?.sent) return
    const { message, data } = decision.sent
    if (!agrees || (quotes && message)) toast(message)
    else if (!(await agreed?.(data))) toast('审批成功！')
    leave()
  }

  async function transfer() {
    const wfvtId = doc.value?.verifierUser?.wfvtId
    const person = await pickEmployee()
    if (!person) return
    const sent = await sendDocument('/api/sys/transferApprover', { userId: person.id, wfvtIdList: [wfvtId] })
    if (!sent) return
    toast('移交成功')
    await reload()
  }

  async function comment() {
    const question = { title: '添加评论', placeholder: '请输入评论内容', required: true, receivers: true }
    if (!(await askOpinion(question, remark))) return
    const { text, fjList, receivers } = remark
    const place = { ...address(), ...(filedAsTrail && records.value[0]?.docType && { docType: records.value[0].docType }) }
    const body = { ...place, recordText: text, fjList, userIdList: receivers.map(({ userId }) => userId) }
    if (!(await sendDocument('/api/public/addComment', body))) return
    Object.assign(remark, { text: '', fjList: [] })
    toast('提交成功！')
    await load()
  }

  return reactive({
    doc,
    records,
    isVerifierUser,
    personal,
    load,
    leave,
    agree: () => finish(true),
    reject: () => finish(false),
    transfer,
    comment,
  })
}

export type Approval = ReturnType<typeof useApproval>
