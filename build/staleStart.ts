import type { Plugin } from 'vite'
import { inline } from './inline.ts'

/**
 * Handles a cached page of an earlier release, whose start script no longer exists. Reloads the page once to get the current one,
 * and shows an error if the script still cannot be loaded.
 */
function startAfresh() {
  addEventListener('error', ({ target }) => {
    if (!(target instanceof HTMLScriptElement) || target.type !== 'module') return
    try {
      if (sessionStorage.afresh !== target.src) {
        sessionStorage.afresh = target.src
        location.reload()
        return
      }
    } catch {
      // Without a storage, reloads cannot be counted and could repeat endlessly: show the error at once.
    }
    document.body.innerHTML = '<p style="padding:30vh 9vw;font-size:16px">应用的启动文件加载失败，请检查网络或联系管理员。'
      + '<a href="">重试</a>'
    // Following the link would only open the app's first screen.
    document.querySelector('a')!.onclick = (event) => {
      event.preventDefault()
      location.reload()
    }
  }, true)
}

export const staleStart = (): Plugin => ({
  name: 'stale-start',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler: (html) => html.replace('</title>', `</title>\n    ${inline(startAfresh)}`),
  },
})
