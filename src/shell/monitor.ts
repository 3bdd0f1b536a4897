import type { Router } from 'vue-router'
import { whenIdle } from './idle'
import { settings } from './settings'

/** Addresses are reported without their query: it may name companies and messages. */
const here = () => `${location.origin}${location.pathname}${location.hash.split('?')[0]}`

/** Page views and uncaught errors go to the monitoring service, when the build names one. */
export function frontEndMonitor(router: Router) {
  const { monitorSite, monitorBeacon } = settings
  if (!monitorSite || !monitorBeacon) return
  const report = (kind: string, detail = '') => {
    navigator.sendBeacon?.(monitorBeacon, JSON.stringify({ site: monitorSite, kind, page: here(), detail }))
  }
  router.afterEach(() => void whenIdle().then(() => report('view')))
  addEventListener('error', ({ message }) => report('error', message))
  addEventListener('unhandledrejection', ({ reason }) => report('error', String((reason as Error)?.message ?? reason)))
}

type ErrorReporter = new (options: { site: string }) => { installAll: () => void }

let reporting = false

/** The outside error reporter loads after the page, and only when the build names its script. */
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
