import type { Plugin } from 'vite'
import { inline } from './inline.ts'

/**
 * A page that was kept since before the last release starts with a script that is gone: loaded afresh it knows the new one.
 * Where that does not help, the user is told.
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
      // Without a storage nobody knows how often it was tried.
    }
    document.body.innerHTML = '<p style="padding:30vh 9vw;font-size:16px">应用的启动文件加载失败，请检查网络或联系管理员。'
      + '<a href="">重试</a>'
    // The link alone would lead to the app's first screen.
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
