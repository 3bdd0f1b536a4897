import { inject, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { lockWhile, recordOf, showError, trackAnswers, type Envelope } from '@/shell/http'
import { go, returnTo, type Params } from '@/shell/nav'
import { alert, confirm, toast } from '@/shell/notice'
import type { RouteName } from '@/shell/routeTable'
import { currentVisit, livingVisits, visitKey, type Visit } from '@/shell/visits'
import type { StoredChain } from '../approval/chain'
import { useApproverChain, type ApproverChain, type ChainSettings } from '../approval/useApproverChain'
import { useChanges } from './changes'
import { comparable, mergeRecord, undoes } from './conflicts'
import { deepClone } from './deepClone'
import { confirmResend, countRefusal, sendDocument, type Sent } from './send'

/** An error message. An empty string stops the save if the user has been told already. */
type Fault = string | undefined | false

/** A request without an answer, which the server may have saved. */
export interface LostRequest<Form = object> {
  content: Form
  submit: boolean
}

interface Settings<Form, Stored, Answer> {
  /** Returns the defaults of a new document. */
  blank: () => Form
  /** Loads the stored document to edit, or the one to copy or to continue from. */
  from?: false | (() => Promise<Envelope<Stored | undefined>>)
  /** Converts the loaded document to the form. For a copy, leave out ids, numbers and files. */
  toForm?: (stored: Stored) => Partial<Form>
  /**
   * True if the form edits the loaded document itself: fields that the document lacks are then empty. In a copy or a follow-up
   * document, they have the defaults of a new document.
   */
  changes?: boolean | ((form: Partial<Form>) => boolean)
  /** Picks the fields that users edit, see `editedIn`. Saving asks first if it would undo somebody else's change of them. */
  edited?: (form: Form) => object
  /** Merges the changes of several users instead of asking, for shared master data. */
  merges?: boolean
  /** Returns the status of the stored document, by default its field `status`. */
  status?: (stored: Stored) => unknown
  /** True if the document is awaiting approval. Saving asks first if it was submitted while the form was open. */
  waiting?: (stored: Stored) => boolean
  /** True for a draft, and for a document awaiting approval or rejected. The form must be reopened once it is approved. */
  unapproved?: (stored: Stored) => boolean
  /** True if the stored status no longer allows this edit: the form must be reopened. */
  mustReopen?: (stored: Stored, form: Form) => boolean
  /** Reloads the stored document before saving, by default with `from`. May also add stored ids to new lines of the form. */
  reload?: () => Promise<Envelope<Stored | undefined>>
  approvers?: ChainSettings & {
    /**
     * Returns the fields that the approval flow depends on, or nothing while they are unknown. `tabType` selects a sub-kind, and
     * `category` another flow than that of the document kind.
     */
    by?: (form: Form) => object | undefined | false
    /** Returns the approvers stored with the document, or false for a copy. By default they are read from the document. */
    stored?: false | ((stored: Stored) => StoredChain | undefined)
  }
  /** Validates the form before it is sent. */
  check?: (form: Form, submit: boolean) => Fault | Promise<Fault>
  path: string | ((form: Form, submit: boolean) => string)
  body: (form: Form, submit: boolean) => object
  /** Passes the request to a further screen, which sends it. Returns true if it did. */
  handOver?: (form: Form, request: object) => boolean
  /** For such a further screen: where the form remembers a lost request after a step back. */
  lostRequest?: Ref<LostRequest<Form> | undefined>
  /** The list that opens after saving or, to check whether the document was saved, after a lost answer (`lost`). */
  list?: RouteName
  listParams?: (form: Form, lost?: boolean) => Params
  /** The success message. By default 提交成功！ or 保存成功！ */
  success?: string | ((sent: Sent<Answer>, submit: boolean) => string)
  /** Runs after a success, before the message and the list are shown. */
  after?: (sent: Sent<Answer>, submit: boolean) => unknown
  /** Replaces `after`, the message and the list. */
  done?: (sent: Sent<Answer>, submit: boolean) => unknown
}

/** Adds the loaded fields to the defaults. Null fields become empty and, if `changes` is true, missing ones, too. */
function withDefaults<Form extends object>(defaults: Form, loaded: Partial<Form>, changes: boolean): Form {
  const empty = (field: unknown) => (typeof field === 'string' ? '' : Array.isArray(field) ? [] : undefined)
  const keys = Object.keys(changes ? { ...defaults, ...loaded } : loaded) as (keyof Form)[]
  return { ...defaults, ...Object.fromEntries(keys.map((key) => [key, loaded[key] ?? empty(defaults[key])])) }
}

const GONE = '单据不存在或已被删除'

/** Turns a success without a document into an error. */
const withDocument = <Stored extends object>(answer: Envelope<Stored | undefined>) =>
  answer.status === 200 && !recordOf(answer.data) ? { ...answer, status: 404, message: GONE } : answer

/** Waits until the user has returned to a screen. Resolves to false if the screen was closed instead. */
async function returnedTo(visit: Visit) {
  const isOpen = () => livingVisits.value.includes(visit)
  const isAway = () => isOpen() && visit !== currentVisit.value
  if (isAway()) await new Promise<void>((resolve) => watch(isAway, () => resolve(), { once: true }))
  return isOpen()
}

/** The form of a document: loads, validates and saves it, resolves concurrent edits, and requests the approvers. */
export function useDocForm<Form extends object, Stored extends object = Form, Answer = unknown>(
  settings: Settings<Form, Stored, Answer>,
) {
  const { blank, from, toForm = (stored) => stored as unknown as Partial<Form>, changes = false, approvers } = settings
  const { edited = () => ({}) } = settings
  const form = ref(blank()) as Ref<Form>
  const ready = ref(!from)
  const failure = ref('')
  const visit = inject(visitKey, undefined)
  const chainOf = (stored: Stored) => (approvers?.stored ? approvers.stored(stored) : (stored as StoredChain))

  const chain: ApproverChain | undefined =
    approvers && useApproverChain(approvers, () => ready.value && (approvers.by?.(form.value) ?? {}))

  function versionOf(stored: Stored) {
    const loaded = toForm(stored)
    const editsStored = typeof changes === 'function' ? changes(loaded) : changes
    const status = settings.status ? settings.status(stored) : (stored as { status?: unknown }).status
    return {
      form: withDefaults(blank(), loaded, editsStored),
      editsStored: editsStored || settings.merges,
      waiting: settings.waiting?.(stored),
      unapproved: settings.unapproved?.(stored),
      /** Changes with every submission. */
      progress: String([status, chainOf(stored)?.verifierUser?.wfvtId]),
    }
  }
  type Version = ReturnType<typeof versionOf>
  /** The last loaded version of the stored document that the form edits. */
  let base: Version | undefined

  async function open() {
    if (!from) return
    failure.value = ''
    const answer = withDocument(await from())
    if (answer.status !== 200) return void (failure.value = answer.message || GONE)
    const version = versionOf(answer.data!)
    base = version.editsStored ? deepClone(version) : undefined
    form.value = version.form
    if (chain && approvers?.stored !== false) chain.takeOver(chainOf(answer.data!))
    ready.value = true
  }
  void open()

  const content = () => ({ ...form.value, people: chain?.choices() })
  /** The last lost request. Kept until a request succeeds. */
  const lostRequest = settings.lostRequest ?? shallowRef<LostRequest<Form>>()
  // A further screen may be left without a question, since the first form still asks.
  const { changed, begin, forget } = useChanges(content, () => !settings.lostRequest && !!lostRequest.value)

  async function reportLost(text: string, submit: boolean) {
    lostRequest.value = { content: deepClone(content()), submit }
    if (!settings.list) return alert(text)
    if (!(await confirm(text, { confirm: '查看列表', cancel: '关闭' }))) return
    go(settings.list, settings.listParams?.(form.value, true))
  }

  /** Reloads the stored document. Returns nothing if that fails; the error has then been shown. */
  async function reload() {
    const answer = withDocument(await lockWhile((settings.reload ?? (from as NonNullable<typeof settings.reload>))()))
    if (answer.status === 200) {
      const stored = versionOf(answer.data!)
      const approved = base!.unapproved && !stored.unapproved
      return { ...stored, mustReopen: approved || settings.mustReopen?.(answer.data!, form.value) }
    }
    // The list may be stale, too.
    if (answer.status) countRefusal()
    return void showError(answer)
  }

  /**
   * After a lost answer, finds out whether the server saved the request. If so, the saved version becomes the new base. Returns
   * `done` if that leaves nothing to send, and `failed` if the document could not be reloaded.
   */
  async function recoverLost(lost: LostRequest<Form>, submit: boolean) {
    // Compare before `reload`, which may add stored ids to new lines.
    const repeated = submit && lost.submit && JSON.stringify(lost.content) === JSON.stringify(content())
    const stored = await reload()
    if (!stored) return 'failed'
    const [sent, before, now] = [lost.content, base!.form, stored.form].map((version) => comparable(edited(version)))
    if (undoes(now, before, sent) || undoes(sent, before, now)) return undefined
    if (!repeated || stored.progress === base!.progress) {
      if (!stored.mustReopen) {
        base = deepClone(stored)
        lostRequest.value = undefined
      }
      return undefined
    }
    // It may have been approved or rejected since.
    if (!stored.waiting) await alert('上次提交已成功，请在列表中查看单据的最新状态')
    return 'done'
  }

  /** Returns a question if saving would undo somebody else's change or submission. */
  function conflictWith(stored: Version, submit: boolean) {
    if (stored.waiting && stored.progress !== base!.progress) {
      return submit
        ? '该单据的审批状态已变化，确定以当前内容重新提交吗？'
        : '该单据正在审批，存为草稿将撤回审批，确定继续吗？'
    }
    return undoes(edited(form.value), edited(base!.form), edited(stored.form)) && '该单据已在别处修改，确定以当前内容替换吗？'
  }

  /** Checks for changes that others have saved since the document was loaded. Returns true if the form may be saved. */
  async function resolveConflicts(submit: boolean) {
    if (!base) return true
    const stored = await reload()
    if (!stored) return false
    const question = !stored.mustReopen && !settings.merges && conflictWith(stored, submit)
    if (stored.mustReopen || question) countRefusal()
    if (stored.mustReopen) return void toast('该单据的状态已变化，请重新打开')
    if (question && !(await confirm(question))) return false
    if (settings.merges) form.value = mergeRecord(form.value, base.form, stored.form, lostRequest.value?.content)
    base = deepClone(stored)
    return true
  }

  /** Resets the form: the next save creates a new document. */
  function end() {
    base = lostRequest.value = undefined
    forget()
  }

  /** Saves the form without leaving the screen. Returns nothing if that fails; the error has then been shown. */
  async function send(submit = true): Promise<Sent<Answer> | undefined> {
    if (!ready.value) return undefined
    const recovered = base && lostRequest.value && !settings.merges && (await recoverLost(lostRequest.value, submit))
    if (recovered === 'failed') return undefined
    if (recovered === 'done') {
      end()
      return { status: 200, message: '提交成功！', data: undefined as Answer }
    }
    const answered = trackAnswers()
    const checked = settings.check?.(form.value, submit)
    // Lock the form during an async check, so that the checked values are sent.
    const fault = checked instanceof Promise ? await lockWhile(checked) : checked
    if (fault || fault === '') {
      // If the check has sent a request, the error may be due to stale data, which the list may show, too.
      if (answered()) countRefusal()
      return void toast(fault)
    }
    if (!(await resolveConflicts(submit))) return undefined
    if (chain && !(await lockWhile(chain.ready()))) return undefined
    const { path } = settings
    const request = { ...settings.body(form.value, submit), ...(chain && { workflowInfo: chain.workflowInfo(submit) }) }
    if (settings.handOver?.(form.value, request)) return undefined
    if (lostRequest.value && !base && !(await confirmResend())) return undefined
    const sent = await sendDocument<Answer>(
      typeof path === 'string' ? path : path(form.value, submit),
      request,
      undefined,
      (text) => reportLost(text, submit),
    )
    if (sent) end()
    return sent
  }

  return reactive({
    form,
    ready,
    chain,
    /** The error message if the document could not be loaded. */
    failure,
    open,
    send,

    begin,
    changed,
    lostRequest,

    /** Starts a new document, after a further screen has sent this one. */
    reset() {
      form.value = blank()
      end()
    },

    /** Saves the form and leaves the screen. */
    async save(submit = true) {
      const sent = await send(submit)
      // If the user has opened another screen since, wait until they return.
      if (!sent || (visit && !(await returnedTo(visit)))) return
      if (settings.done) return settings.done(sent, submit)
      await settings.after?.(sent, submit)
      const { success = submit ? '提交成功！' : '保存成功！' } = settings
      toast(typeof success === 'string' ? success : success(sent, submit))
      if (settings.list) returnTo(settings.list, settings.listParams?.(form.value))
    },
  })
}

export type DocForm = Pick<ReturnType<typeof useDocForm>, 'ready' | 'failure' | 'open' | 'chain' | 'begin' | 'save'>
