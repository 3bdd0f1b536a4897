import dayjs from 'dayjs'
import { askLastPeriod, type Period } from '@/components/document/period'
import { dayRange } from '@/components/list/datePresets'
import { usePagedList, type PagedList, type Query, type Source } from '@/components/list/pagedList'
import type { Tab } from '@/components/list/TabStrip.vue'
import type { Envelope } from '@/shell/http'
import type { PickerItem } from '@/shell/widgets/WheelPicker.vue'

/** What a report shows at the moment: its span, and the tab and all other choices under their own keys. */
export type Chosen = Query & { from: string; to: string; keyword: string }

/** What can be chosen at the head of a report: by what the rows are grouped, with or without tax … */
export interface Choice {
  key: string
  items: readonly PickerItem[]
}

/** In place of figures, until the user chooses something. */
export const noPeriod = { status: 500, message: '没有打开的会计期间，请选择日期', data: null }

/**
 * The rows of a report, ranked by the server. `ask` turns what is chosen into the request; `first` is what the report opens
 * with. Unless that has a span, it begins with the last accounting period; a change that empties `from` and `to` goes back to it.
 */
export function useRanking<Row extends object>(
  ask: (chosen: Chosen) => Promise<Envelope>,
  first: Query = {},
  { along }: { along?: (change: Query) => Query } = {},
): PagedList<Row> {
  let last: Period | undefined

  async function source(query: Query) {
    if (query.from && query.to) return ask(query as Chosen)
    if (!last) {
      const answer = await askLastPeriod()
      if (answer.status !== 200) return answer
      last = answer.data
    }
    const [from, to] = last ? [last.from, last.to] : dayRange(dayjs().format(), dayjs().format())
    const span = { from: query.from || from, to: query.to || to }
    // The user may have chosen another one meanwhile.
    if (list.query.from === query.from && list.query.to === query.to) list.query = { ...list.query, ...span }
    return last ? ask({ ...query, ...span } as Chosen) : noPeriod
  }

  const list = usePagedList<Row>(source as Source<Row>, { from: '', to: '', ...first }, { whole: true, along })
  return list
}

/** The tab that a link or a menu asks for, else the first one. */
export const tabFrom = (tabs: readonly Tab[], wanted: unknown) =>
  (tabs.find(({ value }) => String(value) === String(wanted)) ?? tabs[0])?.value
