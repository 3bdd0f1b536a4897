import { reactive, ref, type Ref } from 'vue'
import { recordOf, type Envelope } from '@/shell/http'
import { toast } from '@/shell/notice'
import type { ApproverChain } from '../approval/useApproverChain'
import { sendDocument } from './send'

type Id = number | string

interface Settings<Form, Stored> {
  /** The document to open; -1 or nothing begins a new one. */
  id?: Id
  /** What a new document begins with. */
  blank: () => Form
  load?: (id: Id) => Promise<Envelope<Stored>>
  /** Turns the stored document into the form. A copy leaves out here what belongs to its source alone. */
  take?: (stored: Stored) => Partial<Form>
}

interface Request {
  /** The first thing that is wrong, if any. */
  check?: () => string | undefined | false | Promise<string | undefined | false>
  chain?: ApproverChain
  /** Turns what the server states into a question. */
  question?: (statement: string) => string
}

/** The form of a document: a new one, or one that can be saved only after it has loaded. */
export function useDocForm<Form extends object, Stored extends object = Form>({
  id = -1, blank, load, take = (stored) => stored as Partial<Form>,
}: Settings<Form, Stored>) {
  const isNew = !load || String(id) === '-1' || id === ''
  const form = ref(blank()) as Ref<Form>
  const ready = ref(isNew)
  const failure = ref('')

  async function open() {
    if (isNew) return
    failure.value = ''
    const answer = await load(id)
    const stored = answer.status === 200 ? recordOf<Stored>(answer.data) : undefined
    if (!stored) return void (failure.value = (answer.status !== 200 && answer.message) || '单据不存在或已被删除')
    form.value = { ...blank(), ...take(stored) }
    ready.value = true
  }
  void open()

  return reactive({
    isNew,
    form,
    ready,
    /** Why the document could not be opened. */
    failure,
    open,

    /** Sends the form; answers with a success only, everything else has been told. */
    async send<T = unknown>(path: string, body: () => object, { check, chain, question }: Request = {}) {
      if (!ready.value) return undefined
      const problem = await check?.()
      if (problem) return void toast(problem)
      if (chain && !(await chain.ready())) return undefined
      const workflowInfo = chain?.workflowInfo()
      return sendDocument<T>(path, workflowInfo ? { ...body(), workflowInfo } : body(), question)
    },
  })
}

export type DocForm = Pick<ReturnType<typeof useDocForm>, 'ready' | 'failure' | 'open'>
