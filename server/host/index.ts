import { readFile } from 'node:fs/promises'
import { Hono } from 'hono'
import { entry } from '../account'
import { keepFile } from '../core/files'
import { serviceToReport } from '../delivery'
import { pages } from './pages'

const read = (file: string) => readFile(new URL(file, import.meta.url), 'utf8')

const scripts = new Map<string, Promise<string>>()

/** Compiles a browser script. Loads the TypeScript compiler only when needed, since it is large. */
async function compiled(name: string) {
  const [source, { default: ts }] = await Promise.all([read(`${name}.ts`), import('typescript')])
  const { ES2021: target, ES2022: module } = { ...ts.ScriptTarget, ...ts.ModuleKind }
  return ts.transpileModule(source, { compilerOptions: { target, module } }).outputText
}

/** Simulates the two host environments of the app, and serves the pages and pictures named in the build settings. */
export const host = new Hono()

host.get('/', async (c) => c.html((await read('page.html')).replace('{service}', String(serviceToReport() ?? ''))))
host.get('/page.css', async (c) => c.body(await read('page.css'), 200, { 'Content-Type': 'text/css' }))

host.get('/:script{(dd|page|plus|sheet|errors)\\.js}', async (c) => {
  const name = c.req.param('script').replace('.js', '')
  if (!scripts.has(name)) scripts.set(name, compiled(name))
  return c.body(await scripts.get(name)!, 200, { 'Content-Type': 'text/javascript; charset=utf-8' })
})

host.get('/:picture{(people|file|share|contact)\\.svg}', async (c) =>
  c.body(await read(`pictures/${c.req.param('picture')}`), 200, { 'Content-Type': 'image/svg+xml' }),
)

host.get('/pages/:name', (c) => {
  const page = pages[c.req.param('name')]
  return page ? c.html(page) : c.notFound()
})

/** Target of shared links. The app opens the document named in the query. */
host.get('/open/', (c) => c.redirect(`/${new URL(c.req.url).search}`))

host.get('/entry', (c) => c.text(entry.full ? 'full' : 'guest'))
host.put('/entry/:kind', (c) => {
  entry.full = c.req.param('kind') === 'full'
  return c.body(null, 204)
})

host.post('/upload', async (c) => {
  const { file } = await c.req.parseBody({ all: true })
  const pictures = [file ?? []].flat().filter((part) => part instanceof File)
  if (!pictures.length) return c.text('请选择图片', 400)
  const addresses = await Promise.all(pictures.map(async (one) => keepFile(new Uint8Array(await one.arrayBuffer()), one.name)))
  // The app replaces `http:` by `https:`, which this server does not support. `HTTP:` is equivalent, but not replaced.
  return c.json(addresses.map((address) => address.replace('http:', 'HTTP:')))
})

/** Receives the reports of the app to its monitoring services. */
host.post('/reports', async (c) => {
  const report = await c.req.json<{ kind?: string; page?: string; detail?: string }>().catch(() => undefined)
  if (report?.kind === 'error') console.warn(`The app reports an error at ${report.page}: ${report.detail}`)
  return c.body(null, 204)
})
