import { defineAsyncComponent } from 'vue'
import { openSheet } from '@/shell/covers'

const ActionSheet = defineAsyncComponent(() => import('./ActionSheet.vue'))

export interface Action<Result = unknown> {
  label: string
  run: () => Result
  /** The one that most users will want. */
  primary?: boolean
}

/** Offers some actions at the foot of the screen and answers with what the chosen one gives. */
export async function chooseAction<Result>(actions: readonly Action<Result>[]) {
  const chosen = await openSheet<Action<Result>>(ActionSheet, { actions })
  return chosen?.run()
}
