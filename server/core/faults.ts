import { Hono } from 'hono'
import { testAids } from './settings'
import { registerState } from './store'

interface Fault {
  /** Path prefix: `/api/sys/getBillAll`, or `/` for all requests. */
  path: string
  mode: keyof typeof answers | 'slow'
  /** Number of affected responses; all if omitted. */
  times?: number
  /** Additional response time in milliseconds, for mode `slow`. */
  delay?: number
}

const answers = {
  refused: () => Response.json({ status: 500, message: '测试：请求被拒绝', data: null }),
  error: () => new Response('Internal Server Error', { status: 500 }),
  empty: () => new Response(''),
  null: () => Response.json(null),
  nodata: () => Response.json({ status: 200, message: '', data: null }),
  list: () => Response.json({ status: 200, message: '', data: [] }),
  html: () => new Response('<!doctype html><title>502</title><h1>Bad Gateway</h1>', {
    headers: { 'Content-Type': 'text/html' },
  }),
}

const faults = registerState<Fault[]>([])

/** Simulates server faults for tests: `POST /test/fault {path, mode, times}` adds one, `DELETE /test/fault` removes all. */
export const testing = new Hono()

if (testAids) {
  testing.post('/test/fault', async (c) => {
    faults.push(await c.req.json<Fault>())
    return c.body(null, 204)
  })
  testing.delete('/test/fault', (c) => {
    faults.length = 0
    return c.body(null, 204)
  })
  testing.use('/api/*', async (c, next) => {
    const fault = faults.find(({ path, times = 1 }) => times > 0 && c.req.path.startsWith(path))
    if (!fault || c.req.method === 'OPTIONS') return next()
    if (fault.times) fault.times--
    if (fault.mode !== 'slow') return answers[fault.mode]()
    await new Promise((resolve) => setTimeout(resolve, fault.delay ?? 3000))
    return next()
  })
}
