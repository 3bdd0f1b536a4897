import { reactive, ref, type Ref } from 'vue'
import { recordOf, refused, whileSending, type Envelope } from '@/shell/http'
import { go, returnTo, type Params } from '@/shell/nav'
import { confirm, toast } from '@/shell/notice'
import type { RouteName } from '@/shell/routeTable'
import { askBeforeLeaving, stayAlive } from '@/shell/visits'
import type { StoredChain } from '../approval/chain'
import { useApproverChain, type ApproverChain, type ChainSettings } from '../approval/useApproverChain'
import { countRefusal, sendDocument, type Sent } from './send'

type Fault = string | undefined | false

interface Settings<Form, Stored, Answer> {
  /** What a new document begins with. */
  blank: () => Form
  /** Reads what the form begins from: the document itself, or another one that it copies or follows. */
  from?: false | (() => Promise<Envelope<Stored | undefined>>)
  /** Turns that into the form. A copy leaves out what belongs to its source alone: ids, numbers, files. */
  take?: (stored: Stored) => Partial<Form>
  /**
   * Whether that is the document itself, to be changed: what it lacks is empty then. A copy and what follows another document
   * keep the proposals of a new one.
   */
  changes?: boolean | ((form: Partial<Form>) => boolean)
  /** Colleagues change the same record: what they have stored since it was opened stays where the user has left a field alone. */
  merges?: boolean
  /**
   * Whether the stored document waits for its approvers; nothing where none is stored yet. Where saving takes it back from them,
   * the user is asked first.
   */
  waiting?: false | ((stored: Stored) => boolean | undefined)
  /** Reads for that the stored document alone, where `from` does more. */
  again?: () => Promise<Envelope<Stored | undefined>>
  approvers?: ChainSettings & {
    /**
     * What their choice depends on: they follow whenever it changes. Nothing while that is not known yet. A sub-kind is its
     * `tabType`; where the flow is not that of the kind, this names its `category`.
     */
    by?: (form: Form) => object | undefined | false
    /** Where the submitter's own choices are stored. A copy has none. */
    stored?: false | ((stored: Stored) => StoredChain | undefined)
  }
  /** The first thing that is wrong, if any. Where the answer is an empty text, the user has been told. */
  check?: (form: Form, submit: boolean) => Fault | Promise<Fault>
  path: string | ((form: Form, submit: boolean) => string)
  body: (form: Form, submit: boolean) => object
  /** Takes the checked request to a next step, which sends it, and answers whether it did: then nothing is sent from here. */
  handOver?: (form: Form, request: object) => boolean
  /** Turns what the server states into a question. */
  question?: (statement: string) => string
  /** The list that the user goes back to, and what it opens with: also when it is to tell whether a `lost` document is there. */
  list?: RouteName
  listParams?: (form: Form, lost?: boolean) => Params
  /** What the user is told of a success, where that is not 提交成功！ or 保存成功！ */
  success?: string | ((sent: Sent<Answer>, submit: boolean) => string)
  /** What a success brings about before the user is told of it and goes back to the list. */
  after?: (sent: Sent<Answer>, submit: boolean) => unknown
  /** What follows a success in place of all that. */
  done?: (sent: Sent<Answer>, submit: boolean) => unknown
}

/** What is known to be missing is empty, also where a new document begins with a proposal: all that a stored one lacks. */
function laidOver<Form extends object>(begun: Form, taken: Partial<Form>, changes: boolean): Form {
  const empty = (field: unknown) => (typeof field === 'string' ? '' : Array.isArray(field) ? [] : undefined)
  const known = Object.keys(changes ? { ...begun, ...taken } : taken) as (keyof Form)[]
  return { ...begun, ...Object.fromEntries(known.map((key) => [key, taken[key] ?? empty(begun[key])])) }
}

const textsOf = (form: object) =>
  Object.fromEntries(Object.entries(form).map(([key, value]) => [key, JSON.stringify(value)]))

/** The form of a document: where it begins, who approves it, how it is checked and sent, and the way out. */
export function useDocForm<Form extends object, Stored extends object = Form, Answer = unknown>(
  settings: Settings<Form, Stored, Answer>,
) {
  const { blank, from, take = (stored) => stored as unknown as Partial<Form>, changes = false, approvers } = settings
  const form = ref(blank()) as Ref<Form>
  const ready = ref(!from)
  const failure = ref('')
  /** The fields of the stored record, as texts, when it was last read. */
  let known: Record<string, string> | undefined
  let waited: boolean | undefined
  /** Each submission asks its approvers anew. */
  let turn: unknown
  const chainOf = (stored: Stored) => (approvers?.stored ? approvers.stored(stored) : (stored as StoredChain))
  const turnOf = (stored: Stored) => chainOf(stored)?.verifierUser?.wfvtId

  const chain: ApproverChain | undefined =
    approvers && useApproverChain(approvers, () => ready.value && (approvers.by?.(form.value) ?? {}))

  function begun(stored: Stored) {
    const taken = take(stored)
    return laidOver(blank(), taken, typeof changes === 'function' ? changes(taken) : changes)
  }

  async function open() {
    if (!from) return
    failure.value = ''
    const answer = await from()
    const stored = answer.status === 200 ? recordOf<Stored>(answer.data) : undefined
    if (!stored) return void (failure.value = (answer.status !== 200 && answer.message) || '单据不存在或已被删除')
    form.value = begun(stored)
    if (settings.merges) known = textsOf(form.value)
    waited = settings.waiting ? settings.waiting(stored) : undefined
    turn = turnOf(stored)
    if (chain && approvers?.stored !== false) chain.takeOver(chainOf(stored))
    ready.value = true
  }
  void open()

  /** The form as it was when the user began to work on it: what was proposed until then is nobody's loss. */
  let before: string | undefined
  const state = () => JSON.stringify([form.value, chain?.choices()])
  const changed = () => before !== undefined && before !== state()
  stayAlive()
  askBeforeLeaving(changed)

  /** Whether the document is there is for its list to tell, which opens above the form. */
  async function tellLost(text: string) {
    if (await confirm(text, { confirm: '查看列表', cancel: '关闭' })) go(settings.list!, settings.listParams?.(form.value, true))
  }

  /** The document may have been submitted elsewhere since it was opened here. */
  async function mayTakeBack(submit: boolean) {
    if (!from || !settings.waiting || waited === undefined) return true
    const answer = await whileSending((settings.again ?? from)())
    const stored = answer.status === 200 ? recordOf<Stored>(answer.data) : undefined
    if (answer.status === 200 && (!stored || !settings.waiting(stored))) return true
    if (submit && waited && stored && turnOf(stored) === turn) return true
    // Somebody was quicker: the list beneath does not know it either.
    if (answer.status) countRefusal()
    if (!stored) return void refused(answer)
    return submit
      ? confirm('该单据已在别处提交审批，重新提交将以当前内容替换，确定继续吗？')
      : confirm('该单据正在审批，存为草稿将撤回审批，确定继续吗？')
  }

  /** Takes over what colleagues have changed meanwhile. */
  async function followOthers() {
    if (!from || !known) return true
    const answer = await whileSending(from())
    const stored = answer.status === 200 ? recordOf<Stored>(answer.data) : undefined
    if (!stored) {
      // The list beneath does not know that it is gone.
      if (answer.status) countRefusal()
      return void refused(answer)
    }
    const own = Object.entries(form.value).filter(([key, value]) => JSON.stringify(value) !== known![key])
    const now = begun(stored)
    known = textsOf(now)
    form.value = { ...now, ...Object.fromEntries(own) }
    return true
  }

  /** Sends the form and stays. Answers with a success only, everything else has been told. */
  async function send(submit = true): Promise<Sent<Answer> | undefined> {
    if (!ready.value) return undefined
    const checked = settings.check?.(form.value, submit)
    // What is checked is what will be sent.
    const fault = checked instanceof Promise ? await whileSending(checked) : checked
    if (fault || fault === '') {
      // What the server has said to that the list beneath may not know either.
      if (checked instanceof Promise) countRefusal()
      return void toast(fault)
    }
    if (!(await followOthers())) return undefined
    if (chain && !(await whileSending(chain.ready()))) return undefined
    if (!(await mayTakeBack(submit))) return undefined
    const { path, question } = settings
    const request = { ...settings.body(form.value, submit), ...(chain && { workflowInfo: chain.workflowInfo(submit) }) }
    if (settings.handOver?.(form.value, request)) return undefined
    const sent = await sendDocument<Answer>(
      typeof path === 'string' ? path : path(form.value, submit),
      request,
      question,
      settings.list && tellLost,
    )
    if (sent) before = known = undefined
    return sent
  }

  return reactive({
    form,
    ready,
    chain,
    /** Why the document could not be opened. */
    failure,
    open,
    send,

    /** Whoever taps or types for the first time begins to have something to lose. */
    begin: () => void (before ??= state()),
    changed,

    /** The document was sent from elsewhere: whoever comes back begins another one. */
    renew() {
      form.value = blank()
      before = known = undefined
    },

    /** Sends the form and leaves. */
    async save(submit = true) {
      const sent = await send(submit)
      if (!sent) return
      if (settings.done) return settings.done(sent, submit)
      await settings.after?.(sent, submit)
      const { success = submit ? '提交成功！' : '保存成功！' } = settings
      toast(typeof success === 'string' ? success : success(sent, submit))
      if (settings.list) returnTo(settings.list, settings.listParams?.(form.value))
    },
  })
}

export type DocForm = Pick<ReturnType<typeof useDocForm>, 'ready' | 'failure' | 'open' | 'chain' | 'begin' | 'save'>
