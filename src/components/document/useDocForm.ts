import { inject, reactive, ref, watch, type Ref } from 'vue'
import { trackAnswers, recordOf, refused, lockWhile, type Envelope } from '@/shell/http'
import { go, returnTo, type Params } from '@/shell/nav'
import { alert, confirm, toast } from '@/shell/notice'
import type { RouteName } from '@/shell/routeTable'
import { currentVisit, livingVisits, visitKey, type Visit } from '@/shell/visits'
import type { StoredChain } from '../approval/chain'
import { useApproverChain, type ApproverChain, type ChainSettings } from '../approval/useApproverChain'
import { useChanges } from './changes'
import { mergeRecord, undoes, withoutFileIds } from './conflicts'
import { deepClone } from './deepClone'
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
  /** Picks the fields that users edit. If saving would undo a colleague's change of them, the user is asked first. */
  edited?: (form: Form) => object
  /**
   * Colleagues change the same record: in place of that question, what they have stored stays where the user has left a field,
   * or a row of a list, alone.
   */
  merges?: boolean
  /** The status of the stored document, unless that is its field `status`. */
  status?: (stored: Stored) => unknown
  /** Whether the document waits for its approvers. If it was submitted while the form was open, saving asks first. */
  waiting?: (stored: Stored) => boolean
  /** Whether other rules hold for it now that it is stored like this: the form has to be opened anew. */
  closed?: (stored: Stored, form: Form) => boolean
  /** Reads it again for that, where `from` does more. */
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

const GONE = '单据不存在或已被删除'

/** An answer without the document is a refusal, too. */
const withDocument = <Stored extends object>(answer: Envelope<Stored | undefined>) =>
  answer.status === 200 && !recordOf(answer.data) ? { ...answer, status: 404, message: GONE } : answer

/** Waits until the user is back at a visit. Answers whether he came: he may have left it for good. */
async function comesBackTo(visit: Visit) {
  const lives = () => livingVisits.value.includes(visit)
  const away = () => lives() && visit !== currentVisit.value
  if (away()) await new Promise<void>((ended) => watch(away, () => ended(), { once: true }))
  return lives()
}

/** The form of a document: where it begins, who approves it, how it is checked and sent, and the way out. */
export function useDocForm<Form extends object, Stored extends object = Form, Answer = unknown>(
  settings: Settings<Form, Stored, Answer>,
) {
  const { blank, from, take = (stored) => stored as unknown as Partial<Form>, changes = false, approvers } = settings
  const { edited = () => ({}) } = settings
  const form = ref(blank()) as Ref<Form>
  const ready = ref(!from)
  const failure = ref('')
  const visit = inject(visitKey, undefined)
  const chainOf = (stored: Stored) => (approvers?.stored ? approvers.stored(stored) : (stored as StoredChain))

  const chain: ApproverChain | undefined =
    approvers && useApproverChain(approvers, () => ready.value && (approvers.by?.(form.value) ?? {}))

  function read(stored: Stored) {
    const taken = take(stored)
    const itself = typeof changes === 'function' ? changes(taken) : changes
    const status = settings.status ? settings.status(stored) : (stored as { status?: unknown }).status
    return {
      form: laidOver(blank(), taken, itself),
      itself: itself || settings.merges,
      waits: settings.waiting?.(stored),
      /** Changes whenever the document is submitted. */
      progress: String([status, chainOf(stored)?.verifierUser?.wfvtId]),
    }
  }
  type Version = ReturnType<typeof read>
  /** The stored document that the form changes, as it was last read. */
  let known: Version | undefined

  async function open() {
    if (!from) return
    failure.value = ''
    const answer = withDocument(await from())
    if (answer.status !== 200) return void (failure.value = answer.message || GONE)
    const version = read(answer.data!)
    known = version.itself ? deepClone(version) : undefined
    form.value = version.form
    if (chain && approvers?.stored !== false) chain.takeOver(chainOf(answer.data!))
    ready.value = true
  }
  void open()

  const content = () => ({ ...form.value, people: chain?.choices() })
  const { changed, begin, forget } = useChanges(content)

  /** The last request without an answer: the server may have saved it. */
  let lost: { content: Form; submit: boolean } | undefined

  async function tellLost(text: string, submit: boolean) {
    lost = { content: deepClone(content()), submit }
    if (!settings.list) return alert(text)
    const looks = await confirm(text, { confirm: '查看列表', cancel: '关闭' })
    if (!looks) return
    // A new document stands in that list if it was saved.
    if (!known) lost = undefined
    go(settings.list, settings.listParams?.(form.value, true))
  }

  /** Reads the stored document again. Answers with nothing if that fails, which the user has been told. */
  async function readAgain() {
    const answer = withDocument(await lockWhile((settings.again ?? (from as NonNullable<typeof settings.again>))()))
    if (answer.status === 200) return { ...read(answer.data!), closed: settings.closed?.(answer.data!, form.value) }
    // The list beneath does not know it either.
    if (answer.status) countRefusal()
    return void refused(answer)
  }

  /** If the server has saved the lost request, goes on from there. Answers whether that leaves nothing to send. */
  function takeUpLost(now: Version, repeats: boolean) {
    const [sent, then, stored] = [lost!.content, known!.form, now.form].map((version) => withoutFileIds(edited(version)))
    if (undoes(stored, then, sent) || undoes(sent, then, stored)) return false
    const submitted = now.progress !== known!.progress
    known = deepClone(now)
    lost = undefined
    return repeats && submitted
  }

  /** Why the user should decide whether the form may replace the stored document. */
  function conflict(now: Version, submit: boolean) {
    if (now.waits && now.progress !== known!.progress) {
      return submit
        ? '该单据已在别处提交审批，确定以当前内容重新提交吗？'
        : '该单据正在审批，存为草稿将撤回审批，确定继续吗？'
    }
    return undoes(edited(form.value), edited(known!.form), edited(now.form)) && '该单据已在别处修改，确定以当前内容替换吗？'
  }

  /** Merges what colleagues have saved since the document was loaded, or lets the user decide. */
  async function meetOthers(submit: boolean) {
    const now = known && (await readAgain())
    if (!known || !now) return !known
    const question = now.closed ? '' : !settings.merges && conflict(now, submit)
    if (question !== false) countRefusal()
    if (now.closed) return void toast('该单据的状态已变化，请重新打开')
    if (question && !(await confirm(question))) return false
    if (settings.merges) form.value = mergeRecord(form.value, known.form, now.form)
    known = deepClone(now)
    return true
  }

  /** Resets the form: the next save creates a new document. */
  function end() {
    known = lost = undefined
    forget()
  }

  /** Sends the form and stays. Answers with a success only, everything else has been told. */
  async function send(submit = true): Promise<Sent<Answer> | undefined> {
    if (!ready.value) return undefined
    if (known && lost) {
      // Compared before `again`, which may give new lines the ids under which they are stored.
      const repeats = submit && lost.submit && JSON.stringify(lost.content) === JSON.stringify(content())
      const now = await readAgain()
      if (!now) return undefined
      if (takeUpLost(now, repeats)) {
        end()
        return { status: 200, message: '提交成功！', data: undefined as Answer }
      }
    }
    const heard = trackAnswers()
    const checked = settings.check?.(form.value, submit)
    // What is checked is what will be sent.
    const fault = checked instanceof Promise ? await lockWhile(checked) : checked
    if (fault || fault === '') {
      if (heard()) {
        // What the server has said to that the list beneath may not know either.
        countRefusal()
        // It has told, too, what has become of the lost answer.
        if (fault && !known) lost = undefined
      }
      return void toast(fault)
    }
    if (!(await meetOthers(submit))) return undefined
    if (chain && !(await lockWhile(chain.ready()))) return undefined
    const { path } = settings
    const request = { ...settings.body(form.value, submit), ...(chain && { workflowInfo: chain.workflowInfo(submit) }) }
    if (settings.handOver?.(form.value, request)) return undefined
    if (lost && !known && !(await confirm('上次操作可能已经成功，再次提交会产生重复单据，确定继续吗？'))) return undefined
    const sent = await sendDocument<Answer>(
      typeof path === 'string' ? path : path(form.value, submit),
      request,
      undefined,
      (text) => tellLost(text, submit),
    )
    if (sent) end()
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

    begin,
    changed,

    /** The document was sent from elsewhere: whoever comes back begins another one. */
    renew() {
      form.value = blank()
      end()
    },

    /** Sends the form and leaves. */
    async save(submit = true) {
      const sent = await send(submit)
      // Whoever has followed a message meanwhile stays there. The form ends when he comes back to it.
      if (!sent || (visit && !(await comesBackTo(visit)))) return
      if (settings.done) return settings.done(sent, submit)
      await settings.after?.(sent, submit)
      const { success = submit ? '提交成功！' : '保存成功！' } = settings
      toast(typeof success === 'string' ? success : success(sent, submit))
      if (settings.list) returnTo(settings.list, settings.listParams?.(form.value))
    },
  })
}

export type DocForm = Pick<ReturnType<typeof useDocForm>, 'ready' | 'failure' | 'open' | 'chain' | 'begin' | 'save'>
