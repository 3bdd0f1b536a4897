import type { Plugin, Rolldown } from 'vite'

const LOGIN = 'src/account/Login.vue'
const HOME = 'src/home/Home.vue'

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

/**
 * The page itself asks for the screen that comes first, together with the code that opens it, instead of after it: Home for
 * whoever is signed in, the login screen for everybody else.
 */
export function firstScreens(): Plugin {
  return {
    name: 'first-screens',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const chunks = Object.values(bundle).filter((one) => one.type === 'chunk')
        const entry = chunks.find(({ isEntry }) => isEntry)
        if (!entry) return html
        const start = filesOf(entry, bundle)
        const [login, home] = [LOGIN, HOME].map((screen) => {
          const chunk = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(screen))
          return chunk ? [...filesOf(chunk, bundle)].filter((file) => !start.has(file)) : []
        })
        const ask = `(function () {
  var files = ${JSON.stringify(login)};
  try { if (localStorage.getItem('token')) files = ${JSON.stringify(home)} } catch (e) {}
  files.forEach(function (file) {
    var link = document.createElement('link');
    var style = /css$/.test(file);
    link.rel = !style && link.relList.supports('modulepreload') ? 'modulepreload' : 'preload';
    if (link.rel === 'preload') link.as = style ? 'style' : 'script';
    link.crossOrigin = '';
    link.href = './' + file;
    document.head.appendChild(link);
  });
})()`
        // Before the style sheets: a script behind them would wait for them.
        return html.replace(/<meta charset[^>]*>/, (charset) => `${charset}\n    <script>${ask.replace(/\n */g, ' ')}</script>`)
      },
    },
  }
}
