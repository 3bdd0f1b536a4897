import { onActivated, onDeactivated, onMounted, shallowReactive, watch } from 'vue'
import { call, pageOf, sending, type Envelope, type PageList } from '@/shell/http'
import { onlyLatest } from '@/shell/latest'
import { toast } from '@/shell/notice'
import { dataVersion } from '../document/send'

export type Query = Record<string, unknown>
export type Source<Row> = (query: Query) => Promise<Envelope<PageList<Row>>>

/** An operation that answers page by page. Its failures show where the rows would stand. */
export const pages =
  <Row>(path: string): Source<Row> =>
  (query) =>
    call(path, query, { quiet: true })

/** The query without the filters that are not chosen, where the server wants none of them. */
export const chosen = (query: Query) => Object.fromEntries(Object.entries(query).filter(([, value]) => value !== ''))

interface Settings<Row> {
  size?: number
  /** The server gives all rows at once and is asked for no page. */
  whole?: boolean
  /** All rows are fetched at once and a keyword is looked up among them, without asking the server. */
  match?: (row: Row, keyword: string) => boolean
  /** The screen changes its rows itself: what is saved meanwhile does not replace them. */
  own?: boolean
  /** What else a change brings with it: another tab may have choices of its own. */
  along?: (change: Query) => Query
}

export interface PagedList<Row> {
  /** The keys of the query besides the page. */
  query: Query
  /** What has been fetched; a screen that has changed a row puts in a new list. */
  rows: Row[]
  /** The whole of the last answer: sums may have come with the rows. */
  readonly answer: unknown
  /** The rows that the keyword leaves. */
  readonly shown: Row[]
  readonly loading: boolean
  readonly last: boolean
  /** Why the last request brought nothing. */
  readonly failure: string
  /** Asks anew from the first page, with these keys changed. */
  search(change?: Query): void
  /** The next page, unless one is on its way or there is none. */
  more(): void
  /**
   * The same query, as far as it has been read: the user keeps the place, also far down. Or only so many pages. The rows stay
   * until the new ones are there.
   */
  reload(pages?: number): Promise<void>
  /** Asks once more for what has failed. */
  retry(): void
}

/**
 * One query under a list: the newest one wins, and a page counts only once it is there. Whatever is saved or refused while the
 * list is shown, also in a panel above it, has it read its rows again.
 */
export function usePagedList<Row extends object>(
  source: Source<Row>,
  query: Query = {},
  { size = 15, whole, match, own, along = () => ({}) }: Settings<Row> = {},
): PagedList<Row> {
  const all = whole || !!match
  let page = 0
  let asked: [wanted: number, pages?: number] = [1]
  /** As new as what had been saved by then. */
  let version: number | undefined = dataVersion()
  const latest = onlyLatest()

  /** Several pages at once only from the first one on. */
  async function load(wanted: number, pages = 1) {
    asked = [wanted, pages]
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
      // Rows that could not be read anew are no ground for the next page.
      if (list.failure) list.retry()
      else void load(page + 1)
    },
    reload: (pages = Math.max(page, 1)) => load(1, pages),
    retry: () => void load(...asked),
  }) as PagedList<Row>

  onMounted(() => load(1))
  if (own) return list

  let away = false
  /** One request may follow another: the rows are read once, after the last answer. */
  const notice = () => setTimeout(() => {
    if (!away && !sending.value && version !== dataVersion()) void list.reload()
  })
  watch([dataVersion, sending], notice)
  onDeactivated(() => (away = true))
  onActivated(() => {
    away = false
    notice()
  })
  return list
}
