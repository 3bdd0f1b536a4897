import { ref, shallowReactive, toRef } from 'vue'
import { defineSlice } from './store'

export const pageChrome = defineSlice(() => ({ navBarShow: false }), { NavBarShow: 'navBarShow' })

/** Whether the route shows the bottom tab bar. */
export const navBarShow = toRef(pageChrome.state, 'navBarShow')

/** How to close each open sheet at the foot of the screen, the newest last. Meanwhile the tab bar is away. */
export const openSheets = shallowReactive<(() => void)[]>([])

/** Enters an open sheet there. Call what comes back once it has closed. */
export function sheetOpened(close: () => void) {
  openSheets.push(close)
  return () => void openSheets.splice(openSheets.indexOf(close), 1)
}

/** Buttons whose work is under way. */
export const workingButtons = ref(0)

/** Files on their way into the forms that are open. */
export const comingFiles = ref(0)

const LAST_STEP = 4
const LAST_LIST_STEP = 5

/** The guides for new users: one on Home, one on the lists. Each runs once per device. */
export const guide = defineSlice(
  () => ({
    newerStep: localStorage.getItem('newerStep') === null ? 2 : LAST_STEP,
    newerStepLength: LAST_STEP,
    newerStepList: localStorage.getItem('newerListStep') === null ? 1 : LAST_LIST_STEP,
    newerStepListLength: LAST_LIST_STEP,
    newerStepListShow: false,
    showNewerModal: false,
  }),
  {
    NewerUpdateStep: 'newerStep',
    NewerListUpdateStep: 'newerStepList',
    NewerStepListUpdateShow: 'newerStepListShow',
    ShowNewerModal: 'showNewerModal',
  },
)
