// Runs the app with live reload, and the stand-in server for its requests.
import { spawn } from 'node:child_process'
import { createInterface } from 'node:readline'
import { setTimeout } from 'node:timers/promises'
import { installPackages } from './tools.mjs'

installPackages()

// With any other value, Vite would build the app for production, without live reload.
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
  // Two dev servers can run side by side, so each has its own cache of prepared libraries.
  cacheDir: `node_modules/.vite/${port}`,
  // Vite's scan does not find widgets that only templates name. Preparing each one on first use would reload the page.
  optimizeDeps: { exclude: ['vant'] },
  server: {
    host: '127.0.0.1',
    port,
    strictPort: true,
    // All addresses except source files and Vite's own ones are forwarded to the stand-in server.
    proxy: { '^/(?!$|\\?|@|src/|node_modules/|index\\.html)': standIn },
  },
})
await vite.listen()

// Reads input only from a terminal, since Vite exits when any other input ends.
if (process.stdin.isTTY) {
  createInterface({ input: process.stdin }).on('line', () => {
    // Starts only one server, even if Enter is pressed several times.
    server.removeAllListeners('exit').once('exit', () => (server = startServer()))
    if (!server.kill()) server = startServer()
  })
}

// The page sends requests at once, so the server must be ready first.
while (!(await fetch(standIn).catch(() => undefined))) await setTimeout(100)
const page = `http://127.0.0.1:${port}`
console.log(`\n  Quorvel      ${page}/\n  on a phone   ${page}/host\n\n  Enter restarts the server with fresh demo data.`)
