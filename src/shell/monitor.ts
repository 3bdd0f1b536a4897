import type { Router } from 'vue-router'
import { whenIdle } from './idle'
import { settings } from './settings'

/** Omits the query, which can contain companies and messages. */
const pageAddress = () => `${location.origin}${location.pathname}${location.hash.split('?')[0]}`

/** Reports page views and uncaught errors to the monitoring service, if the build sets one. */
export function frontEndMonitor(router: Router) {
  const { monitorSite, monitorBeacon } = settings
  if (!monitorSite || !monitorBeacon) return
  const report = (kind: string, detail = '') => {
    navigator.sendBeacon?.(monitorBeacon, JSON.stringify({ site: monitorSite, kind, page: pageAddress(), detail }))
  }
  router.afterEach(() => void whenIdle().then(() => report('view')))
  addEventListener('error', ({ message }) => report('error', message))
  addEventListener('unhandledrejection', ({ reason }) => report('error', String((reason as Error)?.message ?? reason)))
}

type ErrorReporter = new (options: { site: string }) => { installAll: () => void }

let reporting = false

/** Loads the external error reporter, if the build sets its script. */
export function errorReportLoader() {
  const { errorScript, errorSite, errorSiteOther, webDomain } = settings
  const site = webDomain && location.hostname.endsWith(webDomain) ? errorSite : errorSiteOther
  if (!errorScript || !site) return
  const meta = document.createElement('meta')
  meta.name = 'wpk-bid'
  meta.content = site
  const script = document.createElement('script')
  script.src = errorScript
  script.async = true
  script.onload = () => {
    const { ErrorReporter: Reporter } = window as { ErrorReporter?: ErrorReporter }
    if (reporting || !Reporter) return
    reporting = true
    new Reporter({ site }).installAll()
  }
  document.head.append(meta, script)
}
