import { createApp } from 'vue'
import { ddDisableBounce } from './host/dd'
import { startRuntime, whenRuntimeReady } from './host/plus'
import { leads } from './http'
import { errorReportLoader, frontEndMonitor } from './monitor'
import { createAppRouter, replace } from './nav'
import { registerPanels, type Panels } from './panels'
import RootScreen from './RootScreen.vue'
import type { RouteTable, ScreenLoader } from './routeTable'
import { clearSession, restoreSession } from './session'
import './theme.css'

/** The keyboard covers half the screen: a field that was tapped moves into view once it is up. */
function showTappedField({ target }: MouseEvent) {
  const typed =
    target instanceof HTMLTextAreaElement ||
    (target instanceof HTMLInputElement && !['checkbox', 'radio'].includes(target.type))
  if (typed) setTimeout(() => target.scrollIntoView({ block: 'nearest' }), 200)
}

export function start(routes: RouteTable, screens: Record<string, ScreenLoader | undefined>, panels: Panels) {
  document.addEventListener('click', showTappedField)

  restoreSession()
  registerPanels(panels)
  const router = createAppRouter(routes, screens)
  leads.home = () => replace('Home')
  leads.login = () => {
    clearSession()
    replace('Login')
  }
  frontEndMonitor(router)
  createApp(RootScreen).use(router).mount('#app')

  ddDisableBounce()
  whenRuntimeReady(startRuntime)
  addEventListener('load', errorReportLoader)
}
