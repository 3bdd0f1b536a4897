// What `npm start`, `npm run dev` and `npm test` need before anything is installed: only Node itself.
import './node.mjs'
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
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
/** How many files they had then. */
const FILES = 'node_modules/.files'
/** Where the former packages wait until the new ones are whole. */
const FORMER = 'node_modules.former'

/** Other tools keep theirs in hidden folders beside the packages. */
const countFiles = () => readdirSync('node_modules', { recursive: true }).filter((file) => !/^\.(?!bin)/.test(file)).length

/** Whatever loses files later is no longer whole, though npm takes it for that. */
export const noteFiles = () => writeFileSync(FILES, String(countFiles()))

/** Whether all that the lock file names is there. */
function allInstalled() {
  try {
    const [wanted, there] = ['package-lock.json', INSTALLED].map((file) => JSON.parse(readFileSync(file, 'utf8')).packages)
    // Optional ones are for other systems.
    const complete = Object.entries(wanted).every(([folder, { version, optional }]) =>
      !folder || (there[folder] ? there[folder].version === version && existsSync(join(folder, 'package.json')) : optional))
    // Whoever installs without scripts has no such note.
    return complete && (!existsSync(FILES) || countFiles() >= Number(readFileSync(FILES)))
  } catch {
    return false
  }
}

/** Installs everything anew. What was there goes only once the new packages are whole, also where somebody interrupts npm. */
function install() {
  console.log('Installing packages …')
  // After an install that was broken off they are still set aside.
  if (existsSync(INSTALLED) && !existsSync(FORMER)) renameSync('node_modules', FORMER)
  const stay = () => {}
  process.on('SIGINT', stay)
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], { stdio: 'inherit' })
  process.off('SIGINT', stay)
  if (status === 0) return
  if (existsSync(FORMER)) {
    rmSync('node_modules', { recursive: true, force: true })
    renameSync(FORMER, 'node_modules')
    console.error('The packages that were there before are back.')
  }
  process.exit(status ?? 1)
}

/** Installs what the lock file names, unless it is there. */
export function installPackages() {
  if (!allInstalled()) install()
  rmSync(FORMER, { recursive: true, force: true })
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
