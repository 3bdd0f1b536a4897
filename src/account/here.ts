import { inject } from 'vue'
import { currentVisit, visitKey } from '@/shell/visits'

/** Whether the user is still on the screen that calls it: after a slow answer, going back may be the wrong way. */
export function useHere() {
  const visit = inject(visitKey)
  return () => currentVisit.value === visit
}
