import type { Plugin, Rolldown } from 'vite'
import { inline } from './inline.ts'

/** Vite notes the styles of a chunk. */
type Chunk = Rolldown.OutputChunk & { viteMetadata?: { importedCss: Set<string> } }

const HOME = 'src/home/Home.vue'
/** Draws the charts of Home. */
const CHARTS = 'src/components/chart/library.ts'
/** Has the browser compile all of a file while it loads, instead of each function when it is first called. */
const COMPILE_WHOLE = '//# allFunctionsCalledOnLoad\n'

/**
 * Runs in the head of the page, so it can use nothing of this file. Where somebody is signed in and opens Home, it asks for the
 * files of Home and for what Home needs of the server: see `src/shell/ahead.ts`.
 */
function beforeStart() {
  try {
    // The router takes a missing record for a damaged one, and what the browser does for such an error costs as much as all the
    // rest of the start code.
    sessionStorage['vue-router:scroll'] ??= '{}'
    window.ahead = {}
    const token = localStorage.getItem('token')
    if (!token || !['', '#/', '#/home'].includes(location.hash)) return
    const requests = JSON.parse(localStorage.getItem('ahead') ?? '{}') as Record<string, RequestInit>
    localStorage.removeItem('ahead')
    for (const [address, asked] of Object.entries(requests)) {
      const request = { ...asked, body: JSON.stringify({ ...JSON.parse(asked.body as string), token }) }
      const controller = new AbortController()
      const answer = fetch(`${address}?t=${Math.floor(Date.now() / 1000)}`, { ...request, signal: controller.signal })
        .then(async (response) => ({ status: response.status, text: await response.text() }))
      answer.catch(() => undefined)
      window.ahead[address] = { request: JSON.stringify(request), answer, controller }
    }
    for (const file of JSON.parse(document.getElementById('home-files')!.textContent) as string[]) {
      const link = document.createElement('link')
      // Styles are only fetched here: they count in the order in which the app adds them, and the general ones come first.
      const style = file.endsWith('css')
      link.rel = !style && link.relList.supports('modulepreload') ? 'modulepreload' : 'preload'
      if (link.rel === 'preload') link.as = style ? 'style' : 'script'
      link.crossOrigin = ''
      link.href = `./${file}`
      document.head.append(link)
    }
  } catch {
    // A browser without a storage opens the app all the same.
  }
}

/** The files that must be there before a chunk can run, its own among them. */
function filesOf({ fileName, imports, viteMetadata }: Chunk, bundle: Rolldown.OutputBundle, files = new Set<string>()) {
  if (files.has(fileName)) return files
  for (const file of [fileName, ...(viteMetadata?.importedCss ?? [])]) files.add(file)
  for (const name of imports) filesOf(bundle[name] as Chunk, bundle, files)
  return files
}

/** The files of the start, which bring the login screen, too; those of Home; and those that draw its charts. */
function firstFiles(bundle: Rolldown.OutputBundle) {
  const chunks = Object.values(bundle).filter((one) => one.type === 'chunk')
  const filesWhere = (wanted: (chunk: Chunk) => unknown) => [...filesOf(chunks.find(wanted)!, bundle)]
  const start = filesWhere(({ isEntry }) => isEntry)
  const home = filesWhere(({ facadeModuleId }) => facadeModuleId?.endsWith(HOME))
  const charts = filesWhere(({ facadeModuleId }) => facadeModuleId?.endsWith(CHARTS))
  return { home: home.filter((file) => !start.includes(file)), all: new Set([...start, ...home, ...charts]) }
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
        for (const file of firstFiles(bundle).all) {
          const chunk = bundle[file]
          if (chunk.type === 'chunk') chunk.code = COMPILE_WHOLE + chunk.code
        }
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        // Before the style sheets: a script behind them would wait for them.
        const files = `<script type="application/json" id="home-files">${JSON.stringify(firstFiles(bundle!).home)}</script>`
        return html.replace(/<meta charset[^>]*>/, (charset) => `${charset}\n    ${files}\n    ${inline(beforeStart)}`)
      },
    },
  }
}
