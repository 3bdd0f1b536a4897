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
  /** What its creator can do, by the document's state: behind 操作 in the title bar. */
  actions?: (doc: Doc) => Actions
  /** They are for whoever may do them, not for its creator alone. */
  shared?: boolean
  /** What the parameter `action` starts besides an agreement or a refusal, once the document is there. */
  start?: Record<string, (doc: Doc) => unknown>
}

/** The detail of a document, as a screen of its own or as a panel over another one. */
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

  const approval = useApproval(kind, doc, { ...settings, reload: () => left || load() })

  async function openActions() {
    if (!doc.value || !actions) return
    if (!shared && !isMe(doc.value[settings.creator])) return toast('仅单据创建人可操作')
    const own = offered(actions(doc.value))
    if (own.length) await chooseAction(own)
    else toast('当前状态不可操作')
  }
  if (actions && !closePanel) useTitleButton({ text: '操作', onTap: openActions })

  /** Once: coming back to the document must not start it again. */
  async function startAction(found: Doc) {
    const { action } = params
    if (closePanel || !action) return
    params.action = undefined
    const starts: Record<string, (doc: Doc) => unknown> = { agree: approval.agree, reject: approval.reject, ...start }
    await starts[action]?.(found)
  }
  void load()

  /** Where a detail lives on beneath an editor, it shows what has become of its document meanwhile. */
  let left = false
  onDeactivated(() => (left = true))
  onActivated(() => {
    if (left) void load()
    left = false
  })

  return reactive({
    doc,
    failure,
    load,
    approval,
    openActions,
    closePanel,

    /** Sends a change and shows the document as it is then. The text may depend on what the server asked first. */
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

    /** Asks, sends a change after which there is nothing more to see, and leaves for the list. */
    async end(...change: Parameters<typeof confirmAndSend>) {
      if (await confirmAndSend(...change)) approval.leave()
    },
  })
}

type Frame = Pick<ReturnType<typeof useDocDetail>, 'failure' | 'load' | 'approval' | 'openActions' | 'closePanel'>

export type DocDetail<Doc extends object> = Frame & { doc?: Doc }
