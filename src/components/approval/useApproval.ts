import { computed, reactive, ref, watch, type Ref } from 'vue'
import { docKinds, trailCode, type DocKindName } from '@/shell/docKinds'
import { call, listOf, showError } from '@/shell/http'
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

/** Fields that every document with an approval has. */
export interface Approvable {
  status?: number | string
  /** The approver who has to decide now. */
  verifierUser?: { userId?: Id; wfvtId?: Id } | null
  verifiers?: Approver[] | null
  ccList?: CopyRecipient[] | null
}

export interface OrderRecord {
  docType?: number
  userName?: string
  /** Replaces `userName` for approvers of later steps. */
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
  /** The creator of the document or, if the server expects that, the approver. */
  userId?: Id
}

/** Asks the approver for an opinion and sends the decision. Returns nothing if the approver cancels. */
export async function decide(step: Step, agrees: boolean, draft?: Opinion) {
  const decision = await askDecision(agrees, draft)
  return decision && { sent: await sendDocument('/api/sys/modifyStatus', { ...step, ...decision }) }
}

interface Settings<Doc> {
  /** Names of the fields with the document's id and its creator. */
  id: keyof Doc & string
  creator: keyof Doc & string
  /** Sends the approver's id with a decision, instead of the creator's. */
  ownId?: boolean
  /** Hides 移交, since these decisions cannot be handed over. */
  personal?: boolean
  /** The only status in which users can decide: old documents may name an approver in other statuses, too. */
  waiting?: number
  /** After an agreement, shows the server's message instead of 审批成功！ */
  showsServerMessage?: boolean
  /** Name of the field with the sub-kind, for documents whose sub-kinds have separate trails. */
  subKind?: keyof Doc & string
  /** Sends comments with the `docType` of the trail's entries, which may differ from the one of the document. */
  useTrailType?: boolean
  /** In this status, the trail also lists the approvers to come. */
  draft?: number
  /** Whether the trail is shown. Default: always. */
  showsTrail?: (doc: Doc) => boolean
  reload: () => unknown
  /** Route parameters of the list that opens after a decision. */
  list?: (doc: Doc) => Params
  /** Called after an agreement with the data of the response. Returns true if it has shown a message itself. */
  afterAgreement?: (data: unknown) => Promise<boolean> | boolean
  /** Called after a decision, instead of returning to the list. */
  leave?: () => void
}

/** The approval trail of the displayed document, and the actions of its current approver. */
export function useApproval<Doc extends Approvable>(
  kind: DocKindName,
  doc: Ref<Doc | undefined>,
  {
    id, creator, ownId, personal, waiting, showsServerMessage, subKind, useTrailType, draft, showsTrail = () => true, reload,
    list, afterAgreement, leave: leaveInstead,
  }: Settings<Doc>,
) {
  const params = useParams<{ billReturn?: unknown }>()
  const records = ref<OrderRecord[]>([])
  const isVerifierUser = computed(() => {
    const { status, verifierUser } = doc.value ?? {}
    return (waiting === undefined || Number(status) === waiting) && isMe(verifierUser?.userId)
  })
  // Separate drafts, so that a text written for an agreement never shows up in a rejection.
  const agreeDraft = newOpinion()
  const rejectDraft = newOpinion()
  const commentDraft = newOpinion()

  /** Fields that identify the trail on the server. */
  const trailKey = () => ({
    docType: trailCode(kind, subKind && doc.value?.[subKind]) ?? '',
    docId: doc.value?.[id],
  })

  const latest = onlyLatest()
  async function load() {
    const shown = doc.value
    // Documents of some kinds have no trail.
    if (!shown || !docKinds[kind].trail) return
    if (!showsTrail(shown)) return void (records.value = [])
    const answer = await latest(call('/api/public/orderRecords', trailKey()))
    if (!answer) return
    if (answer.status !== 200) return showError(answer)
    const planned = draft !== undefined && Number(shown.status) === draft ? (shown.verifiers ?? []) : []
    records.value = [...listOf<OrderRecord>(answer.data), ...(planned as OrderRecord[])]
  }
  watch(doc, load, { immediate: true })
  // After a rejected request, reload the document: another user may have changed it.
  watch(() => saves.refusals, () => reload())

  /** Returns to the inbox if the document was opened there, otherwise to the list of its kind. */
  function leave() {
    if (params.billReturn) returnTo('billDocument', { activeTab: 'new' })
    else if (leaveInstead) leaveInstead()
    else returnTo(docKinds[kind].list, doc.value && list?.(doc.value))
  }

  async function finish(agrees: boolean) {
    if (!isVerifierUser.value) return toast('当前不是由您审批')
    const { userId, wfvtId } = doc.value!.verifierUser!
    const step = { wfvtId, userId: ownId ? userId : (doc.value![creator] as Id) }
    const decision = await decide(step, agrees, agrees ? agreeDraft : rejectDraft)
    if (!decision?.sent) return
    const { message, data } = decision.sent
    if (!agrees || (showsServerMessage && message)) toast(message)
    else if (!(await afterAgreement?.(data))) toast('审批成功！')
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
    if (!(await askOpinion(question, commentDraft))) return
    const { text, fjList, receivers } = commentDraft
    const place = { ...trailKey(), ...(useTrailType && records.value[0]?.docType && { docType: records.value[0].docType }) }
    const body = { ...place, recordText: text, fjList, userIdList: receivers.map(({ userId }) => userId) }
    if (!(await sendDocument('/api/public/addComment', body))) return
    Object.assign(commentDraft, { text: '', fjList: [] })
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
