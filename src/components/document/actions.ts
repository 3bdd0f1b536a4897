import { openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'

const ActionSheet = lazy(() => import('./ActionSheet.vue'))

export interface Action<Result = unknown> {
  label: string
  run: () => Result
  /** Highlights the button. */
  primary?: boolean
}

/** Actions with conditions, as in `[isDraft && remove]`: falsy entries are skipped. */
export type Actions = readonly (Action | false | null | undefined)[]

export const offered = (actions: Actions = []) => actions.filter((action) => !!action)

/** Labels of the actions that move a document on to its next status. */
const STEPS = ['同意', '确认', '提交', '交付', '结算', '收款', '付款', '登记', '过账', '入库', '报工', '完工', '完成']

/** The action that a card highlights. */
export const nextStep = (actions: readonly Action[]) =>
  actions.filter(({ label }) => STEPS.includes(label)).pop()

/** The order on a card: the next step is last, closest to the thumb, and 查看 first. */
export function inReach(actions: readonly Action[]) {
  const step = nextStep(actions)
  const rank = (action: Action) => (action === step ? 2 : action.label === '查看' ? 0 : 1)
  return step ? [...actions].sort((one, other) => rank(one) - rank(other)) : actions
}

/** Shows the actions in a sheet, runs the chosen one and returns its result. */
export async function chooseAction<Result>(actions: readonly Action<Result>[]) {
  const chosen = (await openSheet(ActionSheet, { actions })) as Action<Result> | undefined
  return chosen?.run()
}
