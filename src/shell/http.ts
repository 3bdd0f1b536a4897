import { computed, ref } from 'vue'
import { sentAhead, type Received } from './ahead'
import { settleArrival } from './arrival'
import { alert, toast } from './notice'
import { followOtherTab, sameId, useSession } from './session'
import { API_ORIGIN } from './settings'

export interface Envelope<T = unknown> {
  /** 200 for success; 0 when no usable answer came. */
  status: number
  message: string
  data: T
  /** No usable answer came, and the user knows nothing of it yet. */
  unreported?: boolean
}

export interface PageList<T> {
  list: T[]
  isLastPage: boolean
}

interface Options {
  method?: 'POST' | 'GET'
  /** The caller shows failures in its own place: no alert, no loading bar. */
  quiet?: boolean
  /** The first screen needs it: from the next start on the page asks before any code is there. */
  ahead?: boolean
  /** Milliseconds; uploads need longer. */
  timeout?: number
  /** The answer tells whether something was changed: without it nobody knows, and a second try could do it twice. */
  changes?: boolean
  /** Tells the user that such an answer was lost. */
  lost?: (text: string) => unknown
}

const UNKNOWN = '未知错误，请联系系统管理员'
/** Screens hear of these even where the HTTP status says that the request failed. */
const PASSED_ON = [200, 1001, 201, 278, 2012, 2017, 308, 999]

const open = ref(0)
export const loading = computed(() => open.value > 0)

/** All requests that wait for their answer, those that show nothing of it too. */
let waiting = 0
const noneWaits = new Set<() => void>()

let answers = 0
/** Tells later on whether the server was asked, and has answered since. */
export function trackAnswers() {
  const before = answers
  return () => answers !== before
}

/**
 * Settles once every request has its answer and none has followed from it: for what can come after the figures. A slow answer
 * holds it up so long.
 */
export const whenAnswered = (patience = 3000) =>
  new Promise<void>((resolve) => {
    setTimeout(() => {
      noneWaits.add(resolve)
      tellWaiting()
    })
    setTimeout(resolve, patience)
  })

function tellWaiting() {
  if (waiting) return
  noneWaits.forEach((go) => go())
  noneWaits.clear()
}

const changes = ref(0)
/** A change is on its way: until its answer the screen takes no input, and nobody leaves it by a step back. */
export const sending = computed(() => changes.value > 0)

/** The same for what has to be settled before a change can be sent. */
export async function lockWhile<T>(work: Promise<T>) {
  changes.value++
  try {
    return await work
  } finally {
    changes.value--
  }
}

/** The ways out of any screen, which two answers of the server take; start-up sets them. */
export const exits = {
  home: () => {},
  login: () => {},
}

const failed = (message: string): Envelope<never> => ({ status: 0, message, data: undefined as never })

function isEnvelope(value: unknown): value is Envelope {
  return !!value && typeof value === 'object' && typeof (value as Envelope).status === 'number'
}

function addressOf(path: string, query: Record<string, unknown>) {
  const pairs = Object.entries({ t: Math.floor(Date.now() / 1000), ...query })
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`)
  return `${API_ORIGIN}${path}${path.includes('?') ? '&' : '?'}${pairs.join('&')}`
}

/** A switch of the company keeps the token, but not the session. */
interface Session {
  token?: string
  orgId?: unknown
}

const session = (): Session => ({ token: useSession().token, orgId: useSession().currentUser.orgId })
const current = ({ token, orgId }: Session) => token === session().token && sameId(orgId || 0, session().orgId || 0)

/** What names of fields end with that hold an amount or a code. The server misspells some. */
const ENDINGS = [
  'amount|acount|money|price|cost|profit|salary|budget|balance|total|tax|rate|ration?|receipt|writeoff|currentinvoice',
  'quantit?y|stock|transit|num|dcount|[drl]unit|dosage|user?time',
  'type|status|category|flag|source|system|direction|sequence|default|defalut|defa(ul|lu)taccount',
  'required|signed|received|settled|newtag|openattri|invoicebase',
].join('|')
/**
 * The server sends amounts and codes as numbers or as texts; to the app they are numbers. What else may consist of digits stays
 * as it comes: ids, numbers of documents, accounts and phones, texts, a company's own fields.
 */
const NUMBER = new RegExp(`^([a-z]*(${ENDINGS})|(is|auto)[a-z]*|[wy][bfjkrs][a-z]{0,2})$`, 'i')
/** Without zeros in front, and of no more digits than a number holds. */
const DECIMAL = /^-?(0|[1-9]\d{0,12})(\.\d+)?$/

/** The server may also leave a field empty or out: to the app that is the same, so that one default serves both. */
function reviveField(this: unknown, key: string, value: unknown) {
  if (value === null && !Array.isArray(this)) return undefined
  return typeof value === 'string' && DECIMAL.test(value) && NUMBER.test(key) ? Number(value) : value
}

function read({ status, text }: Received, sender: Session): Envelope {
  // Whatever belongs to a session that has ended meanwhile must not touch the present one.
  if (!current(sender)) return failed('')

  let answer: unknown
  try {
    answer = JSON.parse(text, reviveField)
  } catch {
    answer = undefined
  }
  // Some answers have none, or null.
  if (isEnvelope(answer)) answer.message ??= ''
  if (status === 401) {
    if (sender.token) return sessionOver('登录已失效，请重新登录')
    if (isEnvelope(answer)) return answer
  }
  if (status < 200 || status > 299) throw new Error(`服务器暂时无法处理请求（${status}）`)
  if (!isEnvelope(answer)) throw new Error(UNKNOWN)

  if (answer.status === 218) return sessionOver('当前操作公司已切换,请重新登录')
  if (sender.token) settleArrival()
  if (answer.status === 2002) {
    exits.home()
    void alert(answer.message)
    return failed('')
  }
  if (PASSED_ON.includes(answer.status) || status === 200) return answer
  throw new Error(answer.message || UNKNOWN)
}

function sessionOver(text: string) {
  if (followOtherTab()) {
    exits.home()
    toast('已在其他窗口切换公司或重新登录')
    return failed('')
  }
  exits.login()
  void alert(text)
  return failed('')
}

async function receive(request: Promise<Response>): Promise<Received> {
  const response = await request
  return { status: response.status, text: await response.text() }
}

async function send(address: string, init: RequestInit, options: Options): Promise<Envelope> {
  const sender = session()
  const doubtful = options.changes && navigator.onLine
  const request = { ...init, headers: { ...init.headers, ...(sender.orgId ? { orgId: String(sender.orgId) } : undefined) } }
  const early = options.ahead ? sentAhead(address.split('?')[0], request) : undefined
  const controller = early?.controller ?? new AbortController()
  const timer = setTimeout(() => controller.abort(), options.timeout ?? 15_000)
  if (!options.quiet) open.value++
  if (options.changes) changes.value++
  waiting++
  try {
    return read(await (early?.answer ?? receive(fetch(address, { ...request, signal: controller.signal }))), sender)
  } catch (error) {
    const text = !controller.signal.aborted && !(error instanceof TypeError)
      ? (error as Error).message
      : doubtful
        ? '网络中断，不确定操作是否成功。请先查看最新数据，避免重复操作'
        : controller.signal.aborted
          ? '请求超时，请检查网络后重试'
          : '网络连接失败，请检查网络后重试'
    if (!options.quiet && current(sender)) void (doubtful && options.lost ? options.lost : alert)(text)
    return { ...failed(text), unreported: options.quiet && current(sender) }
  } finally {
    clearTimeout(timer)
    if (!options.quiet) open.value--
    if (options.changes) changes.value--
    waiting--
    answers++
    setTimeout(tellWaiting)
  }
}

/**
 * Asks the server. Never rejects: when no usable answer came, the user has been told and the status is 0.
 * The session's token travels with every request.
 */
export function call<T = unknown>(path: string, body: object = {}, options: Options = {}): Promise<Envelope<T>> {
  const payload = useSession().token ? { ...body, token: useSession().token } : { ...body }
  const answer =
    options.method === 'GET'
      ? send(addressOf(path, payload), { method: 'GET' }, options)
      : send(
          addressOf(path, {}),
          { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(payload) },
          options,
        )
  return answer as Promise<Envelope<T>>
}

/** A refusal's message as a toast; a request without a usable answer has already been reported, unless it was a quiet one. */
export function refused(answer: Pick<Envelope, 'status' | 'message' | 'unreported'>) {
  if (answer.status || answer.unreported) toast(answer.message || UNKNOWN)
}

/** The data of a successful answer; any other is shown to the user and gives nothing. */
export async function ask<T = unknown>(path: string, body?: object, options?: Options): Promise<T | undefined> {
  const answer = await call<T>(path, body, options)
  if (answer.status === 200) return answer.data
  refused(answer)
  return undefined
}

/** The same for a proposal, which only makes a form more convenient: where it cannot be had, nothing has to be tapped away. */
export const askQuietly = <T = unknown>(path: string, body?: object) => ask<T>(path, body, { quiet: true })

/** Under which names operations answer with their rows, or with the page that holds them. */
const HOLDERS = ['list', 'pageInfo', 'dataList', 'data']

/** The rows of an answer, however deep they lie in it, and whether more follow where the server says so. */
export function pageOf<T>(data: unknown): { rows: T[]; isLastPage?: boolean } {
  if (Array.isArray(data)) return { rows: data as T[] }
  const record = recordOf<Record<string, unknown>>(data) ?? {}
  const holder = HOLDERS.find((key) => record[key] && typeof record[key] === 'object')
  const page = holder ? pageOf<T>(record[holder]) : { rows: [] }
  return { isLastPage: record.isLastPage as boolean | undefined, ...page }
}

/** The same where only the rows count. Anything else counts as an empty list. */
export const listOf = <T>(data: unknown) => pageOf<T>(data).rows

/** The rows of a successful answer: none where it holds no list. Any other is shown to the user and gives nothing. */
export async function askRows<T>(path: string, body?: object, options?: Options): Promise<T[] | undefined> {
  const answer = await call(path, body, options)
  return answer.status === 200 ? listOf<T>(answer.data) : void refused(answer)
}

/** A record, or nothing where the server sent something else in its place. */
export function recordOf<T extends object>(data: unknown): T | undefined {
  return data && typeof data === 'object' && !Array.isArray(data) ? (data as T) : undefined
}

/** Stores files and answers their addresses, in the same order. */
export function upload(files: { content: Blob; name?: string }[]) {
  const form = new FormData()
  for (const { content, name } of files) {
    if (name) form.append('file', content, name)
    else form.append('file', content)
  }
  form.append('token', useSession().token ?? '')
  return send(
    addressOf('/api/public/uploadFile', {}),
    { method: 'POST', body: form },
    { timeout: 60_000 },
  ) as Promise<Envelope<string[]>>
}
