/*
 * Assembles the server: importing the areas registers their operations and demo data, resetData
 * then prepares the data, and the routes are mounted on one Hono app. A call below /api goes
 * through bodyOf to answer, whose envelope becomes the JSON response.
 */
import { Hono, type Context } from 'hono'
import { cors } from 'hono/cors'
import './areas'
import { testing } from './core/faults'
import { files } from './core/files'
import { answer, type Body } from './core/operations'
import { testAids } from './core/settings'
import { resetData } from './account/companies'
import { host } from './host'
import { portraits } from './account/portraits'

async function bodyOf(c: Context): Promise<Body> {
  if (c.req.method === 'GET') return c.req.query()
  if (c.req.header('Content-Type')?.startsWith('multipart/')) return c.req.parseBody()
  const body: unknown = await c.req.json().catch(() => undefined)
  // Unreadable JSON, null and plain values become an empty object, so handlers can read fields of
  // the body without a check.
  return body && typeof body === 'object' ? body : {}
}

resetData()

export const app = new Hono()

// Allow all origins, since the app may also run from a local file. This is safe, since sessions do not use cookies.
app.use('*', cors())
app.route('/', testing)
app.route('/', files)
app.route('/', portraits)
app.route('/host', host)
if (testAids) {
  app.post('/test/begin', (c) => {
    resetData()
    return c.body(null, 204)
  })
}
app.on(['GET', 'POST'], '/api/*', async (c) => {
  const envelope = answer(c.req.method, c.req.path, await bodyOf(c), c.req.header('orgId'))
  return c.json(envelope, envelope.status === 401 ? 401 : 200)
})
