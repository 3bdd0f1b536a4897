import { computed, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { recordOf, type Envelope } from '@/shell/http'
import { onlyLatest } from '@/shell/latest'

interface Options {
  /** Initial month, used until Home passes one. */
  month?: Date
  /** Current tab of a card with tabs. The figures of each tab are kept. */
  tab?: Ref<number>
}

/**
 * Loads the figures of a card for one month: when Home passes a month, when the user changes the month or the tab, and on
 * `load`. Late answers of older requests are ignored, and a failed request keeps the previous figures.
 */
export function useBoard<T extends object>(
  ask: (month: Date, keys?: object) => Promise<Envelope<T>>,
  homeMonth: () => Date | undefined,
  { month: start, tab = ref(0) }: Options = {},
) {
  const month = shallowRef(homeMonth() ?? start)
  const boards = shallowReactive<(T | undefined)[]>([])
  // True from the start: until the first response the figures are zeros, which must not look like real ones.
  const loading = ref(true)
  const failure = ref('')
  const latest = onlyLatest()

  async function load(keys?: object) {
    if (!month.value) return
    loading.value = true
    failure.value = ''
    const answer = await latest(ask(month.value, keys))
    if (!answer) return
    loading.value = false
    const data = answer.status === 200 ? recordOf<T>(answer.data) : undefined
    if (data) boards[tab.value] = data
    else failure.value = (answer.status !== 200 && answer.message) || '加载失败'
  }

  watch([month, tab], () => load())
  watch(homeMonth, (date) => (month.value = date ?? month.value))
  if (homeMonth()) void load()

  const board = computed(() => boards[tab.value])
  const state = computed(() => ({ loading: loading.value, failure: failure.value, blank: !board.value }))
  return { month, boards, board, state, load }
}
