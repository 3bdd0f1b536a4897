/** Resolves once the browser is idle, so that taps are handled first. Some phones lack `requestIdleCallback`. */
export const whenIdle = (timeout = 500) =>
  new Promise<void>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout })
    else requestAnimationFrame(() => setTimeout(resolve))
  })
