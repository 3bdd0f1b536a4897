import { computed, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { recordOf, type Envelope } from '@/shell/http'
import { onlyLatest } from '@/shell/latest'

interface Options {
  /** Until Home hands a month in. */
  month?: Date
  /** A card with tabs keeps the figures of each. */
  tab?: Ref<number>
}

/**
 * What a card shows of one month. It loads when Home hands a month in, when the user picks one or changes the tab, and
 * by `load`. The newest request wins; a failed one leaves the figures as they were.
 */
export function useBoard<T extends object>(
  ask: (month: Date, keys?: object) => Promise<Envelope<T>>,
  handed: () => Date | undefined,
  { month: start, tab = ref(0) }: Options = {},
) {
  const month = shallowRef(handed() ?? start)
  const boards = shallowReactive<(T | undefined)[]>([])
  // Before the first answer the figures are zeros that nobody should take for the company's.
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
  watch(handed, (date) => (month.value = date ?? month.value))
  if (handed()) void load()

  const board = computed(() => boards[tab.value])
  const state = computed(() => ({ loading: loading.value, failure: failure.value, blank: !board.value }))
  return { month, boards, board, state, load }
}
