import { defineAsyncComponent } from 'vue'
import { openSheet } from '@/shell/covers'

const ActionSheet = defineAsyncComponent(() => import('./ActionSheet.vue'))

export interface Action {
  label: string
  run: () => unknown
  /** The one that most users will want. */
  primary?: boolean
}

/** Offers some actions at the foot of the screen and runs the chosen one. */
export async function chooseAction(actions: readonly Action[]) {
  const chosen = await openSheet<Action>(ActionSheet, { actions })
  await chosen?.run()
}
