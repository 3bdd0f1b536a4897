import { onActivated, onDeactivated, onMounted, shallowReactive, watch } from 'vue'
import { call, pageOf, sending, type Envelope, type PageList } from '@/shell/http'
import { onlyLatest } from '@/shell/latest'
import { toast } from '@/shell/notice'
import { dataVersion } from '../document/send'

export type Query = Record<string, unknown>
export type Source<Row> = (query: Query) => Promise<Envelope<PageList<Row>>>

/** Loads rows page by page from this path. Errors are shown in the list, not as a message. */
export const pages =
  <Row>(path: string): Source<Row> =>
  (query) =>
    call(path, query, { quiet: true })

/** Removes filters without a value, for operations that do not accept them. */
export const chosen = (query: Query) => Object.fromEntries(Object.entries(query).filter(([, value]) => value !== ''))

interface Settings<Row> {
  size?: number
  /** The server returns all rows at once, so no page number is sent. */
  whole?: boolean
  /** Loads all rows at once and searches them locally. Returns true if the row matches. */
  match?: (row: Row, keyword: string) => boolean
  /** The screen changes its rows itself, so saves do not reload them. */
  own?: boolean
  /** Returns further changes of the query, for example another default filter for a new tab. */
  along?: (change: Query) => Query
}

export interface PagedList<Row> {
  /** The request fields, without the page. */
  query: Query
  /** The loaded rows. To change one, assign a new array. */
  rows: Row[]
  /** The data of the last response, which may include sums. */
  readonly answer: unknown
  /** The rows to show: with `match`, those that match the keyword. */
  readonly shown: Row[]
  readonly loading: boolean
  readonly last: boolean
  /** The error message of the last request. */
  readonly failure: string
  /** Changes the query and loads the first page, unless `match` can search the loaded rows. */
  search(change?: Query): void
  /** Loads the next page, unless a request is pending or all rows are loaded. */
  more(): void
  /**
   * Loads the same query again: by default all pages loaded so far, so that the user keeps the scroll position. The current rows
   * stay until the new ones arrive.
   */
  reload(pages?: number): Promise<void>
  /** Repeats the failed request. */
  retry(): void
}

/**
 * Loads the rows of a list page by page, and ignores late answers to older queries. Every saved or rejected change reloads the
 * list while it is shown, also below a panel.
 */
export function usePagedList<Row extends object>(
  source: Source<Row>,
  query: Query = {},
  { size = 15, whole, match, own, along = () => ({}) }: Settings<Row> = {},
): PagedList<Row> {
  const all = whole || !!match
  let page = 0
  let lastRequest: [wanted: number, pages?: number] = [1]
  /** Data version of the last load, to detect stale rows. */
  let version: number | undefined = dataVersion()
  const latest = onlyLatest()

  /** Several pages can be loaded at once only from the first page on. */
  async function load(wanted: number, pages = 1) {
    lastRequest = [wanted, pages]
    if (wanted === 1) version = dataVersion()
    Object.assign(list, { loading: true, failure: '' })
    const keys = match ? { ...list.query, keyword: '' } : list.query
    const answer = await latest(source(all ? { ...keys } : { ...keys, page: wanted, rows: size * pages }))
    if (!answer) return
    const { status, message, data } = answer
    if (status !== 200) {
      Object.assign(list, { loading: false, failure: message || '加载失败' })
      if (wanted !== 1) return
      version = undefined
      if (list.rows.length) toast(list.failure)
      return
    }
    const { rows, isLastPage } = pageOf<Row>(data)
    const last = all || !rows.length || (isLastPage ?? rows.length < size * pages)
    page = wanted + pages - 1
    Object.assign(list, { loading: false, last, answer: data, rows: wanted === 1 ? rows : [...list.rows, ...rows] })
  }

  const list = shallowReactive({
    query: { keyword: '', ...query } as Query,
    rows: [] as Row[],
    answer: undefined as unknown,
    loading: true,
    last: false,
    failure: '',
    get shown(): Row[] {
      const keyword = String(list.query.keyword ?? '')
      return match && keyword ? list.rows.filter((row) => match(row, keyword)) : list.rows
    },
    search(change: Query = {}) {
      list.query = { ...list.query, ...along(change), ...change }
      if (match && Object.keys(change).join() === 'keyword' && !list.failure) return
      page = 0
      Object.assign(list, { rows: [], answer: undefined, last: false })
      void load(1)
    },
    more() {
      if (list.loading || list.last) return
      // After a failed reload, repeat that before loading the next page.
      if (list.failure) list.retry()
      else void load(page + 1)
    },
    reload: (pages = Math.max(page, 1)) => load(1, pages),
    retry: () => void load(...lastRequest),
  }) as PagedList<Row>

  onMounted(() => load(1))
  if (own) return list

  let inactive = false
  /** Deferred, since one change may follow another: the rows reload once, after the last answer. */
  const reloadIfStale = () => setTimeout(() => {
    if (!inactive && !sending.value && version !== dataVersion()) void list.reload()
  })
  watch([dataVersion, sending], reloadIfStale)
  onDeactivated(() => (inactive = true))
  onActivated(() => {
    inactive = false
    reloadIfStale()
  })
  return list
}
