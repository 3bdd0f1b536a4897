// Simulates the external error reporter.
{
  class ErrorReporter {
    constructor(private options: { site: string }) {}

    installAll() {
      const report = (detail: unknown) => {
        const { origin, pathname, hash } = location
        // Cuts the query off the route: "#/order?id=5" is reported as "#/order".
        const page = `${origin}${pathname}${hash.split('?')[0]}`
        // The browser still sends a beacon while the page is closing, and no reply is awaited.
        navigator.sendBeacon('/host/reports', JSON.stringify({ ...this.options, kind: 'error', page, detail: String(detail) }))
      }
      addEventListener('error', ({ message }) => report(message))
      addEventListener('unhandledrejection', ({ reason }) => report(reason))
    }
  }
  Object.assign(window, { ErrorReporter })
}
