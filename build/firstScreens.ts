import type { Plugin, Rolldown } from 'vite'

const HOME = 'src/home/Home.vue'
/** Has the browser compile all of a file while it loads, instead of each function when it is first called. */
const COMPILE_WHOLE = '//# allFunctionsCalledOnLoad\n'

/**
 * Runs in the head of the page, so it can use nothing of this file. Where somebody is signed in and opens Home, it asks for the
 * files of Home and for what Home needs of the server: see `src/shell/ahead.ts`.
 */
function beforeStart(files: string[]) {
  try {
    // The router takes a missing record for a damaged one, and what the browser does for such an error costs as much as all the
    // rest of the start code.
    sessionStorage['vue-router:scroll'] ??= '{}'
    window.ahead = {}
    if (!localStorage.getItem('token') || !['', '#/', '#/home'].includes(location.hash)) return
    const requests = JSON.parse(localStorage.getItem('ahead') ?? '{}') as Record<string, RequestInit>
    localStorage.removeItem('ahead')
    for (const [address, request] of Object.entries(requests)) {
      const controller = new AbortController()
      const answer = fetch(`${address}?t=${Math.floor(Date.now() / 1000)}`, { ...request, signal: controller.signal })
        .then(async (response) => ({ status: response.status, text: await response.text() }))
      answer.catch(() => undefined)
      window.ahead[address] = { request: JSON.stringify(request), answer, controller }
    }
    for (const file of files) {
      const link = document.createElement('link')
      link.rel = file.endsWith('css') ? 'stylesheet' : link.relList.supports('modulepreload') ? 'modulepreload' : 'preload'
      if (link.rel === 'preload') link.as = 'script'
      link.crossOrigin = ''
      link.href = `./${file}`
      document.head.append(link)
    }
  } catch {
    // A browser without a storage opens the app all the same.
  }
}

/** A chunk with all that must be there before it can run. */
function filesOf(chunk: Rolldown.OutputChunk, bundle: Rolldown.OutputBundle, files = new Set<string>()) {
  if (files.has(chunk.fileName)) return files
  files.add(chunk.fileName)
  for (const file of (chunk as { viteMetadata?: { importedCss: Set<string> } }).viteMetadata?.importedCss ?? []) files.add(file)
  for (const name of chunk.imports) {
    const next = bundle[name]
    if (next?.type === 'chunk') filesOf(next, bundle, files)
  }
  return files
}

/** The files of the start, which bring the login screen, too, and those of Home. */
function firstFiles(bundle: Rolldown.OutputBundle) {
  const chunks = Object.values(bundle).filter((one) => one.type === 'chunk')
  const start = chunks.find(({ isEntry }) => isEntry)
  const home = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(HOME))
  return { start: start ? filesOf(start, bundle) : new Set<string>(), home: home ? filesOf(home, bundle) : new Set<string>() }
}

/** The screens that people open many times a day come as quickly as the browser can bring them. */
export function firstScreens(): Plugin {
  return {
    name: 'first-screens',
    apply: 'build',
    generateBundle: {
      // The comment counts only at the very beginning of a file.
      order: 'post',
      handler(_options, bundle) {
        const { start, home } = firstFiles(bundle)
        for (const file of new Set([...start, ...home])) {
          const chunk = bundle[file]
          if (chunk.type === 'chunk') chunk.code = COMPILE_WHOLE + chunk.code
        }
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const { start, home } = firstFiles(bundle)
        const files = [...home].filter((file) => !start.has(file))
        // Before the style sheets: a script behind them would wait for them.
        const script = `<script>(${beforeStart})(${JSON.stringify(files)})</script>`
        return html.replace(/<meta charset[^>]*>/, (charset) => `${charset}\n    ${script}`)
      },
    },
  }
}
