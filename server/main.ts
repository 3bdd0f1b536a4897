import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { app } from './app'
import { origin, port } from './core/settings'

const site = fileURLToPath(new URL('../dist', import.meta.url))
if (existsSync(site)) app.use('/*', serveStatic({ root: site }))

serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () => console.log(`Business server: ${origin}`))
