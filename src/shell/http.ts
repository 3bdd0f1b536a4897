import { computed, ref } from 'vue'
import { takePrefetched, type TextResponse } from './ahead'
import { forgetOpenedLink } from './arrival'
import { alert, toast } from './notice'
import { followOtherTab, sameId, useSession } from './session'
import { API_ORIGIN } from './settings'

export interface Envelope<T = unknown> {
  /** The server's status code, 200 for success; 0 if there is no usable answer. */
  status: number
  message: string
  data: T
  /** There is no usable answer, and the user has not been told yet. */
  unreported?: boolean
}

export interface PageList<T> {
  list: T[]
  isLastPage: boolean
}

interface Options {
  method?: 'POST' | 'GET'
  /** The caller shows failures itself: no alert, no loading bar. */
  quiet?: boolean
  /** Needed by the first screen: the next start prefetches it before the app's code is loaded. */
  ahead?: boolean
  /** Timeout in milliseconds; uploads need longer. */
  timeout?: number
  /** The request changes data. It locks the screen, and a lost answer shows a warning, since a retry could repeat the change. */
  changes?: boolean
  /** Shows the warning about a lost answer, in place of `alert`. */
  lost?: (text: string) => unknown
}

const UNKNOWN = '未知错误，请联系系统管理员'
/** Answers with these statuses are returned to the caller under any successful HTTP status, others only under HTTP 200. */
const RETURNED_STATUSES = [200, 1001, 201, 278, 2012, 2017, 308, 999]

const visibleRequests = ref(0)
export const loading = computed(() => visibleRequests.value > 0)

/** Number of requests without an answer, including quiet ones. */
let pendingRequests = 0
const idleCallbacks = new Set<() => void>()

let answerCount = 0
/** Returns a function that returns true once any request has finished since this call. */
export function trackAnswers() {
  const before = answerCount
  return () => answerCount !== before
}

/**
 * Resolves once no request is pending, including follow-up requests, or after `timeout`. For work that can wait until the data is
 * shown.
 */
export const whenRequestsSettled = (timeout = 3000) =>
  new Promise<void>((resolve) => {
    setTimeout(() => {
      idleCallbacks.add(resolve)
      notifyIfIdle()
    })
    setTimeout(resolve, timeout)
  })

function notifyIfIdle() {
  if (pendingRequests) return
  idleCallbacks.forEach((run) => run())
  idleCallbacks.clear()
}

const pendingChanges = ref(0)
/** True while a change is pending: the screen takes no input, and a step back does not leave it. */
export const sending = computed(() => pendingChanges.value > 0)

/** Locks the screen like a pending change, for work that must finish before the change can be sent. */
export async function lockWhile<T>(work: Promise<T>) {
  pendingChanges.value++
  try {
    return await work
  } finally {
    pendingChanges.value--
  }
}

/** Redirects that some answers trigger. Start-up sets them, since `nav.ts` already imports this file. */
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

/** Identifies a session. Switching the company keeps the token, but starts a new session. */
interface Session {
  token?: string
  orgId?: unknown
}

const session = (): Session => ({ token: useSession().token, orgId: useSession().currentUser.orgId })
const isCurrentSession = ({ token, orgId }: Session) => token === session().token && sameId(orgId || 0, session().orgId || 0)

/** Endings of the names of numeric fields: amounts and codes. The server misspells some. */
const NUMERIC_ENDINGS = [
  'amount|acount|money|price|cost|profit|salary|budget|balance|total|tax|rate|ration?|receipt|writeoff|currentinvoice',
  'quantit?y|stock|transit|num|dcount|[drl]unit|dosage|user?time',
  'type|status|category|flag|source|system|direction|sequence|default|defalut|defa(ul|lu)taccount',
  'required|signed|received|settled|newtag|openattri|invoicebase',
].join('|')
/**
 * Names of numeric fields, including abbreviations such as `ysk`. The server sends their values as numbers or as texts. All other
 * digits stay texts: ids, document, account and phone numbers, free texts, and fields that a company has defined.
 */
const NUMERIC_FIELD = new RegExp(`^([a-z]*(${NUMERIC_ENDINGS})|(is|auto)[a-z]*|[wy][bfjkrs][a-z]{0,2})$`, 'i')
/** No leading zeros, and at most 13 digits before the point, so that no precision is lost. */
const DECIMAL = /^-?(0|[1-9]\d{0,12})(\.\d+)?$/

/** Reviver for `JSON.parse`: parses numeric fields, and drops null fields, so that defaults apply to them as to missing ones. */
function reviveField(this: unknown, key: string, value: unknown) {
  if (value === null && !Array.isArray(this)) return undefined
  return typeof value === 'string' && DECIMAL.test(value) && NUMERIC_FIELD.test(key) ? Number(value) : value
}

function handleAnswer({ status, text }: TextResponse, sender: Session): Envelope {
  // An answer to a request of a previous session must not affect the current one.
  if (!isCurrentSession(sender)) return failed('')

  let answer: unknown
  try {
    answer = JSON.parse(text, reviveField)
  } catch {
    answer = undefined
  }
  // Some answers have no message.
  if (isEnvelope(answer)) answer.message ??= ''
  if (status === 401) {
    if (sender.token) return sessionOver('登录已失效，请重新登录')
    if (isEnvelope(answer)) return answer
  }
  if (status < 200 || status > 299) throw new Error(`服务器暂时无法处理请求（${status}）`)
  if (!isEnvelope(answer)) throw new Error(UNKNOWN)

  if (answer.status === 218) return sessionOver('当前操作公司已切换,请重新登录')
  if (sender.token) forgetOpenedLink()
  if (answer.status === 2002) {
    exits.home()
    void alert(answer.message)
    return failed('')
  }
  if (RETURNED_STATUSES.includes(answer.status) || status === 200) return answer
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

async function receive(request: Promise<Response>): Promise<TextResponse> {
  const response = await request
  return { status: response.status, text: await response.text() }
}

async function send(address: string, init: RequestInit, options: Options): Promise<Envelope> {
  const sender = session()
  const mayHaveChanged = options.changes && navigator.onLine
  const request = { ...init, headers: { ...init.headers, ...(sender.orgId ? { orgId: String(sender.orgId) } : undefined) } }
  const prefetched = options.ahead ? takePrefetched(address.split('?')[0], request) : undefined
  const controller = prefetched?.controller ?? new AbortController()
  const timer = setTimeout(() => controller.abort(), options.timeout ?? 15_000)
  if (!options.quiet) visibleRequests.value++
  if (options.changes) pendingChanges.value++
  pendingRequests++
  try {
    return handleAnswer(await (prefetched?.answer ?? receive(fetch(address, { ...request, signal: controller.signal }))), sender)
  } catch (error) {
    const text = !controller.signal.aborted && !(error instanceof TypeError)
      ? (error as Error).message
      : mayHaveChanged
        ? '网络中断，不确定操作是否成功。请先查看最新数据，避免重复操作'
        : controller.signal.aborted
          ? '请求超时，请检查网络后重试'
          : '网络连接失败，请检查网络后重试'
    if (!options.quiet && isCurrentSession(sender)) void (mayHaveChanged && options.lost ? options.lost : alert)(text)
    return { ...failed(text), unreported: options.quiet && isCurrentSession(sender) }
  } finally {
    clearTimeout(timer)
    if (!options.quiet) visibleRequests.value--
    if (options.changes) pendingChanges.value--
    pendingRequests--
    answerCount++
    setTimeout(notifyIfIdle)
  }
}

/**
 * Sends a request with the session's token. Never rejects: if there is no usable answer, the status is 0 and the user has already
 * been told, unless the request is quiet.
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

/** Shows the message of a rejected request as a toast. Missing answers have already been reported, except for quiet requests. */
export function showError(answer: Pick<Envelope, 'status' | 'message' | 'unreported'>) {
  if (answer.status || answer.unreported) toast(answer.message || UNKNOWN)
}

/** Returns the data of a successful answer. Shows any other answer to the user and returns undefined. */
export async function ask<T = unknown>(path: string, body?: object, options?: Options): Promise<T | undefined> {
  const answer = await call<T>(path, body, options)
  if (answer.status === 200) return answer.data
  showError(answer)
  return undefined
}

/** Like `ask`, for requests that only fill in defaults: a connection error shows a toast, not an alert that has to be closed. */
export const askQuietly = <T = unknown>(path: string, body?: object) => ask<T>(path, body, { quiet: true })

/** Fields in which answers hold their rows, or the page object that contains the rows. */
const LIST_FIELDS = ['list', 'pageInfo', 'dataList', 'data']

/** Returns the rows of an answer, also from nested objects. `isLastPage` is undefined if the server does not send it. */
export function pageOf<T>(data: unknown): { rows: T[]; isLastPage?: boolean } {
  if (Array.isArray(data)) return { rows: data as T[] }
  const record = recordOf<Record<string, unknown>>(data) ?? {}
  const field = LIST_FIELDS.find((key) => record[key] && typeof record[key] === 'object')
  const page = field ? pageOf<T>(record[field]) : { rows: [] }
  return { isLastPage: record.isLastPage as boolean | undefined, ...page }
}

/** Returns the rows of an answer, or an empty list if there are none. */
export const listOf = <T>(data: unknown) => pageOf<T>(data).rows

/** Returns the rows of a successful answer. Shows any other answer to the user and returns undefined. */
export async function askRows<T>(path: string, body?: object, options?: Options): Promise<T[] | undefined> {
  const answer = await call(path, body, options)
  return answer.status === 200 ? listOf<T>(answer.data) : void showError(answer)
}

/** Returns `data` if it is a record, or undefined if the server sent something else. */
export function recordOf<T extends object>(data: unknown): T | undefined {
  return data && typeof data === 'object' && !Array.isArray(data) ? (data as T) : undefined
}

/** Uploads files. The answer holds their addresses in the same order. */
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
