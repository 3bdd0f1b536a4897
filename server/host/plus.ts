/*
 * Gives the app an object to call and the host two functions to drive it. The app registers
 * listeners and creates embedded pages through `plus`; the host fires the listeners with `push`
 * and removes the pages with `close`. Both sides share the list and the map of one `createRuntime`
 * call.
 */
import { el, sheet, webAddress } from './sheet.js'

type Listener = (message: { payload: string }) => void

/** Simulates the HTML5+ runtime, which is the object `plus` in the frame of the app. */
export function createRuntime(log: (name: string, detail: unknown) => void) {
  const listeners: { event: string; run: Listener }[] = []
  const pages = new Map<string, ReturnType<typeof createPage>>()

  // Only builds and registers the frame. It becomes visible when `show` adds it to the document.
  function createPage(url: string, id: string, styles: { top?: string } = {}) {
    const frame = el('iframe', { src: webAddress(url) ?? 'about:blank', title: id, className: 'embedded' })
    Object.assign(frame.style, { position: 'absolute', border: 0, width: '100%', background: '#fff', bottom: 0 })
    // The default needs its unit, because `calc` cannot add a bare 0 to a length. With a `top` of
    // 44px, the frame starts at 68px and is 68px shorter than its container.
    const top = styles.top ?? '0px'
    Object.assign(frame.style, { top: `calc(24px + ${top})`, height: `calc(100% - 24px - ${top})` })
    const page = {
      show: () => document.querySelector('#sheets')!.append(frame),
      close: () => {
        frame.remove()
        pages.delete(id)
      },
    }
    pages.set(id, page)
    log('webview.create', { url, id })
    return page
  }

  const openSettings = (what: unknown) => {
    log('通知设置', what)
    sheet([el('h2', {}, '系统通知设置'), el('p', {}, '手机会在这里打开本应用的通知设置。')])
  }

  return {
    push: (payload: string) => {
      for (const { event, run } of listeners) if (event === 'click') run({ payload })
    },
    close: () => {
      // Runs over a copy, since each `close` deletes its entry from the map.
      for (const page of [...pages.values()]) page.close()
    },
    plus: {
      os: { name: 'Android' },
      navigator: {
        setStatusBarBackground: (colour: string) => {
          document.querySelector<HTMLElement>('#status')!.style.background = colour
          log('setStatusBarBackground', colour)
        },
      },
      push: {
        getClientInfo: () => ({ clientid: 'demo-phone' }),
        addEventListener: (event: string, run: Listener) => listeners.push({ event, run }),
      },
      webview: {
        create: createPage,
        getWebviewById: (id: string) => pages.get(id) ?? null,
        // Accepts an id or the page itself. An unknown id does nothing.
        show: (page: string | ReturnType<typeof createPage>) =>
          (typeof page === 'string' ? pages.get(page) : page)?.show(),
        close: (page: string | ReturnType<typeof createPage>) =>
          (typeof page === 'string' ? pages.get(page) : page)?.close(),
      },
      runtime: { openURL: openSettings },
      android: {
        runtimeMainActivity: () => ({ getPackageName: () => 'demo.quorvel', startActivity: openSettings }),
        // Gives the same class for whatever name is asked. Its fields keep what was set, so the
        // log of `openSettings` can show it.
        importClass: () =>
          class Intent {
            action = ''
            extras: Record<string, string> = {}
            setAction(action: string) {
              this.action = action
            }
            putExtra(name: string, value: string) {
              this.extras[name] = value
            }
          },
      },
    },
  }
}
