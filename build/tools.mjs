// Tools for `npm start`, `npm run dev` and `npm test`. Uses only Node itself, since the packages may not be installed yet.
import './node.mjs'
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const root = join(import.meta.dirname, '..')
process.chdir(root)

/** Runs a program. Returns its output if the program succeeds. */
function run(command, args, options) {
  return new Promise((resolve, reject) => {
    const child = spawn(command, args, { stdio: ['ignore', 'pipe', 'pipe'], ...options })
    let output = ''
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text))
    child.on('error', reject)
    // Without an exit code, the process was killed, for example for lack of memory.
    child.on('close', (code, signal) => {
      if (code === 0) resolve(output)
      else reject(new Error(output.trim() || `${command} ended with ${code ?? signal}`))
    })
  })
}

/** Runs a program of an installed package. */
export const npx = (name, args, options) => run(join(root, 'node_modules/.bin', name), args, options)

/** The list of installed packages, which npm writes at the end of an installation. */
const INSTALLED = 'node_modules/.package-lock.json'
/** Holds the number of installed files. */
const FILE_COUNT = 'node_modules/.files'
/** Holds the previous packages until the new ones are complete. */
const BACKUP = 'node_modules.former'

/** Hidden folders do not count, except for `.bin`: other tools use them as caches. */
const countFiles = () => readdirSync('node_modules', { recursive: true }).filter((file) => !/^\.(?!bin)/.test(file)).length

/** Saved after an installation, to detect files that are lost later. npm does not notice them. */
export const saveFileCount = () => writeFileSync(FILE_COUNT, String(countFiles()))

/** Whether all packages of the lock file are installed and complete. */
function allInstalled() {
  try {
    const [wanted, there] = ['package-lock.json', INSTALLED].map((file) => JSON.parse(readFileSync(file, 'utf8')).packages)
    // Optional packages may be missing: they are for other systems.
    const complete = Object.entries(wanted).every(([folder, { version, optional }]) =>
      !folder || (there[folder] ? there[folder].version === version && existsSync(join(folder, 'package.json')) : optional))
    // The number of files is missing if the packages were installed without scripts.
    return complete && (!existsSync(FILE_COUNT) || countFiles() >= Number(readFileSync(FILE_COUNT)))
  } catch {
    return false
  }
}

/** Installs all packages again. If npm fails or is interrupted, the previous packages are restored. */
function install() {
  console.log('Installing packages …')
  // After an interrupted installation, the previous packages are still in the backup.
  if (existsSync(INSTALLED) && !existsSync(BACKUP)) renameSync('node_modules', BACKUP)
  const ignore = () => {}
  process.on('SIGINT', ignore)
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], { stdio: 'inherit' })
  process.off('SIGINT', ignore)
  if (status === 0) return
  if (existsSync(BACKUP)) {
    rmSync('node_modules', { recursive: true, force: true })
    renameSync(BACKUP, 'node_modules')
    console.error('The packages that were there before are back.')
  }
  process.exit(status ?? 1)
}

/** Installs the packages of the lock file, unless they are already complete. */
export function installPackages() {
  if (!allInstalled()) install()
  rmSync(BACKUP, { recursive: true, force: true })
}

/** Builds the app with the settings for the stand-in server. Several builds can run at the same time. */
export const buildDemo = (folder, ...options) =>
  npx(
    'vite',
    ['build', '--mode', 'demo', '--outDir', folder, '--emptyOutDir', '--bypass-lock', '--logLevel', 'warn', ...options],
    // Tests build the app, too. With their `NODE_ENV`, the library would give all fields of a page the same id.
    { env: { ...process.env, NODE_ENV: 'production' } },
  )

const onPath = (...names) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((file) => existsSync(file))

/** Runs the tests in half the time of a browser with windows. */
const HEADLESS = 'chromium-headless-shell'

export const chromiumPath = () =>
  process.env.CHROMIUM || onPath(HEADLESS, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome')

/** Installs Chromium for the browser tests. Uses Debian's package if this is allowed. */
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
