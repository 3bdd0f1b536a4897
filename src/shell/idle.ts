/** Settles once the browser has drawn what there is and nothing else is to be done: taps come first. Not every phone can tell. */
export const whenIdle = (patience = 500) =>
  new Promise<void>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: patience })
    else requestAnimationFrame(() => setTimeout(resolve))
  })
