import dayjs from 'dayjs'
import { askLastPeriod, type Period } from '@/components/document/period'
import { dayRange } from '@/components/list/datePresets'
import { usePagedList, type PagedList, type Query, type Source } from '@/components/list/pagedList'
import type { Tab } from '@/components/list/TabStrip.vue'
import type { Envelope } from '@/shell/http'
import type { PickerItem } from '@/shell/widgets/WheelPicker.vue'

/** The current query of a report: its date range, and the tab and all other choices under their own keys. */
export type Chosen = Query & { from: string; to: string; keyword: string }

/** A picker above the rows of a report, such as the grouping, or amounts with or without tax. `key` is its key in the query. */
export interface Choice {
  key: string
  items: readonly PickerItem[]
}

/** Failure shown in place of the rows if there is no accounting period, until the user chooses something. */
export const noPeriod = { status: 500, message: '没有打开的会计期间，请选择日期', data: null }

/**
 * The list of a report whose rows are ranked by the server. `ask` sends the request for a query, `first` is the initial query,
 * and `along` returns further changes that a change of the query requires. While `from` and `to` are empty, the range defaults to
 * the last accounting period.
 */
export function useRanking<Row extends object>(
  ask: (chosen: Chosen) => Promise<Envelope>,
  first: Query = {},
  { along }: { along?: (change: Query) => Query } = {},
): PagedList<Row> {
  let lastPeriod: Period | undefined

  async function source(query: Query) {
    if (query.from && query.to) return ask(query as Chosen)
    if (!lastPeriod) {
      const answer = await askLastPeriod()
      if (answer.status !== 200) return answer
      lastPeriod = answer.data
    }
    const [from, to] = lastPeriod ? [lastPeriod.from, lastPeriod.to] : dayRange(dayjs().format(), dayjs().format())
    const range = { from: query.from || from, to: query.to || to }
    // Keep the range if the user has changed it while the period was loading.
    if (list.query.from === query.from && list.query.to === query.to) list.query = { ...list.query, ...range }
    return lastPeriod ? ask({ ...query, ...range } as Chosen) : noPeriod
  }

  const list = usePagedList<Row>(source as Source<Row>, { from: '', to: '', ...first }, { whole: true, along })
  return list
}

/** Value of the tab that a link or menu entry requests, or of the first tab if there is no such tab. */
export const tabFrom = (tabs: readonly Tab[], wanted: unknown) =>
  (tabs.find(({ value }) => String(value) === String(wanted)) ?? tabs[0])?.value
