// What `npm start`, `npm run dev` and `npm test` need before anything is installed: only Node itself.
import './node.mjs'
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, statSync, utimesSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const root = join(import.meta.dirname, '..')
process.chdir(root)

/** Runs one of Node's programs or an installed package's, and gives what it said once it has ended well. */
function run(command, args, options) {
  return new Promise((resolve, reject) => {
    const child = spawn(command, args, { stdio: ['ignore', 'pipe', 'pipe'], ...options })
    let said = ''
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (said += text))
    child.on('error', reject)
    // Without a code it was killed, as when the memory runs out.
    child.on('close', (code, signal) => {
      if (code === 0) resolve(said)
      else reject(new Error(said.trim() || `${command} ended with ${code ?? signal}`))
    })
  })
}

/** A package's own program. */
export const npx = (name, args, options) => run(join(root, 'node_modules/.bin', name), args, options)

/** What npm writes when it is done: the packages that are there. */
const INSTALLED = 'node_modules/.package-lock.json'

/** Whether an install of what the lock file names came to its end, and nothing was lost or begun anew since then. */
function allInstalled() {
  try {
    const { mtimeMs: done } = statSync(INSTALLED)
    const [wanted, there] = ['package-lock.json', INSTALLED].map((file) => JSON.parse(readFileSync(file, 'utf8')).packages)
    const untouched = (folder) => existsSync(join(folder, 'package.json')) && statSync(folder).mtimeMs <= done
    // Optional ones are for other systems.
    return Object.entries(wanted).every(([folder, { version, optional }]) =>
      !folder || (there[folder] ? there[folder].version === version && untouched(folder) : optional))
  } catch {
    return false
  }
}

/** Installs what the lock file names, unless it is there. Everything anew: npm takes half a package for a whole one. */
export function installPackages() {
  if (allInstalled()) return
  console.log('Installing packages …')
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], { stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
  utimesSync(INSTALLED, new Date(), new Date())
}

/** Builds the app with everything outside of it served by the stand-in server. Another build may run beside it. */
export const buildDemo = (folder, ...options) =>
  npx(
    'vite',
    ['build', '--mode', 'demo', '--outDir', folder, '--emptyOutDir', '--bypass-lock', '--logLevel', 'warn', ...options],
    // Tests build it, too: in their own environment the library would give all fields of a page the same id.
    { env: { ...process.env, NODE_ENV: 'production' } },
  )

const onPath = (...names) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((file) => existsSync(file))

/** Without windows it takes half the time. */
const HEADLESS = 'chromium-headless-shell'

export const chromiumPath = () =>
  process.env.CHROMIUM || onPath(HEADLESS, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome')

/** The browser that the tests drive. Debian's package is installed where that is allowed. */
export async function installChromium() {
  if (process.env.CHROMIUM || onPath(HEADLESS)) return
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    try {
      await run('apt-get', ['update'], { env })
      await run('apt-get', ['install', '-y', '--no-install-recommends', HEADLESS], { env })
    } catch (error) {
      if (!chromiumPath()) throw error
    }
  }
  if (!chromiumPath()) {
    throw new Error('The browser tests need Chromium: install it, or set CHROMIUM to the path of its program.')
  }
}
