import type { Plugin, Rolldown } from 'vite'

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
 * The page itself asks for Home where somebody is signed in, instead of after the start code. The login screen is part of that.
 * It also gives the router an empty record to find: it takes a missing one for a damaged one, and what the browser does for
 * such an error costs as much as all the rest of the start code.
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
        const home = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(HOME))
        if (!entry || !home) return html
        const start = filesOf(entry, bundle)
        const files = [...filesOf(home, bundle)].filter((file) => !start.has(file))
        const ask = `(function () {
  try {
    sessionStorage['vue-router:scroll'] = sessionStorage['vue-router:scroll'] || '{}';
    if (!localStorage.getItem('token')) return;
  } catch (e) { return }
  ${JSON.stringify(files)}.forEach(function (file) {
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
