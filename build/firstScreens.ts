import type { Plugin, Rolldown } from 'vite'
import { inline } from './inline.ts'

/** Vite records the styles of a chunk in its metadata. */
type Chunk = Rolldown.OutputChunk & { viteMetadata?: { importedCss: Set<string> } }

const HOME = 'src/home/Home.vue'
/** Loaded for the charts of Home. */
const CHARTS = 'src/components/chart/library.ts'
/** Makes the browser compile the whole file while it loads, instead of each function on its first call. */
const COMPILE_WHOLE = '//# allFunctionsCalledOnLoad\n'

/**
 * Runs in the page's head, so it cannot use anything else from this file. If a signed-in user opens Home, it prefetches Home's
 * files and first requests: see `src/shell/ahead.ts`.
 */
function beforeStart() {
  try {
    // Without this record, the router parses an invalid text. Handling that error takes as long as all other start-up code.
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
      // Styles are only prefetched, not added: their order matters, and the app adds the general ones first.
      const style = file.endsWith('css')
      link.rel = !style && link.relList.supports('modulepreload') ? 'modulepreload' : 'preload'
      if (link.rel === 'preload') link.as = style ? 'style' : 'script'
      link.crossOrigin = ''
      link.href = `./${file}`
      document.head.append(link)
    }
  } catch {
    // Without a storage, the app starts without prefetching.
  }
}

/** The files that a chunk needs to run, including its own. */
function filesOf({ fileName, imports, viteMetadata }: Chunk, bundle: Rolldown.OutputBundle, files = new Set<string>()) {
  if (files.has(fileName)) return files
  for (const file of [fileName, ...(viteMetadata?.importedCss ?? [])]) files.add(file)
  for (const name of imports) filesOf(bundle[name] as Chunk, bundle, files)
  return files
}

/** `home` lists the files that Home needs in addition to start-up, `all` the files of start-up, Home and its charts. */
function firstFiles(bundle: Rolldown.OutputBundle) {
  const chunks = Object.values(bundle).filter((one) => one.type === 'chunk')
  const filesWhere = (wanted: (chunk: Chunk) => unknown) => [...filesOf(chunks.find(wanted)!, bundle)]
  const start = filesWhere(({ isEntry }) => isEntry)
  const home = filesWhere(({ facadeModuleId }) => facadeModuleId?.endsWith(HOME))
  const charts = filesWhere(({ facadeModuleId }) => facadeModuleId?.endsWith(CHARTS))
  return { home: home.filter((file) => !start.includes(file)), all: new Set([...start, ...home, ...charts]) }
}

/** Speeds up start-up and Home, which users open many times a day. */
export function firstScreens(): Plugin {
  return {
    name: 'first-screens',
    apply: 'build',
    generateBundle: {
      // Browsers ignore the comment unless it is at the very beginning of the file.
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
        // Before the style sheets, since a script after them would wait for them.
        const files = `<script type="application/json" id="home-files">${JSON.stringify(firstFiles(bundle!).home)}</script>`
        return html.replace(/<meta charset[^>]*>/, (charset) => `${charset}\n    ${files}\n    ${inline(beforeStart)}`)
      },
    },
  }
}
