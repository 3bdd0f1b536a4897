import { onActivated, onDeactivated, reactive, ref, shallowRef } from 'vue'
import type { DocKindName } from '@/shell/docKinds'
import { recordOf, type Envelope } from '@/shell/http'
import { onlyLatest } from '@/shell/latest'
import { useParams } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { isMe } from '@/shell/session'
import { useTitleButton } from '@/shell/titleBar'
import { stayAlive, usePlace, type Cover } from '@/shell/visits'
import { useApproval, type Approvable } from '../approval/useApproval'
import { chooseAction, offered, type Actions } from './actions'
import { confirmAndSend, sendDocument } from './send'

type ApprovalSettings<Doc extends Approvable> = Omit<Parameters<typeof useApproval<Doc>>[2], 'reload'>

interface Settings<Doc extends Approvable> extends ApprovalSettings<Doc> {
  /** Actions of the creator, by document status; shown in the title bar menu 操作. */
  actions?: (doc: Doc) => Actions
  /** Offers the actions to all users, not only to the creator. */
  shared?: boolean
  /** Actions that the route parameter `action` can start once the document has loaded, besides `agree` and `reject`. */
  start?: Record<string, (doc: Doc) => unknown>
}

/** The detail of a document, as a screen or as a panel above another one. */
export function useDocDetail<Doc extends Approvable>(
  kind: DocKindName,
  read: () => Promise<Envelope<Doc>>,
  { actions, shared, start, ...settings }: Settings<Doc>,
) {
  const place = usePlace()
  stayAlive()
  const params = useParams<{ action?: string }>()
  const closePanel = 'close' in place ? () => (place as Cover).close() : undefined

  const doc = shallowRef<Doc>()
  const failure = ref('')
  const latest = onlyLatest()

  async function load() {
    failure.value = ''
    const answer = await latest(read())
    if (!answer) return
    const found = answer.status === 200 ? recordOf<Doc>(answer.data) : undefined
    if (found) {
      doc.value = found
      void startAction(found)
      return
    }
    const reason = (answer.status !== 200 && answer.message) || '单据不存在或已被删除'
    if (doc.value) toast(reason)
    else failure.value = reason
  }

  const approval = useApproval(kind, doc, { ...settings, reload: () => inactive || load() })

  async function openActions() {
    if (!doc.value || !actions) return
    if (!shared && !isMe(doc.value[settings.creator])) return toast('仅单据创建人可操作')
    const own = offered(actions(doc.value))
    if (own.length) await chooseAction(own)
    else toast('当前状态不可操作')
  }
  if (actions && !closePanel) useTitleButton({ text: '操作', onTap: openActions })

  /** Runs only once, not again when the user returns to the document. */
  async function startAction(found: Doc) {
    const { action } = params
    if (closePanel || !action) return
    params.action = undefined
    const starts: Record<string, (doc: Doc) => unknown> = { agree: approval.agree, reject: approval.reject, ...start }
    await starts[action]?.(found)
  }
  void load()

  /** True while another screen is open above the detail, which stays alive and reloads when the user returns. */
  let inactive = false
  onDeactivated(() => (inactive = true))
  onActivated(() => {
    if (inactive) void load()
    inactive = false
  })

  return reactive({
    doc,
    failure,
    load,
    approval,
    openActions,
    closePanel,

    /** Sends a change and reloads the document. The success message may depend on the warning that the user has confirmed. */
    async change(
      path: string,
      body: object,
      success: string | ((asked?: number) => string),
      question?: (statement: string) => string,
    ) {
      const sent = await sendDocument(path, body, question)
      if (!sent) return
      toast(typeof success === 'string' ? success : success(sent.asked))
      await load()
    },

    /** Asks the user, sends a change that ends the document, such as a deletion, and returns to the list. */
    async end(...change: Parameters<typeof confirmAndSend>) {
      if (await confirmAndSend(...change)) approval.leave()
    },
  })
}

type Frame = Pick<ReturnType<typeof useDocDetail>, 'failure' | 'load' | 'approval' | 'openActions' | 'closePanel'>

export type DocDetail<Doc extends object> = Frame & { doc?: Doc }
