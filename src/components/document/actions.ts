import { openSheet } from '@/shell/covers'
import { late } from '@/shell/late'

const ActionSheet = late(() => import('./ActionSheet.vue'))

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
const STEPS = ['同意', '确认', '提交', '交付', '结算', '收款', '付款', '登记', '过账', '入库', '报工', '完成']

/** The one button of a card that stands out. */
export const nextStep = (actions: readonly Action[]) =>
  actions.filter(({ label }) => STEPS.includes(label)).pop()

/** Offers some actions at the foot of the screen and answers with what the chosen one gives. */
export async function chooseAction<Result>(actions: readonly Action<Result>[]) {
  const chosen = (await openSheet(ActionSheet, { actions })) as Action<Result> | undefined
  return chosen?.run()
}
