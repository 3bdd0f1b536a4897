/*
 * Starts the HTTP server on the loopback address and, once it listens, prints where to reach it
 * together with the demo sign-ins. With `SITE` set, the same process also serves the built app
 * next to the API.
 */
import { resolve } from 'node:path'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { compress } from 'hono/compress'
import { app } from './app'
import { origin, port } from './core/settings'
import { demoSignIns } from './account/demoPeople'

/** Folder of the built app, if this server also serves the app. */
const { SITE: site } = process.env
if (site) app.use('/*', compress(), serveStatic({ root: resolve(site) }))

const signIns = demoSignIns.map(({ mobile, password, who }) => `  ${mobile}  ${password}  ${who}`).join('\n')
const addresses = site ? `  On a phone    ${origin}/host\n  In a window   ${origin}/\n` : `  Server       ${origin}/api\n`

serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () => console.log(`\n${addresses}\n${signIns}\n`)).on(
  'error',
  (error: NodeJS.ErrnoException) => {
    // Only an occupied port gets a hint and exit code 1; other errors are thrown.
    if (error.code !== 'EADDRINUSE') throw error
    console.error(`Port ${port} is in use. Name another one: PORT=4321 npm start`)
    process.exit(1)
  },
)
