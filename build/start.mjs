/*
 * Installs missing packages, builds the demo, then serves it from a child process whose exit code
 * becomes this one's.
 */
import { spawn } from 'node:child_process'
import { buildDemo, installPackages } from './tools.mjs'

installPackages()
console.log('Building the app …')
const site = 'dist-demo'
try {
  await buildDemo(site)
} catch (error) {
  console.error(error.message)
  process.exit(1)
}

const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
  env: { ...process.env, SITE: site },
  stdio: 'inherit',
})
// Only passes the signal on: this process ends when the server has.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal))
server.on('exit', (code) => process.exit(code ?? 0))
