// The app with live reload, and beside it the stand-in server that answers its requests.
import { spawn } from 'node:child_process'
import { createInterface } from 'node:readline'
import { setTimeout } from 'node:timers/promises'
import { installPackages } from './tools.mjs'

installPackages()

// Anything else would build the app as users get it, which no change reaches.
process.env.NODE_ENV = 'development'
const { createServer } = await import('vite')

const port = Number(process.env.PORT || 5173)
const standIn = `http://127.0.0.1:${port + 1}`

const startServer = () => spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
  env: { ...process.env, PORT: String(port + 1) },
  stdio: ['ignore', 'inherit', 'inherit'],
})
let server = startServer()
process.on('exit', () => server.kill())
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit())

const vite = await createServer({
  mode: 'demo',
  // Two of these may run side by side, and each keeps its own prepared libraries.
  cacheDir: `node_modules/.vite/${port}`,
  // Templates name its widgets where no scan finds them: preparing each one late would reload the page.
  optimizeDeps: { exclude: ['vant'] },
  server: {
    host: '127.0.0.1',
    port,
    strictPort: true,
    // Whatever is neither a source file nor one of Vite's own addresses belongs to the stand-in server.
    proxy: { '^/(?!$|\\?|@|src/|node_modules/|index\\.html)': standIn },
  },
})
await vite.listen()

// Only a terminal is read: Vite takes the end of any other input for the end of its work.
if (process.stdin.isTTY) {
  createInterface({ input: process.stdin }).on('line', () => {
    // However often Enter is pressed, one server follows.
    server.removeAllListeners('exit').once('exit', () => (server = startServer()))
    if (!server.kill()) server = startServer()
  })
}

// The page asks the server at once, which takes a moment longer to start.
while (!(await fetch(standIn).catch(() => undefined))) await setTimeout(100)
const page = `http://127.0.0.1:${port}`
console.log(`\n  Quorvel      ${page}/\n  on a phone   ${page}/host\n\n  Enter restarts the server with fresh demo data.`)
