import { createApp } from 'vue'
import type { Router } from 'vue-router'
import { arriveByLink } from './arrival'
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

const TYPED = 'textarea, input:not([type=checkbox]):not([type=radio])'

/** The keyboard covers half the screen: the field that it types into moves into view once it is up. */
function showTypedField() {
  setTimeout(() => {
    const field = document.activeElement
    if (field?.matches(TYPED)) field.scrollIntoView({ block: 'nearest' })
  }, 200)
}

const BY_ROLE = ['button', 'checkbox', 'radio', 'switch', 'tab', 'option']
  .map((role) => `[role=${role}]:not(button):not(input)`).join()

/** The library's cells, ticks and tabs are reached by keyboard, but take no keys. The arrows lead from tab to tab. */
function pressByKey(event: KeyboardEvent) {
  const { key } = event
  const target = event.target as HTMLElement
  if (!target.matches(BY_ROLE)) return
  const beside = { ArrowLeft: target.previousElementSibling, ArrowRight: target.nextElementSibling }[key]
  const goal = ['Enter', ' '].includes(key) ? target : beside?.matches('[role=tab]') ? (beside as HTMLElement) : undefined
  if (!goal) return
  event.preventDefault()
  goal.focus()
  goal.click()
}

/** So long the page stays empty while the code of its first screen comes; then the bars show around an empty place. */
const A_MOMENT = 300

async function firstScreen(router: Router) {
  await router.isReady().catch(() => undefined)
  const { route } = currentVisit.value ?? {}
  if (route) await Promise.race([preload(route.screen).catch(() => undefined), new Promise((go) => setTimeout(go, A_MOMENT))])
}

export function start(routes: RouteTable, panels: PanelTable) {
  document.addEventListener('click', showTypedField, true)
  // Slow keyboards come up later than that.
  addEventListener('resize', showTypedField)
  document.addEventListener('keydown', pressByKey)

  restoreSession()
  arriveByLink()
  registerPanels(panels)
  const router = createAppRouter(routes)
  exits.home = () => replace('Home')
  exits.login = () => {
    clearSession()
    replace('Login')
  }
  frontEndMonitor(router)
  const app = createApp(RootScreen).use(router)
  void firstScreen(router).then(() => app.mount('#app'))

  ddDisableBounce()
  whenRuntimeReady(startRuntime)
  addEventListener('load', errorReportLoader)
}
