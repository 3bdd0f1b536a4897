import { createApp } from 'vue'
import type { Router } from 'vue-router'
import { saveLinkOfPage } from './arrival'
import { ddDisableBounce } from './host/dd'
import { startRuntime, whenRuntimeReady } from './host/plus'
import { exits } from './http'
import { preload } from './lazy'
import { errorReportLoader, frontEndMonitor } from './monitor'
import { createAppRouter, replace } from './nav'
import { registerPanels } from './panels'
import RootScreen from './RootScreen.vue'
import type { PanelTable, RouteTable } from './routeTable'
import { clearSession, restoreSession } from './session'
import { currentVisit } from './visits'
import './theme.css'

const TEXT_FIELDS = 'textarea, input:not([type=checkbox]):not([type=radio])'

/** Scrolls the focused text field into view, since the on-screen keyboard covers half the screen. */
function showFocusedField() {
  setTimeout(() => {
    const field = document.activeElement
    if (field?.matches(TEXT_FIELDS)) field.scrollIntoView({ block: 'nearest' })
  }, 200)
}

const BY_ROLE = ['button', 'checkbox', 'radio', 'switch', 'tab', 'option']
  .map((role) => `[role=${role}]:not(button):not(input)`).join()

/**
 * Makes Enter and Space work on the library's cells, checkboxes and tabs, which can be focused but ignore keys. The arrow keys
 * move between tabs.
 */
function clickByKey(event: KeyboardEvent) {
  const { key } = event
  const target = event.target as HTMLElement
  if (!target.matches(BY_ROLE)) return
  const neighbour = { ArrowLeft: target.previousElementSibling, ArrowRight: target.nextElementSibling }[key]
  const goal = ['Enter', ' '].includes(key) ? target : neighbour?.matches('[role=tab]') ? (neighbour as HTMLElement) : undefined
  if (!goal) return
  event.preventDefault()
  goal.focus()
  goal.click()
}

/** Milliseconds to wait for the code of the first screen. After that, the title bar and the tab bar are rendered without it. */
const MAX_WAIT = 300

async function firstScreenLoaded(router: Router) {
  await router.isReady().catch(() => undefined)
  const { route } = currentVisit.value ?? {}
  if (route) await Promise.race([preload(route.screen).catch(() => undefined), new Promise((go) => setTimeout(go, MAX_WAIT))])
}

export function start(routes: RouteTable, panels: PanelTable) {
  document.addEventListener('click', showFocusedField, true)
  // Slow keyboards open only after the timeout in `showFocusedField`.
  addEventListener('resize', showFocusedField)
  document.addEventListener('keydown', clickByKey)

  restoreSession()
  saveLinkOfPage()
  registerPanels(panels)
  const router = createAppRouter(routes)
  exits.home = () => replace('Home')
  exits.login = () => {
    // Unlike `signOut`, removes the keys of the device, too.
    clearSession()
    replace('Login')
  }
  frontEndMonitor(router)
  const app = createApp(RootScreen).use(router)
  void firstScreenLoaded(router).then(() => app.mount('#app'))

  ddDisableBounce()
  whenRuntimeReady(startRuntime)
  addEventListener('load', errorReportLoader)
}
