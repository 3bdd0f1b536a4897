import { openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'

const ActionSheet = lazy(() => import('./ActionSheet.vue'))

export interface Action<Result = unknown> {
  label: string
  run: () => Result
  /** The one that most users will want. */
  primary?: boolean
}

/** Actions as a template writes them: those under a condition that does not hold are left out. */
export type Actions = readonly (Action | false | null | undefined)[]

export const offered = (actions: Actions = []) => actions.filter((action) => !!action)

/** What brings a document one step further. */
const STEPS = ['同意', '确认', '提交', '交付', '结算', '收款', '付款', '登记', '过账', '入库', '报工', '完工', '完成']

/** The one button of a card that stands out. */
export const nextStep = (actions: readonly Action[]) =>
  actions.filter(({ label }) => STEPS.includes(label)).pop()

/** As a card shows them: the step stands at the thumb, and 查看 farthest from it. */
export function inReach(actions: readonly Action[]) {
  const step = nextStep(actions)
  const place = (action: Action) => (action === step ? 2 : action.label === '查看' ? 0 : 1)
  return step ? [...actions].sort((one, other) => place(one) - place(other)) : actions
}

/** Offers some actions at the foot of the screen and answers with what the chosen one gives. */
export async function chooseAction<Result>(actions: readonly Action<Result>[]) {
  const chosen = (await openSheet(ActionSheet, { actions })) as Action<Result> | undefined
  return chosen?.run()
}
